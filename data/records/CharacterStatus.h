/*
 * Holds a unit's battle values as plain integers that start at 0 and compare member by member.
 */
#pragma once

#include <cstdint>

namespace World {

struct CharacterStatus {
    int64_t Attack = 0;
    int64_t MagicAttack = 0;
    int64_t Critical = 0;
    int64_t DamageLimit = 0;
    int64_t HealLimit = 0;
    int64_t Hp = 0;
    int64_t OverallPower = 0;
    bool operator==(const CharacterStatus&) const = default;
};

}
