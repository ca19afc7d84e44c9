/*
 * Serves the player's recipes: it lists them by character, sends a mix of ingredients to the game
 * server for research, and relays recipes newly obtained. Listed recipes are cut down to those
 * with a master row. Research is judged by its own result value and not by Succeeded.
 */
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/food/FoodRecipeBagMediator.h"
#include "world/mediators/food/KnownFoodItems.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

void OnReceiveFoodRecipeBagRequest(int64_t characterId, FoodRecipeBagResponse success,
                                   FailedResponse failed) {
    CharacterFoodRecipeListRequest({characterId}).Send([=](const CharacterFoodRecipeListResponse& response) {
        const std::string line =
            "CharacterFoodRecipeListRequest Failed : {0}  characterId  " + std::to_string(characterId);
        if (Succeeded(response, failed, line)) success(WithMasterRows(OrEmpty(response.Data->FoodRecipes)));
    });
}

void OnReceiveFoodRecipeCreateRequest(const std::vector<FoodRecipeSlot>& slots,
                                      FoodRecipeCreateResponse success, FailedResponse failed) {
    GameServer::Instance().FoodProtocol().SendCreateFoodRecipeRequest(
        slots, [=](const ObtainedItemSet& made, const std::vector<FoodMaterial>& consumed,
                   FoodRecipeResearchResult result) {
            // Only UnknownError counts as a failure, and its number becomes the error code. Each
            // other result goes to success, so a caller must look at the result and not take
            // success to mean that a recipe was found.
            if (result == FoodRecipeResearchResult::UnknownError) return failed(int64_t(result));
            // One set feeds three lists, as research may yield foods and ingredients besides
            // recipes.
            success(result, consumed, made.ObtainedFoodRecipes, made.ObtainedFoods,
                    made.ObtainedFoodMaterials);
        });
}

struct FoodRecipeBagProvider : Provider {
    explicit FoodRecipeBagProvider(FoodRecipeBagMediator& mediator) {
        mediator.RequestFoodRecipeBag = OnReceiveFoodRecipeBagRequest;
        mediator.RequestFoodRecipeCreate = OnReceiveFoodRecipeCreateRequest;
        Keep(RelayObtained(&ObtainedItemSet::ObtainedFoodRecipes, mediator.NotifyPlayerGetNewFoodRecipes));
    }
};
PROVIDER(FoodRecipeBagProvider, FoodRecipeBagMediator);

}

}
