/*
 * Answers the gift requests for the current character. Whether gifts wait and which were received
 * is asked over HTTP, while receiving them goes over the game server connection. The handlers keep
 * no state between requests.
 */
#include "app/session/AccountAgent.h"
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/shops/GiftMediator.h"

namespace World {

namespace {

using namespace Network;
using App::AccountAgent;

void OnReceiveGiftCheckRequest(GiftCheckResponse success, FailedResponse failed) {
    GiftBoxCheckRequest({AccountAgent::CurrentCharacterId()}).Send([=](const GiftBoxCheckResponse& response) {
        // False is a normal answer here and goes to success; failed is only for a request that did
        // not succeed.
        if (SucceededUnlogged(response, failed)) success(response.Data->GiftExists);
    });
}

void OnReceiveGiftHistoryRequest(GiftHistoryResponse success, FailedResponse failed) {
    GiftHistoryListRequest({AccountAgent::CurrentCharacterId()})
        .Send([=](const GiftHistoryListResponse& response) {
            // A player who never got a gift may be answered without a body.
            if (response.Succeeded() && !response.Data) return success({});
            // Reached only after the answer without a body has been dealt with. A body without
            // receipts also ends in an empty list, so the asker sees no difference between the
            // two.
            if (SucceededUnlogged(response, failed)) success(OrEmpty(response.Data->GiftReceipts));
        });
}

void OnReceiveGiftReceiveRequest(GiftReceiveResponse success, FailedResponse) {
    GameServer::Instance().GiftProtocol().SendReceiveRequest(success);
}

struct GiftProvider : Provider {
    explicit GiftProvider(GiftMediator& mediator) {
        mediator.RequestGiftCheck = OnReceiveGiftCheckRequest;
        mediator.RequestGiftHistory = OnReceiveGiftHistoryRequest;
        mediator.RequestGiftReceive = OnReceiveGiftReceiveRequest;
    }
};
PROVIDER(GiftProvider, GiftMediator);

}

}
