/*
 * Declares the server side of blocking and following, as requests that a provider fills in and
 * events that it raises when the servers send lists. Blocks and follows are bare character ids;
 * only recommendations come as records.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Profiles.h"
#include "world/mediators/Mediator.h"

namespace World {

using FollowingCharacterListResponse =
    Delegate<void(const std::vector<int64_t>& characterIds, int64_t maximumNumberOfFollowing)>;
using FollowCharacterResponse = Delegate<void(int64_t targetId)>;

// Following, blocking and recommended players, on the servers.
struct FriendshipMediator : UIMediator {
    Event<const std::vector<int64_t>& /*ngCharacters*/> NotifyNgCharacterList;
    Event<const std::vector<Types::RecommendedCharacter>&> NotifyRecommendedCharacter;
    Event<const std::vector<Types::RecommendedCharacterAssortResult>&> NotifyRecommendedCharacterAssort;

    Request<void(int64_t targetId, SuccessResponse, FailedResponse)> RequestNgCharacterCreate;
    // Takes several ids with one answer for the whole batch, while RequestNgCharacterCreate takes
    // a single id.
    Request<void(const std::vector<int64_t>& targetIds, SuccessResponse, FailedResponse)>
        RequestNgCharacterDelete;
    // It fails with the number of a Network::ResponseResult, not with a server's code.
    Query<void(int64_t playerId, FollowingCharacterListResponse, FailedResponse)>
        RequestFollowingCharacterIds;
    // The answer names the target, so one handler can serve several requests.
    Request<void(int64_t targetId, FollowCharacterResponse, FailedResponse)> RequestFollowCharacter,
        RequestUnfollowCharacter;
};

}
