#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/food/FoodRecipeBagMediator.h"

namespace World {

// The player's recipes, for the menus. Nothing uses it yet.
struct PlayerFoodRecipeBagMediator : UIMediator {
    Query<void(FoodRecipeBagResponse, LogicFailedResponse)> RequestPlayerFoodRecipeBag;
    // Loads nothing.
    Request<std::optional<Types::FoodRecipe>(int64_t recipeId)> TryGetFoodRecipeFromPlayerFoodRecipeBag;
};

}
