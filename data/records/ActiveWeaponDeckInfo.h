#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace World {

// A weapon of the deck in battle. The skills have ids of their own for the time of the battle.
struct ActiveWeaponInfo {
    int32_t MasterWeaponId = 0;
    int32_t Level = 0;
    std::optional<int64_t> NormalSkillId;  // of the main weapon
    int64_t FatalSkillId = 0;
    int32_t FatalSkillLevel = 0;
    bool operator==(const ActiveWeaponInfo&) const = default;
};

struct ActiveWeaponDeckInfo {
    int64_t DeckId = 0;
    std::vector<std::optional<ActiveWeaponInfo>> Hand;  // an entry a slot
    ActiveWeaponInfo MainWeapon;
    std::vector<ActiveWeaponInfo> Stock;  // to be drawn
};

}
