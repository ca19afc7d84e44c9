#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/equipment/AvatarBagMediator.h"

namespace World {

// The player's armor, for the menus.
struct PlayerArmorBagMediator : UIMediator {
    Query<void(ArmorBagResponse, LogicFailedResponse)> RequestPlayerArmorBag;
    // Loads nothing. Nothing uses it yet.
    Request<std::optional<Types::Armor>(int32_t masterArmorId)> TryGetArmorFromPlayerArmorBag;
};

}
