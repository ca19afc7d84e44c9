/*
 * Declares how the world code asks which quests a character may see or take, and how it hears of
 * changes. The map and summary queries hand failures over in their endpoint's own error type,
 * while the others use the plain failed callback. The condition queries take no character id,
 * because the provider adds the current one.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/http/QuestsEndpoints.h"
#include "network/records/Quests.h"
#include "world/mediators/HttpFailedResponse.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/quests/QuestConditionResponses.h"

namespace World {

using QuestGroupListResponse =
    Delegate<void(const std::vector<Types::QuestGroup>&, std::optional<int32_t> lastClearedMasterQuestId)>;
using QuestGroupSummaryListResponse = Delegate<void(const std::vector<Types::QuestGroupSummary>&)>;
using QuestMapFailedResponse = HttpFailedResponse<Network::QuestGroupList::Error>;
using QuestGroupSummaryFailedResponse = HttpFailedResponse<Network::QuestGroupSummaryList::Error>;

// Which quests are open and which are cleared, from the servers. Maintenance and unreadable answers end in
// the error scene, and nobody is called back.
struct QuestRecordMediator : NetworkMediator {
    // Comes from the same server notification as NotifyQuestSucceed of the quest progress
    // mediator, but carries only the id.
    Event<int32_t /*masterQuestId*/> NotifyQuestCleared;
    // Nothing uses it yet.
    Event<Types::QuestGroupUpdateReason> NotifyQuestGroupUpdate;

    Query<void(int64_t characterId, int32_t masterQuestGroupId, QuestGroupListResponse,
               QuestMapFailedResponse)>
        RequestQuestMap;
    Query<void(int64_t characterId, Types::QuestGroupCategory, QuestGroupSummaryListResponse,
               QuestGroupSummaryFailedResponse)>
        RequestQuestGroupSummary;
    Query<void(int32_t masterQuestId, RequestQuestAcceptConditionResponse, FailedResponse)>
        RequestAcceptQuestCondition;
    Query<void(int32_t masterQuestId, RequestQuestReleaseConditionResponse, FailedResponse)>
        RequestReleaseQuestCondition;
    // The group id is 64 bits wide here and 32 bits in the map query.
    Request<void(int64_t masterQuestGroupId, SuccessResponse, FailedResponse)> RequestRandomQuestLot;
};

}
