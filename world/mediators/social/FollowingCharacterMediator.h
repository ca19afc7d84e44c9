/*
 * Offers a yes-or-no check on one target, the whole list with its maximum, a request that changes
 * a target, and an event that carries the list.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Profiles.h"
#include "world/mediators/Mediator.h"

namespace World {

using FollowContainsResponse = Delegate<void(bool contain)>;
using FollowingListResponse =
    Delegate<void(const std::vector<Types::SimpleProfile>& followList, int64_t maximumNumberOfFollowing)>;
using FollowSetResponse = Delegate<void(bool isFollow)>;

// Whom the player follows, for the screens.
struct FollowingCharacterMediator : UIMediator {
    Event<const std::vector<Types::SimpleProfile>&, int64_t /*maximumFollowNumber*/> NotifyFollowingList;
    Query<void(int64_t targetId, FollowContainsResponse, FailedResponse)> RequestFollowContains;
    Query<void(FollowingListResponse, FailedResponse)> RequestFollowingList;
    // isFollow gives the state wanted, so following and unfollowing share this one request.
    Request<void(int64_t targetId, bool isFollow, FollowSetResponse, FailedResponse)> RequestFollowSet;
};

}
