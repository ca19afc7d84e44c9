/*
 * Raises things and jobs in level and works out what a weapon gains by its level. Step carries one
 * unit's experience into a level and stops at LastLevel, whereas AddExperience can take a job
 * through several levels in one call. Ripen reads only the weapon's row and level, so it has to
 * run again whenever the level changes.
 */
#include "server/belongings/Growth.h"

#include <algorithm>

namespace Server {

using Platform::Need;

int64_t LastLevel(const std::string& growthType) {
    const auto& levels = Rows().ItemGrowthTypeTable->Find(growthType);
    return levels.empty() ? 1 : levels.back().Level;
}

void Step(int64_t& level, int64_t& experience, int64_t gain, const std::string& growthType) {
    const int64_t last = LastLevel(growthType);
    if (level >= last) return;
    const int64_t required = Rows().ItemGrowthTypeTable->RequiredExperience(growthType, int32_t(level));
    experience += gain;
    // With 100 required, 80 held and 50 gained, the level rises by one and 30 stay. On reaching
    // the last level the rest is dropped.
    if (experience >= required) experience = ++level == last ? 0 : experience - required;
}

void Ripen(Weapon& weapon) {
    const auto& row = Need(RowOf(Rows().WeaponTable, weapon.MasterWeaponId));
    weapon.SkillLevel = 1;
    // The last entry reached wins, so the rows need to be in rising order.
    for (const Data::SkillLevel& entry : Rows().SkillLevelUpTable->Find(row.FatalSkillLevelUpType)) {
        if (entry.Level <= weapon.Level) weapon.SkillLevel = entry.SkillLevel;
    }

    // Every listing of a passive switches it on or off.
    weapon.MasterPassiveIds.clear();
    const auto toggle = [&](const std::vector<int32_t>& ids) {
        for (const int64_t id : ids) {
            if (std::erase(weapon.MasterPassiveIds, id) == 0) weapon.MasterPassiveIds.push_back(id);
        }
    };
    toggle(row.PassiveEnchantIds);
    for (const Data::PassiveLevel& entry : Rows().PassiveLevelUpTable->Find(row.PassiveLevelUpType)) {
        if (entry.Level <= weapon.Level) toggle(entry.PassiveIds);
    }
}

int64_t AddExperience(Job& job, int64_t gain) {
    const auto& levels = Need(RowOf(Rows().JobTable, job.MasterJobId)).jobLevelInformation;
    int64_t left = gain;
    while (left > 0 && job.Level + 1 < std::ssize(levels)) {
        const int64_t required = levels[size_t(job.Level)].RequiredExperiencePoint;
        // Takes no more than this level still lacks. What is left over at the last level is
        // missing from the answer.
        const int64_t taken = std::min(left, required - job.ExperiencePoint);
        left -= taken;
        job.ExperiencePoint += taken;
        if (job.ExperiencePoint < required) break;
        ++job.Level;
        job.ExperiencePoint = 0;
    }
    return gain - left;
}

}
