#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using FoodBagResponse = Delegate<void(const std::vector<Types::Food>& foodBag)>;
// The materials are the stacks as cooking has left them.
using FoodCreateResponse = Delegate<void(const std::vector<Types::ObtainedFood>& obtainedFoods,
                                         const std::vector<Types::FoodMaterial>& updateMaterials,
                                         const std::vector<Types::ObtainedFoodRecipe>& updateRecipe)>;

// The player's foods and their cooking, on the servers.
struct FoodBagMediator : NetworkMediator {
    Event<const std::vector<Types::ObtainedFood>&> NotifyPlayerGetNewFoods;
    Event<const Types::Food&, int32_t /*availableAmount*/> NotifyPlayerConsumeFood;
    Query<void(int64_t characterId, FoodBagResponse, FailedResponse)> RequestFoodBag;
    Request<void(int32_t masterRecipeId, int32_t amountCreate, FoodCreateResponse, FailedResponse)>
        RequestFoodCreate;
};

}
