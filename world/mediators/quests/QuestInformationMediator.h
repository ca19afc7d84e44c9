#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "world/ecs/components/QuestRecord.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/quests/QuestConditionResponses.h"

namespace World {

using QuestRecordsResponse = Delegate<void(const std::vector<QuestRecord>&)>;
using RequestQuestBlockQuestRetireAndAdvanceResponse = Delegate<void(bool blocked)>;

// The player's records of quests, for the map and its windows.
struct QuestInformationMediator : UIMediator {
    Event<bool /*blocked*/> NotifyBlockQuestRetireAndAdvance;
    Query<void(RequestQuestBlockQuestRetireAndAdvanceResponse)> RequestBlockQuestRetireAndAdvance;

    Query<void(int32_t masterQuestGroupId, QuestRecordsResponse, FailedResponse)> RequestQuestRecords;
    Query<void(int32_t masterQuestId, RequestQuestAcceptConditionResponse, FailedResponse)>
        RequestQuestAcceptCondition;
    Query<void(int32_t masterQuestId, RequestQuestReleaseConditionResponse, FailedResponse)>
        RequestQuestReleaseCondition;
    Request<void(int64_t masterQuestGroupId, SuccessResponse, FailedResponse)> RequestRandomQuestLot;

    Request<std::optional<std::vector<int32_t>>(int32_t masterQuestGroupId)> TryGetFirstClearedMasterQuestIds;
    // Forgets the group's first clears, once they have been shown.
    Request<void(int32_t masterQuestGroupId)> RequestQuestIdsRemove;
    Request<std::optional<int32_t>(int32_t masterQuestGroupId)> TryGetLastClearedMasterQuestId;
    // How often the player has cleared a quest; none while the servers have not told.
    Request<std::optional<int32_t>(int32_t masterQuestId)> GetClearCount;
    // How many of the group's quests are cleared. Nothing uses it yet.
    Request<std::optional<int32_t>(int32_t masterQuestGroupId)> TryGetQuestGroupSummary;
};

}
