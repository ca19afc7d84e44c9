#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/food/FoodBagMediator.h"

namespace World {

// The player's foods, for the menus. Nothing uses it yet.
struct PlayerFoodBagMediator : UIMediator {
    Query<void(FoodBagResponse, LogicFailedResponse)> RequestPlayerFoodBag;
    // Loads nothing.
    Request<std::optional<Types::Food>(int64_t foodId)> TryGetFoodFromPlayerFoodBag;
};

}
