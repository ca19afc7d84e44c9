/*
 * Serves the player's foods: it lists them by character, cooks recipes on the game server, and
 * passes on news of foods gained and foods eaten. Listed foods are cut down to those with a master
 * row, while cooked ones go to the caller as the reply brings them.
 */
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/food/FoodBagMediator.h"
#include "world/mediators/food/KnownFoodItems.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Cooking() { return GameServer::Instance().FoodProtocol(); }

void OnReceiveFoodBagRequest(int64_t characterId, FoodBagResponse success, FailedResponse failed) {
    CharacterFoodListRequest({characterId}).Send([=](const CharacterFoodListResponse& response) {
        const std::string line =
            "CharacterFoodListRequest Failed : {0}  characterId  " + std::to_string(characterId);
        // Foods that master data lacks are dropped here, each with its own log line: a list of
        // five with one unknown reaches the caller as four, still as a success.
        if (Succeeded(response, failed, line)) success(WithMasterRows(OrEmpty(response.Data->Foods)));
    });
}

void OnReceiveFoodCreateRequest(int32_t masterRecipeId, int32_t amount, FoodCreateResponse success,
                                FailedResponse failed) {
    Cooking().SendCreateFoodRequest(
        masterRecipeId, amount,
        [=](const ObtainedItemSet& made, const std::vector<FoodMaterial>& consumed, int64_t code) {
            if (!Succeeded(code, failed, "SendCreateFoodRequest Failed : {0}")) return;
            success(made.ObtainedFoods, consumed, made.ObtainedFoodRecipes);
        });
}

struct FoodBagProvider : Provider {
    explicit FoodBagProvider(FoodBagMediator& mediator) {
        mediator.RequestFoodBag = OnReceiveFoodBagRequest;
        mediator.RequestFoodCreate = OnReceiveFoodCreateRequest;
        Keep(RelayObtained(&ObtainedItemSet::ObtainedFoods, mediator.NotifyPlayerGetNewFoods));
        // The slot comes as it stands after the meal. One without a food skill raises nothing, as
        // there is neither food nor count to tell of. The lambda holds the mediator by reference,
        // so the mediator must outlive this subscription.
        Keep(Cooking().OnConsumeNotification.Add([&](const GmclFoodDeckSlot& after) {
            if (const auto& skill = after.FoodSkill)
                mediator.NotifyPlayerConsumeFood.Raise(skill->Food, skill->AvailableCount);
        }));
    }
};
PROVIDER(FoodBagProvider, FoodBagMediator);

}

}
