/*
 * Serves the player's ingredients: it lists them by character, makes them from recipes on the game
 * server, and relays those the server says were obtained. Listed ingredients pass the master data
 * check first; made ones go to the caller as the reply brings them.
 */
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/food/FoodMaterialBagMediator.h"
#include "world/mediators/food/KnownFoodItems.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

void OnReceiveFoodMaterialBagRequest(int64_t characterId, FoodMaterialBagResponse success,
                                     FailedResponse failed) {
    CharacterFoodMaterialListRequest({characterId})
        .Send([=](const CharacterFoodMaterialListResponse& response) {
            // Only the character id is joined in here; {0} stays open in the text handed to
            // Succeeded.
            const std::string line =
                "CharacterFoodMaterialListRequest Failed : {0}  characterId  " + std::to_string(characterId);
            if (Succeeded(response, failed, line))
                success(WithMasterRows(OrEmpty(response.Data->FoodMaterials)));
        });
}

void OnReceiveFoodMaterialCreateRequest(int32_t masterRecipeId, int32_t amount,
                                        FoodMaterialCreateResponse success, FailedResponse failed) {
    GameServer::Instance().FoodProtocol().SendCreateMaterialRequest(
        masterRecipeId, amount,
        [=](const ObtainedItemSet& made, const std::vector<FoodMaterial>& consumed, int64_t code) {
            // The handler makes no call to the failure delegate itself, since Succeeded has been
            // given it; calling it here as well could answer the caller twice.
            if (!Succeeded(code, failed, "SendCreateFoodRequest Failed : {0}")) return;
            // Cooking food gets the same kind of set in its reply. What differs is the field read:
            // the obtained ingredients are passed on here, and any foods in the set are not.
            success(made.ObtainedFoodMaterials, consumed, made.ObtainedFoodRecipes);
        });
}

struct FoodMaterialBagProvider : Provider {
    explicit FoodMaterialBagProvider(FoodMaterialBagMediator& mediator) {
        mediator.RequestFoodMaterialBag = OnReceiveFoodMaterialBagRequest;
        mediator.RequestFoodMaterialCreate = OnReceiveFoodMaterialCreateRequest;
        Keep(
            RelayObtained(&ObtainedItemSet::ObtainedFoodMaterials, mediator.NotifyPlayerGetNewFoodMaterials));
    }
};
PROVIDER(FoodMaterialBagProvider, FoodMaterialBagMediator);

}

}
