#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/equipment/AvatarBagMediator.h"

namespace World {

// The player's accessories, for the menus.
struct PlayerAccessoryBagMediator : UIMediator {
    Query<void(AccessoryBagResponse, LogicFailedResponse)> RequestPlayerAccessoryBag;
    // Loads nothing. Nothing uses it yet.
    Request<std::optional<Types::Accessory>(int32_t masterAccessoryId)> TryGetAccessoryFromPlayerAccessoryBag;
};

}
