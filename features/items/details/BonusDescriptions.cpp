/*
 * Lists what an item gives over its whole growth, one row for each bonus at each level.
 * BonusDescriptionsOf passes one vector through helpers that append status gains, limit rises,
 * what a weapon gives and the passives of worn items. Each helper works through its own table
 * without regard to the others, so only the sort at the end brings the rows of one level together.
 */
#include "features/items/details/BonusDescriptions.h"

#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionUtility.h"
#include "platform/core/Log.h"

namespace Tovanel::UI {

namespace {

namespace Words = DescriptionTextReference;
using Rows = std::vector<BonusDescription>;

template <class Table>
void AddStatus(Rows& rows, const std::string& type, const Table& table, const Data::TargetJobTable& targets,
               const std::string& header, std::string (*describe)(const Data::LevelParameter&)) {
    // An empty type means that the item has no bonus of this sort.
    if (type.empty()) return;
    // May be null; the rows are then still added, but without jobs.
    const auto* const jobs = targets.Find(type);
    for (const Data::LevelParameter& bonus : table.Find(type))
        rows.push_back({bonus.Level, BonusKind::Collection, header, describe(bonus), "",
                        jobs ? jobs->JobIds : std::vector<int32_t>()});
}

void AddWeapon(Rows& rows, const Data::WeaponTable::Weapon& weapon) {
    for (const Data::SkillLevel& step :
         Data::Master().SkillLevelUpTable->Find(weapon.FatalSkillLevelUpType)) {
        // A step with a negative id tells of the weapon's own skill. The comparison of ids further
        // down uses the result to choose between the wording for a change and that for a rise in
        // level.
        const int32_t skillId = step.SkillId >= 0 ? step.SkillId : weapon.FatalSkillId;
        const auto& skill = Data::Master().SkillTable->FindOrDefault(skillId);
        rows.push_back({step.Level, BonusKind::Skill, Words::SkillBonusLabel(skill, step.SkillLevel),
                        step.Description.empty() ? skill.Description : step.Description,
                        Words::SkillLevelupText(skillId != weapon.FatalSkillId)});
    }
    for (const auto& [level, limit] :
         DescriptionUtility::DistinctWeaponDuplicateLimit(weapon.WeaponDuplicateLimits))
        rows.push_back({level, BonusKind::DuplicateLimit, Words::DuplicateLimitUpInfo(),
                        Words::DuplicateLimitUpDescription(limit), Words::DuplicateLimitUpLabel()});
    for (const auto& [level, infos] : BonusUtility::GetPassiveLevelUpInfos(weapon, false))
        for (const PassiveLevelUpInfo& info : infos)
            rows.push_back({level, KindOf(*info.Passive), Words::PassiveBonusLabel(info),
                            info.Passive->Description, Words::PassiveLevelUpLabel(info.Type)});
}

void AddAvatarPassives(Rows& rows, const std::string& type) {
    const Data::AvatarPassiveTable& table = *Data::Master().AvatarPassiveTable;
    const auto* const record = type.empty() ? nullptr : table.TryFindAvatarPassive(type);
    if (!record) return;
    // Each level and job gets rows of its own, so such a row holds exactly one job. The sort in
    // BonusDescriptionsOf depends on that.
    for (const auto& [level, job, infos] : record->AvatarPassiveParameters) {
        Log::Info(Format("[{0}]{1} - {2}", type, level, job));
        // An id without a record is passed over, and the rest of the list goes on.
        for (const auto& [id, count] : infos)
            if (const auto* passive = table.TryFindDuplicateRecord(id))
                rows.push_back({level,
                                BonusKind::AvatarPassive,
                                Words::AvatarPassiveLabel(*passive, count),
                                passive->Description,
                                "",
                                {job}});
    }
}

}

std::vector<BonusDescription> BonusDescriptionsOf(const BonusOrder& order) {
    Rows rows;
    // Gains are added before limits. Both are of kind Collection, so at the same level the stable
    // sort keeps them in this order.
    AddStatus(rows, DescriptionUtility::GetCollectionBonusType(order),
              *Data::Master().CollectionBonusParameterTable, *Data::Master().CollectionBonusTargetJobTable,
              Words::CollectionBonusLabel(), Words::CollectionBonusParameterDescription);
    AddStatus(rows, DescriptionUtility::GetCollectionBonusLimitType(order),
              *Data::Master().AdditionalParameterLimitTable,
              *Data::Master().AdditionalParameterTargetJobTable, Words::AdditionalBonusLabel(),
              Words::CollectionBonusLimmitDescription);
    if (order.MasterWeapon) AddWeapon(rows, *order.MasterWeapon);
    AddAvatarPassives(rows, DescriptionUtility::GetPassiveEnchantType(order));
    // front() needs a job in the list, which AddAvatarPassives provides; the other kinds use 0 and
    // leave JobIds alone, since theirs may be empty. A skill at level 10 thus comes before an
    // avatar passive at level 10, and both come after anything at level 5.
    std::ranges::stable_sort(rows, {}, [](const BonusDescription& row) {
        return std::tuple(row.Level, row.Kind, row.Kind == BonusKind::AvatarPassive ? row.JobIds.front() : 0);
    });
    return rows;
}

}
