/*
 * Answers the ranking query with an HTTP request made for the current character. The provider
 * binds a free function to the query at construction; that function sends the request and passes
 * on either the unpacked data or the failure.
 */
#include "app/session/AccountAgent.h"
#include "network/http/ProfilesEndpoints.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/social/RankingMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveRankingCharacterGetRequest(CharacterRankingKind kind, RankingCharacterGetResponse success,
                                         FailedResponse failed) {
    RankingCharacterGetRequest({AccountAgent::CurrentCharacterId(), kind})
        .Send([=](const Network::RankingCharacterGetResponse& response) {
            // Has to come first, because Data is dereferenced right after it.
            if (!Succeeded(response, failed)) return;
            const auto& data = *response.Data;
            // The result code goes along unjudged, so success can also mean that there is no
            // ranking yet.
            success({data.ResultCode, data.LastUpdatedAt, IfAny(data.Ranking), OrEmpty(data.Leaderboard),
                     OrEmpty(data.Aroundboard)});
        });
}

struct RankingProvider : Provider {
    explicit RankingProvider(RankingMediator& mediator) {
        mediator.RequestRankingCharacterGet = OnReceiveRankingCharacterGetRequest;
    }
};
PROVIDER(RankingProvider, RankingMediator);

}

}
