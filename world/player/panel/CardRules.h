#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "world/ecs/components/BattleValues.h"
#include "world/player/panel/PanelRefusal.h"

namespace World {

struct ActivatableFood;
struct ActivatableWeapon;

// What the player has to play weapon cards with.
struct CardMeans {
    int32_t Mp = 0;
    AnimaCounts Animas{};
    bool IsInCombat = false;

    std::optional<PanelRefusal> WhyNotPaid(const ActivatableWeapon& card) const;
    // The first reason that holds, at this time of the servers.
    std::optional<PanelRefusal> WhyNotPlayed(const ActivatableWeapon& card, int64_t now) const;
};

// A weapon that the job specialises in costs nothing.
int32_t CostOf(const ActivatableWeapon& card);

struct FoodRefusal {
    PanelRefusal Why;
    std::string_view Warning = {};  // for the log
};
// The first reason that holds.
std::optional<FoodRefusal> WhyNotEaten(const ActivatableFood& food, bool isInCombat, int64_t now);

}
