/*
 * Looks up which bonuses an item carries and how its passives change with level. The three getters
 * take a type key from whichever row of the order is set, and ExistViewBonus checks those keys
 * against their tables. GroupAvatarPassives finds the rows in force with Reached, compares them
 * per job with the next ones through NextOf and FateOf, and merges jobs with equal results. Its
 * groups hold record pointers obtained from the table passed in.
 */
#include "features/items/details/DescriptionUtility.h"

#include "data/masterdata/MasterDataTable.h"

namespace Tovanel::UI::DescriptionUtility {

namespace {

using Parameter = Data::AvatarPassiveTable::AvatarPassiveParameter;
using Info = Data::AvatarPassiveTable::AvatarPassiveInfo;
using Parameters = std::vector<const Parameter*>;
using enum PassiveLevelUpInfo::LevelUpType;

// Of the first row that is set.
template <class Field, class... Rows>
std::string FirstOf(Field field, const Rows*... rows) {
    // The fold stops at the first row that is not null, even if its field is empty. With no row
    // set the result stays empty.
    std::string value;
    (void)((rows && (value = field(*rows), true)) || ...);
    return value;
}

// Those of the highest level that has been reached.
Parameters Reached(const std::vector<Parameter>& all, int32_t level) {
    // Relies on ascending levels, since a row of another level throws out what was gathered. With
    // rows at 1, 1, 5, 5, 10 and level 7, the two at 1 give way to the two at 5, and 10 is
    // skipped.
    Parameters reached;
    for (const Parameter& parameter : all) {
        if (parameter.Level > level) continue;
        if (!reached.empty() && reached.back()->Level != parameter.Level) reached.clear();
        reached.push_back(&parameter);
    }
    return reached;
}

// Takes the first match, so a job's rows must ascend by level: at level 5, rows at 1, 5 and 10
// give the one at 10.
const Parameter* NextOf(const std::vector<Parameter>& all, int32_t job, int32_t level) {
    for (const Parameter& parameter : all)
        if (parameter.MasterJobId == job && parameter.Level > level) return &parameter;
    return nullptr;
}

const Info* SameIn(const Parameter& parameter, const Info& info) {
    return FirstWith(parameter.AvatarPassiveInfos, &Info::AvatarPassiveDuplicateId,
                     info.AvatarPassiveDuplicateId);
}

// None if there is no next row, or if it holds the same passive at no higher count. A passive
// missing from the next row is a Remove if that row is empty, and a Change if it holds others.
std::optional<PassiveLevelUpInfo::LevelUpType> FateOf(const Info& info, const Parameter* next) {
    if (!next) return std::nullopt;
    if (const Info* later = SameIn(*next, info))
        return later->DuplicateCount > info.DuplicateCount ? std::optional(Strengthen) : std::nullopt;
    return next->AvatarPassiveInfos.empty() ? Remove : Change;
}

}

std::string GetCollectionBonusType(const BonusOrder& order) {
    return FirstOf([](const auto& row) { return row.CollectionBonusParameterType; }, order.MasterRecipe,
                   order.MasterMaterial, order.MasterWeapon, order.MasterAccessory, order.MasterRelic,
                   order.MasterArmor);
}

std::string GetCollectionBonusLimitType(const BonusOrder& order) {
    return FirstOf([](const auto& row) { return row.AdditionalParameterLimitType; }, order.MasterWeapon,
                   order.MasterAccessory, order.MasterArmor, order.MasterRelic);
}

std::string GetPassiveEnchantType(const BonusOrder& order) {
    return FirstOf([](const auto& row) { return row.PassiveEnchantType; }, order.MasterAccessory,
                   order.MasterArmor, order.MasterRelic);
}

bool ExistViewBonus(const BonusOrder& order) {
    const std::string bonus = GetCollectionBonusType(order), limit = GetCollectionBonusLimitType(order),
                      passive = GetPassiveEnchantType(order);
    if (!bonus.empty() && !Data::Master().CollectionBonusParameterTable->Find(bonus).empty()) return true;
    if (!limit.empty() && !Data::Master().AdditionalParameterLimitTable->Find(limit).empty()) return true;
    if (!passive.empty() && Data::Master().AvatarPassiveTable->TryFindAvatarPassive(passive)) return true;
    const auto* const weapon = order.MasterWeapon;
    return weapon && (!Data::Master().SkillLevelUpTable->Find(weapon->FatalSkillLevelUpType).empty() ||
                      !DistinctWeaponDuplicateLimit(weapon->WeaponDuplicateLimits).empty() ||
                      !BonusUtility::GetPassiveLevelUpInfos(*weapon, false).empty());
}

bool ExistViewEnchant(const Data::SkillTable::Skill& masterSkill) {
    // One enchantment with both a name and a description is enough; ids without a record are
    // passed over.
    return std::ranges::any_of(masterSkill.EnchantIds, [](int32_t id) {
        const auto* const enchant = Data::Master().EnchantTable->TryFind(id);
        return enchant && !enchant->Name.empty() && !enchant->Description.empty();
    });
}

DuplicateLimits DistinctWeaponDuplicateLimit(const DuplicateLimits& duplicates) {
    DuplicateLimits rises;
    // The first entry is the baseline and is not returned itself: limits 4, 4, 5, 5, 6 give the
    // first 5 and the 6. An empty list never reaches front().
    for (const auto& entry : duplicates)
        if (entry.DuplicateLimit > (rises.empty() ? duplicates.front() : rises.back()).DuplicateLimit)
            rises.push_back(entry);
    return rises;
}

std::vector<BonusContentGroup> GroupAvatarPassives(const Data::AvatarPassiveTable& table,
                                                   const std::string& passiveEnchantType, int32_t level) {
    const auto* const record = table.TryFindAvatarPassive(passiveEnchantType);
    if (!record) return {};
    const std::vector<Parameter>& all = record->AvatarPassiveParameters;

    std::vector<BonusContentGroup> groups;
    // `at` gives the job and the level.
    const auto add = [&](const Info& info, const Parameter& at,
                         std::optional<PassiveLevelUpInfo::LevelUpType> type, bool released) {
        const auto* const passive = table.TryFindDuplicateRecord(info.AvatarPassiveDuplicateId);
        if (!passive) return;
        // The candidate borrows the group's own JobIds, so equality rests on the other fields and
        // a job with an equal passive joins that group.
        for (BonusContentGroup& group : groups)
            if (group ==
                BonusContentGroup{passive, info.DuplicateCount, type, at.Level, released, group.JobIds})
                return group.JobIds.push_back(at.MasterJobId);
        groups.push_back({passive, info.DuplicateCount, type, at.Level, released, {at.MasterJobId}});
    };

    const Parameters current = Reached(all, level);
    // Below the first step, the passives of the first row's level are listed as additions not yet
    // released.
    if (current.empty()) {
        for (const Parameter& first : all)
            for (const Info& info : first.AvatarPassiveInfos)
                if (first.Level == all.front().Level) add(info, first, Add, false);
        return groups;
    }

    const auto nextOf = [&](const Parameter* now) { return NextOf(all, now->MasterJobId, level); };
    const bool isLastStep = std::ranges::none_of(current, nextOf);
    bool isChanging = false;
    for (const Parameter* now : current) {
        const Parameter* const next = nextOf(now);
        for (const Info& info : now->AvatarPassiveInfos) {
            // Skipped before its fate counts: add would drop it anyway, but it could still set
            // isChanging.
            if (!table.TryFindDuplicateRecord(info.AvatarPassiveDuplicateId)) continue;
            const auto fate = FateOf(info, next);
            isChanging |= fate == Change || fate == Remove;
            add(info, next ? *next : *now, fate, isLastStep || fate.has_value());
        }
    }
    // A Change or Remove for one job leaves out the additions of every job.
    if (isChanging) return groups;
    for (const Parameter* now : current) {
        const Parameter* const next = nextOf(now);
        if (!next) continue;
        for (const Info& info : next->AvatarPassiveInfos)
            if (!SameIn(*now, info)) add(info, *next, Add, true);
    }
    return groups;
}

}
