#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "world/ecs/components/QuestEventData.h"
#include "world/ecs/components/QuestRecord.h"
#include "world/mediators/Mediator.h"

namespace World {

using QuestTimeLimitResponse = Delegate<void(const QuestTimeLimitData&)>;

// The quest that the player is on.
struct QuestInprogressMediator : UIMediator {
    Event<int32_t /*masterQuestId*/> NotifyQuestStart;
    Event<> NotifyQuestEnd, NotifyQuestResultStart, NotifyQuestLoadAreaComplete;
    Event<const std::vector<QuestRecord>&> NotifyQuestResultEnd;
    Event<bool /*acceptedQuest*/> NotifyCloseQuestBoard;

    Request<std::optional<int32_t>()> TryGetAcceptedQuestMasterId, TryGetAcceptedLottedMasterId,
        TryGetCurrentAreaId, TryGetContinueCount;
    // Not once it is won or lost, even while its result is still to be seen.
    Request<bool()> IsAcceptedQuestInPlay;
    Request<std::optional<int32_t>(int32_t masterQuestEventId)> TryGetAcceptedQuestEventProgress;
    Request<std::optional<bool>()> TryGetAccepting;
    Query<void(QuestTimeLimitResponse, FailedResponse)> RequestQuestTimeLimit;
    Request<void(SuccessResponse, FailedResponse, LogicFailedResponse beforeRequestFailed)>
        RequestAdvanceQuestState;
};

}
