#pragma once

#include "data/masterdata/Weapons.h"

namespace Data {

// The fatal skill that a weapon has grown into at this level. None where its row is missing.
const SkillTable::Skill* FindCurrentFatalSkill(const WeaponTable::Weapon& masterWeapon, int32_t level);

}
