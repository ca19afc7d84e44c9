/*
 * Gathers cooking for the screens: one query brings foods, ingredients and recipes together, and
 * the requests that make something reuse the answer types of the three bag mediators. Failures
 * differ from those of the bags, coming as a LogicFailedResponse and not as a FailedResponse.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/food/FoodBagMediator.h"
#include "world/mediators/food/FoodMaterialBagMediator.h"
#include "world/mediators/food/FoodRecipeBagMediator.h"

namespace World {

using FoodOperationInformationResponse =
    Delegate<void(const std::vector<Types::Food>&, const std::vector<Types::FoodMaterial>&,
                  const std::vector<Types::FoodRecipe>&)>;

// Cooking, for its screens.
struct FoodOperationMediator : UIMediator {
    Query<void(FoodOperationInformationResponse, LogicFailedResponse)> RequestFoodOperationInformation;
    Request<void(int32_t masterRecipeId, int32_t amountCreate, FoodCreateResponse, LogicFailedResponse)>
        RequestFoodOperationCreateFood;
    // Takes the same arguments as cooking food. Nothing in them says which of the two is meant, so
    // the caller must pick the request that fits the recipe.
    Request<void(int32_t masterRecipeId, int32_t amountCreate, FoodMaterialCreateResponse,
                 LogicFailedResponse)>
        RequestFoodOperationCreateMaterial;
    // Nothing uses it yet.
    Request<void(const std::vector<Types::FoodRecipeSlot>&, FoodRecipeCreateResponse, LogicFailedResponse)>
        RequestFoodOperationCreateRecipe;
};

}
