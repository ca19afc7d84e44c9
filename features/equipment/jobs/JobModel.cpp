/*
 * Builds what the job screen shows of one job from the player's JobInfo and the master tables, and
 * works out the experience still to gain. Of copies the numbers and texts at once, while the
 * visual row stays in its table and the main weapon is shared.
 */
#include "features/equipment/jobs/JobModel.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

using World::CharacterStatus;

std::optional<JobModel> JobModel::Of(const World::JobInfo& job, const CharacterStatus& systemLimit) {
    const auto& tables = Data::Master();
    if (job.MasterJobId == tables.CommonParametersTable->NoviceJobId()) return {};
    const auto* const row = tables.JobTable->Find(job.MasterJobId);
    const auto* const visual = row ? tables.JobVisualTable->Find(row->VisualKitId) : nullptr;
    if (!visual) return {};

    using Status = Data::JobTable::Status;
    const auto& levels = row->jobLevelInformation;
    const auto highest = levels.empty() ? Data::JobTable::JobLevelInformation() : levels.back();
    // The entry at index Level holds the present level's values and the experience needed to leave
    // it. With 50 entries, level 49 reads the last one; level 50 has none, so it falls back to the
    // highest values and a NextExp of 0.
    const bool isListed = size_t(job.Level) < levels.size();
    const auto& level = isListed ? levels[size_t(job.Level)] : highest;
    const auto weapon = job.DeckInfo ? job.MainWeapon() : nullptr;

    using Weapon = World::WeaponInfo;
    // Member pointers let one formula serve all six stats. The first three values come from the
    // collection, the present level and the main weapon, which counts 0 if there is none; the
    // other three are limits.
    const auto gauge = [&](int64_t CharacterStatus::* stat, int64_t Status::* ofJob,
                           int64_t (Weapon::*ofWeapon)() const) {
        return GaugeParameter{
            job.CollectionStatus.*stat, level.Current.*ofJob, weapon ? (*weapon.*ofWeapon)() : 0,
            job.LimitStatus.*stat,      highest.Limit.*ofJob, systemLimit.*stat};
    };

    std::vector<Types::WeaponClass> classes;
    // Drops duplicates but keeps the order: own classes A, B and added ones B, C give A, B, C.
    const auto add = [&](const auto& more) {
        for (const Types::WeaponClass weaponClass : more)
            if (!std::ranges::count(classes, weaponClass)) classes.push_back(weaponClass);
    };
    add(row->EquippableMainWeaponClasses);
    add(job.AdditionMainWeaponClasses);

    return JobModel{
        .Id = job.MasterJobId,
        .Name = row->Name,
        .Description = row->Description,
        .Level = job.Level,
        .CurrentExp = job.ExperiencePoint,
        .NextExp = isListed ? level.RequiredExperiencePoint : 0,
        .EquippableLeadWeaponNumber = job.LeadDeckSlotCount,
        .EquippableSubWeaponNumber = job.SubDeckSlotCount,
        .Assets = visual,
        .MainWeapon = weapon,
        .StatusParameter = {gauge(&CharacterStatus::Hp, &Status::HealthPoint, &Weapon::Hp),
                            gauge(&CharacterStatus::Attack, &Status::Attack, &Weapon::Attack),
                            gauge(&CharacterStatus::MagicAttack, &Status::MagicAttack, &Weapon::MagicAttack),
                            gauge(&CharacterStatus::Critical, &Status::Critical, &Weapon::Critical),
                            gauge(&CharacterStatus::DamageLimit, &Status::DamageLimit, &Weapon::DamageLimit),
                            gauge(&CharacterStatus::HealLimit, &Status::HealLimit, &Weapon::HealLimit)},
        .EquippableMainWeaponClasses = std::move(classes),
        .AvatarPassives = job.AvatarPassiveList};
}

// Stays at 0 once the requirement is passed: 300 of 1200 leaves 900, 1300 leaves 0.
int64_t JobModel::RemainingExp() const { return std::max<int64_t>(NextExp - CurrentExp, 0); }

// A NextExp of 0, as at the last level, gives an empty gauge and no division by zero. 300 of 1200
// gives 0.25.
float JobModel::ExpRatio() const {
    return NextExp < 1 ? 0 : std::clamp(float(CurrentExp) / float(NextExp), 0.0f, 1.0f);
}

}
