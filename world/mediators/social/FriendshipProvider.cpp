/*
 * Connects FriendshipMediator to the game server. Each request slot gets a free function that
 * sends over the block or follow protocol, or over HTTP for the list of followed ids, and turns
 * the reply into a success or a failure. In the other direction, the provider's constructor
 * subscribes to server notifications and raises them as mediator events.
 */
#include "network/http/ProfilesEndpoints.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SocialFamilies.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/social/FriendshipMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Blocks() { return GameServer::Instance().NgCharacterProtocol(); }
auto& Follows() { return GameServer::Instance().FollowProtocol(); }

void OnReceiveNgCharacterCreateRequest(int64_t targetId, SuccessResponse success, FailedResponse failed) {
    // Captures by value, since the reply can come after this function has returned and its
    // parameters are gone.
    Blocks().SendCreateRequest(targetId, [=](int64_t code) {
        // A failing code skips success; failed is handed to Succeeded because no other branch here
        // reports it.
        if (Succeeded(code, failed)) success();
    });
}

void OnReceiveNgCharacterDeleteRequest(const std::vector<int64_t>& targetIds, SuccessResponse success,
                                       FailedResponse failed) {
    Blocks().SendDeleteRequest(targetIds, [=](int64_t code) {
        if (Succeeded(code, failed)) success();
    });
}

void OnReceiveFollowingListRequest(int64_t playerId, FollowingCharacterListResponse success,
                                   FailedResponse failed) {
    CharacterFollowingListRequest({playerId}).Send([=](const CharacterFollowingListResponse& response) {
        // ResultOf supplies the value that the check works on, and Data is read only after the
        // check has passed.
        if (!Succeeded(ResultOf(response), failed)) return;
        success(OrEmpty(response.Data->CharacterIds), response.Data->MaximumNumberOfFollowing);
    });
}

void OnReceiveFollowCharacterRequest(int64_t targetId, FollowCharacterResponse success,
                                     FailedResponse failed) {
    Follows().SendCreateRequest(targetId, [=](int64_t code) {
        // The reply carries just a code, so the id passed to success is the one asked for:
        // following 42 answers with 42.
        if (Succeeded(code, failed, "SendCreateFollowRequest Failed : {0}")) success(targetId);
    });
}

void OnReceiveUnFollowCharacterRequest(int64_t targetId, FollowCharacterResponse success,
                                       FailedResponse failed) {
    Follows().SendDeleteRequest(targetId, [=](int64_t code) {
        if (Succeeded(code, failed, "SendDeleteFollowRequest Failed : {0}")) success(targetId);
    });
}

struct FriendshipProvider : Provider {
    explicit FriendshipProvider(FriendshipMediator& mediator) {
        mediator.RequestNgCharacterCreate = OnReceiveNgCharacterCreateRequest;
        mediator.RequestNgCharacterDelete = OnReceiveNgCharacterDeleteRequest;
        mediator.RequestFollowingCharacterIds = OnReceiveFollowingListRequest;
        mediator.RequestFollowCharacter = OnReceiveFollowCharacterRequest;
        mediator.RequestUnfollowCharacter = OnReceiveUnFollowCharacterRequest;

        Keep(Relay(Blocks().OnListNotification, mediator.NotifyNgCharacterList));
        auto& recommended = GameServer::Instance().RecommendedProtocol();
        // The lambda refers to the mediator itself, so the mediator must outlive this
        // subscription.
        Keep(recommended.OnRecommendedCharacterAssortNotification.Add(
            [&](const std::vector<RecommendedCharacterAssortResult>& results) {
                // An empty result raises nothing, so a listener can't learn from this event that
                // no recommendations are left.
                if (!results.empty()) mediator.NotifyRecommendedCharacterAssort.Raise(results);
            }));
        Keep(recommended.OnRecommendedCharacterNotification.Add(
            [&](const std::vector<RecommendedCharacter>& characters) {
                if (!characters.empty()) mediator.NotifyRecommendedCharacter.Raise(characters);
            }));
    }
};
PROVIDER(FriendshipProvider, FriendshipMediator);

}

}
