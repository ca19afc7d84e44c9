/*
 * Declares how ingredients are listed, made from a recipe and announced when gained. Making both
 * uses up and yields ingredients, so its answer holds them twice: first those obtained, then the
 * stacks it changed. The two lists have different record types, which keeps them from being
 * swapped unnoticed.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using FoodMaterialBagResponse = Delegate<void(const std::vector<Types::FoodMaterial>& foodMaterialBag)>;
using FoodMaterialCreateResponse =
    Delegate<void(const std::vector<Types::ObtainedFoodMaterial>& obtainedMaterial,
                  const std::vector<Types::FoodMaterial>& updateMaterials,
                  const std::vector<Types::ObtainedFoodRecipe>& updateRecipe)>;

// The player's ingredients and their making, on the servers.
struct FoodMaterialBagMediator : NetworkMediator {
    Event<const std::vector<Types::ObtainedFoodMaterial>&> NotifyPlayerGetNewFoodMaterials;
    Query<void(int64_t characterId, FoodMaterialBagResponse, FailedResponse)> RequestFoodMaterialBag;
    Request<void(int32_t masterRecipeId, int32_t amountCreate, FoodMaterialCreateResponse, FailedResponse)>
        RequestFoodMaterialCreate;
};

}
