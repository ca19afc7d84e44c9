/*
 * Sends the player's begin and end of harvesting to the game server and turns each harvest result
 * into a yield for the mediator's event. The requests answer only whether they were accepted; the
 * items arrive later or not at all, through the notification.
 */
#include "app/session/AccountAgent.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/ObtainedChange.h"
#include "world/mediators/Provider.h"
#include "world/mediators/harvest/PlayerHarvestMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

auto& Harvests() { return GameServer::Instance().CollectProtocol(); }

void OnReceiveBeginHarvestRequest(int64_t harvestUnitId, SuccessResponse success, FailedResponse failed) {
    Harvests().SendCollectBeginRequest(harvestUnitId, [=](CollectBeginRequestResult result) {
        if (Succeeded(result, failed)) success();
    });
}

void OnReceiveEndHarvestRequest(SuccessResponse success, FailedResponse failed) {
    Harvests().SendCollectEndRequest([=](CollectEndRequestResult result) {
        if (Succeeded(result, failed)) success();
    });
}

HarvestObtainedItemInfo YieldOf(const std::vector<ObtainedItemSet>& sets) {
    // The sets are passed in without a character, so the yield is put down to the account's
    // current one.
    HarvestObtainedItemInfo yield{.CharacterUnitId = AccountAgent::CurrentCharacterId()};
    for (const ObtainedItemSet& set : sets) {
        // Only ingredients are taken from a set. Nothing is merged: the same ingredient in two
        // sets gives two entries.
        for (const ObtainedFoodMaterial& material : set.ObtainedFoodMaterials) {
            // The change gives both the gain and the stack after it. For a gain of 2 that leaves a
            // stack of 5, ObtainedAmount is 2 and Amount is 5.
            const Change<FoodMaterial> change = ChangeOf(material);
            yield.FoodMaterialInfos.push_back(
                {.IsNewMaterial = change.IsNew(),
                 .ObtainedAmount = int32_t(change.Gained()),
                 .MasterFoodMaterialId = int32_t(change.After.MasterFoodMaterialId),
                 .Amount = int32_t(change.After.Amount)});
        }
    }
    return yield;
}

struct PlayerHarvestProvider : Provider {
    explicit PlayerHarvestProvider(PlayerHarvestMediator& mediator) {
        mediator.RequestBeginHarvest = OnReceiveBeginHarvestRequest;
        mediator.RequestEndHarvest = OnReceiveEndHarvestRequest;
        Keep(Harvests().OnCollectResultNotification.Add(
            [&](const std::vector<ObtainedItemSet>& sets, const GmclCollectTool&) {
                // No sets, no event. Sets without ingredients still raise one, with
                // FoodMaterialInfos empty, so listeners must allow for that.
                if (!sets.empty()) mediator.NotifyHarvestResult.Raise(YieldOf(sets));
            }));
    }
};
PROVIDER(PlayerHarvestProvider, PlayerHarvestMediator);

}

}
