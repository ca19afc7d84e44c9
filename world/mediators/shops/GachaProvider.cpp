/*
 * Answers queries about gachas and announces what a draw has brought. The list, a single gacha and
 * the probabilities are fetched over HTTP, the history over the game server connection. The
 * provider also listens to all obtained grants and picks out those that belong to a draw.
 */
#include "app/session/AccountAgent.h"
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/shops/GachaMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveGachaListRequest(GachaListResponse success, FailedResponse failed) {
    GachaListRequest({AccountAgent::CurrentCharacterId()})
        .Send([=](const Network::GachaListResponse& response) {
            // Data is dereferenced only after the check has passed; a missing list then counts as
            // an empty one.
            if (SucceededUnlogged(response, failed)) success(OrEmpty(response.Data->Gachas));
        });
}

void OnReceiveGachaGetRequest(int64_t gachaId, GachaGetResponse success, FailedResponse failed) {
    GachaGetRequest({AccountAgent::CurrentCharacterId(), gachaId})
        .Send([=](const Network::GachaGetResponse& response) {
            // Success can run without a gacha, so the asker has to look before using it. The
            // pickups come as a list in either case.
            if (SucceededUnlogged(response, failed))
                success(IfAny(response.Data->Gacha), OrEmpty(response.Data->GachaPickups));
        });
}

void OnReceiveGachaProbabilityListRequest(int64_t gachaId, GachaProbabilityListResponse success,
                                          FailedResponse failed) {
    // Asks by gacha alone; unlike the list and the single gacha, no character goes with it.
    GachaProbabilityListRequest({gachaId}).Send([=](const Network::GachaProbabilityListResponse& response) {
        if (SucceededUnlogged(response, failed)) success(OrEmpty(response.Data->GachaRarityProbabilities));
    });
}

void OnReceiveGachaHistoryRequest(GachaHistoryResponse response) {
    // This query has no failed callback, so the asker's delegate goes straight to the protocol.
    GameServer::Instance().GachaProtocol().SendHistoryListRequest(response);
}

struct GachaProvider : Provider {
    explicit GachaProvider(GachaMediator& mediator) {
        mediator.RequestGachaListHandler = OnReceiveGachaListRequest;
        mediator.RequestGachaGetHandler = OnReceiveGachaGetRequest;
        mediator.RequestGachaProbabilityListHandler = OnReceiveGachaProbabilityListRequest;
        mediator.RequestGachaHistoryHandler = OnReceiveGachaHistoryRequest;
        Keep(OnObtained([&](const ObtainedResult& grant) {
            // One grant can hold several of these sets, so each is looked up by itself and one
            // event carries them all. A grant with the first two raises the event once, with null
            // for the third.
            const ObtainedItemSet* const byGacha = LastSetFor(grant, ObtainedReason::Gacha);
            const ObtainedItemSet* const byOmake = LastSetFor(grant, ObtainedReason::GachaOmake);
            const ObtainedItemSet* const byAppendix =
                LastSetFor(grant, ObtainedReason::RozizIvuvoGachaAppendix);
            // Grants for other reasons, such as a shop purchase, stop here, so a receiver can
            // count on at least one pointer that is not null.
            if (byGacha || byOmake || byAppendix)
                mediator.NotifyGachaObtainedItem.Raise(byGacha, byOmake, byAppendix);
        }));
    }
};
PROVIDER(GachaProvider, GachaMediator);

}

}
