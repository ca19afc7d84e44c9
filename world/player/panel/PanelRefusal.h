#pragma once

#include <cstdint>
#include <string_view>

#include "data/events/DialogEvents.h"
#include "platform/core/Log.h"

namespace World {

// Why a card of the battle panel can't be played now, or automatic combat not begin, as the id of the
// notification that says so.
enum class PanelRefusal : int32_t {
    NotNow = 80000000,
    NotEnoughMp = 80000001,
    NotEnoughAnima = 80000002,
    KnockedOut = 80000003,
    InTown = 80000004,
    FoodUsedUp = 80000005,
    FoodNotHeld = 80000006,
    NoEnemy = 80000008,
    SlotLocked = 80000009,
    Harvesting = 80000010,
    Emoting = 80000011,
    SlotOpensLater = 80000012,
};

// Tells the player. It gives false, which is the answer to the tap.
inline bool Refuse(PanelRefusal why, std::string_view warning = {}) {
    if (!warning.empty()) Platform::Log::Warning(warning);
    Tovanel::Events::SimpleNotificationEvent::Post(int32_t(why));
    return false;
}

}
