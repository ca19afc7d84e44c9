#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/food/FoodMaterialBagMediator.h"

namespace World {

// The player's ingredients, for the menus.
struct PlayerFoodMaterialBagMediator : UIMediator {
    Query<void(FoodMaterialBagResponse, LogicFailedResponse)> RequestPlayerFoodMaterialBag;
    // Loads nothing. Nothing uses it yet.
    Request<std::optional<Types::FoodMaterial>(int32_t masterFoodMaterialId)>
        TryGetFoodMaterialFromPlayerFoodMaterialBag;
};

}
