/*
 * Answers queries about shops and announces what a purchase has brought. The shops and their
 * contents are fetched over HTTP for the current character, the history over the game server
 * connection. Purchases are noticed through the obtained grants, whoever started them.
 */
#include "app/session/AccountAgent.h"
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/shops/ShopMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveShopListRequest(ShopListResponse success, FailedResponse failed) {
    ShopListRequest({AccountAgent::CurrentCharacterId()})
        .Send([=](const Network::ShopListResponse& response) {
            if (SucceededUnlogged(response, failed)) success(OrEmpty(response.Data->Shops));
        });
}

void OnReceiveShopContentListRequest(int64_t shopId, ShopContentListResponse success, FailedResponse failed) {
    ShopContentListRequest({AccountAgent::CurrentCharacterId(), shopId})
        .Send([=](const Network::ShopContentListResponse& response) {
            // A shop without contents gives success with an empty list, not a failure.
            if (SucceededUnlogged(response, failed)) success(OrEmpty(response.Data->ShopContents));
        });
}

void OnReceiveShopHistoryRequest(ShopHistoryResponse response) {
    // With no failed callback in this query, the protocol gets the asker's delegate as it is.
    GameServer::Instance().ShopProtocol().SendShopHistoryListRequest(response);
}

struct ShopProvider : Provider {
    explicit ShopProvider(ShopMediator& mediator) {
        mediator.RequestShopListHandler = OnReceiveShopListRequest;
        mediator.RequestShopContentListHandler = OnReceiveShopContentListRequest;
        mediator.RequestShopHistoryHandler = OnReceiveShopHistoryRequest;
        Keep(OnObtained([&](const ObtainedResult& grant) {
            // The pointer is null when the grant holds nothing from a shop, and then no event is
            // raised. The event can therefore pass a reference.
            if (const auto* bought = LastSetFor(grant, ObtainedReason::Shop))
                mediator.NotifyShopObtainedItem.Raise(*bought);
        }));
    }
};
PROVIDER(ShopProvider, ShopMediator);

}

}
