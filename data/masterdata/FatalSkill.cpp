/*
 * Finds a weapon's fatal skill by walking its level-up steps up to the given level.
 */
#include "data/masterdata/FatalSkill.h"

#include "data/masterdata/Growth.h"
#include "data/masterdata/MasterDataTable.h"

namespace Data {

const SkillTable::Skill* FindCurrentFatalSkill(const WeaponTable::Weapon& masterWeapon, int32_t level) {
    const MasterDataTable& master = Master();
    int32_t skillId = masterWeapon.FatalSkillId;
    for (const SkillLevel& step : master.SkillLevelUpTable->Find(masterWeapon.FatalSkillLevelUpType)) {
        // Relies on steps sorted by Level.
        if (step.Level > level) break;
        // A step with a negative SkillId keeps the skill reached before it.
        if (step.SkillId >= 0) skillId = step.SkillId;
    }
    return master.SkillTable->Find(skillId);
}

}
