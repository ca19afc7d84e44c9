/*
 * Queries the current character's guild coins over HTTP, and raises the new balance when an
 * obtained item set brings coins. The two paths share no state.
 */
#include "app/session/AccountAgent.h"
#include "network/http/HoldingsEndpoints.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/currency/GuildCoinBagMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveGuildCoinBagRequest(GuildCoinBagResponse success, FailedResponse failed) {
    GuildCoinGetRequest({AccountAgent::CurrentCharacterId()}).Send([=](const GuildCoinGetResponse& response) {
        if (!Succeeded(response, failed, "GuildCoinGetRequest Failed : {0}")) return;
        success(response.Data->GuildCoin, response.Data->NextRevokingGuildCoin, response.Data->NextExpireAt);
    });
}

struct GuildCoinBagProvider : Provider {
    explicit GuildCoinBagProvider(GuildCoinBagMediator& mediator) {
        mediator.RequestGuildCoinBag = OnReceiveGuildCoinBagRequest;
        Keep(OnObtainedSet([&](const ObtainedItemSet& set) {
            // A set may come without guild coins, and then nothing is raised. The event carries
            // the balance after the gain, so a listener sets it and does not add it up.
            if (set.ObtainedGuildCoin)
                mediator.NotifyObtainGuildCoin.Raise(set.ObtainedGuildCoin->AfterGuildCoin);
        }));
    }
};
PROVIDER(GuildCoinBagProvider, GuildCoinBagMediator);

}

}
