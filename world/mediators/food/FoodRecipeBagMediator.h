#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using FoodRecipeBagResponse = Delegate<void(const std::vector<Types::FoodRecipe>& foodRecipeBag)>;
// Comes also for a mix that came to nothing: the result says so.
using FoodRecipeCreateResponse =
    Delegate<void(Types::FoodRecipeResearchResult, const std::vector<Types::FoodMaterial>& consumedMaterials,
                  const std::vector<Types::ObtainedFoodRecipe>&, const std::vector<Types::ObtainedFood>&,
                  const std::vector<Types::ObtainedFoodMaterial>&)>;

// The player's recipes and their research, on the servers.
struct FoodRecipeBagMediator : NetworkMediator {
    Event<const std::vector<Types::ObtainedFoodRecipe>&> NotifyPlayerGetNewFoodRecipes;
    Query<void(int64_t characterId, FoodRecipeBagResponse, FailedResponse)> RequestFoodRecipeBag;
    Request<void(const std::vector<Types::FoodRecipeSlot>&, FoodRecipeCreateResponse, FailedResponse)>
        RequestFoodRecipeCreate;
};

}
