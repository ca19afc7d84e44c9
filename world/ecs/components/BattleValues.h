#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "network/records/Battle.h"
#include "network/records/Items.h"

namespace World {

// How much anima of each element, by its number.
using AnimaCounts = std::array<int32_t, Platform::Count<Types::Element>()>;

struct CharacterBattleStatusUpdateInfo {
    int64_t Hp = 0;
    int64_t MaxHp = 0;
    int32_t MaxMp = 0;
    int32_t Mp = 0;
    int64_t UnitId = 0;
};

struct CreatureBattleStatusUpdateInfo {
    int64_t Hp = 0;
    int64_t MaxHp = 0;
    int64_t UnitId = 0;
};

// How a skill has left a unit.
struct BattleStatusUpdateInfo {
    int64_t Hp = 0;
    int64_t MaxHp = 0;
    int32_t Mp = 0;
    int64_t UnitId = 0;
};

// An enchantment that a unit carries.
struct EnchantInfo {
    Types::EnchantEffect EffectType{};
    std::optional<int64_t> EnchantEndTime;
    int64_t EnchantInstanceId = 0;
    std::optional<int32_t> EnchantVisualKitId;
    std::optional<int32_t> MasterEnchantId;
};

}
