#pragma once

#include <vector>

#include "network/records/Quests.h"
#include "world/mediators/Mediator.h"

namespace World {

using QuestGroupSummariesResponse = Delegate<void(const std::vector<Types::QuestGroupSummary>&)>;

// The groups of quests as the board shows them.
struct QuestGroupSummaryMediator : UIMediator {
    Query<void(Types::QuestGroupCategory, QuestGroupSummariesResponse, FailedResponse)>
        RequestQuestGroupSummaries;
    Request<void()> RequestUpdateQuestButtonBadge;
};

}
