/*
 * Gives screens a membership test, the full list and ways to change it, with an event that carries
 * the list.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "world/mediators/Mediator.h"

namespace World {

using NgCharacterContainsResponse = Delegate<void(bool contain)>;
using NgCharacterListResponse = Delegate<void(const std::vector<int64_t>& ngCharacters)>;

inline constexpr int64_t MostBlocked = 100;

// Whom the player has blocked.
struct NgCharacterMediator : UIMediator {
    Event<const std::vector<int64_t>& /*ngCharacters*/> NotifyNgCharacterList;
    // Answers inside the call.
    Query<void(int64_t targetId, NgCharacterContainsResponse, FailedResponse)> RequestNgCharacterContains;
    Query<void(NgCharacterListResponse, FailedResponse)> RequestNgCharacterList;
    // isNg is the state wanted, so one request both blocks and unblocks.
    Request<void(int64_t targetId, bool isNg, SuccessResponse, FailedResponse)> RequestNgCharacterSet;
    // Removes several at once; RequestNgCharacterSet handles one id per call.
    Request<void(const std::vector<int64_t>& targetIds, SuccessResponse, FailedResponse)>
        RequestNgCharacterDelete;
};

}
