#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Quests.h"
#include "world/mediators/Mediator.h"

namespace World {

using ContinueResponse = Delegate<void(const std::optional<Types::QuestContinueResourceResult>&)>;

// Taking, giving up and continuing quests.
struct QuestReceptionMediator : UIMediator {
    Request<void(int32_t masterQuestId, const std::optional<Types::QuestAcceptanceResource>&, SuccessResponse,
                 FailedResponse)>
        RequestAcceptQuest, RequestReacceptQuest;
    Request<void(SuccessResponse, FailedResponse)> RequestRetireQuest;
    Request<void(ContinueResponse, FailedResponse)> RequestContinueQuest;
    // A warp to a friend has put the player on this quest.
    Request<void(const Types::AcceptingQuest&)> NotifyFriendWarpAcceptQuest;
};

}
