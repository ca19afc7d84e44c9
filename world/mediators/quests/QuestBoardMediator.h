#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <optional>

#include "network/records/Quests.h"
#include "world/mediators/Mediator.h"

namespace Tovanel::Events {

// The quest board in town was tapped.
struct QuestBoardClickEvent {
    glm::vec3 Destination{};
};

}

namespace World {

struct CurrentQuestState {
    Types::QuestState QuestState{};
    int32_t AcceptedMasterQuestId = 0;
};

// Opening and closing the quest board and its maps.
struct QuestBoardMediator : UIMediator {
    // Nothing uses it yet.
    Request<void(SuccessResponse, FailedResponse)> RequestOpenQuestBoard;
    Request<void(int32_t masterQuestId, SuccessResponse, FailedResponse)> RequestOpenQuestMap;
    Request<void(bool acceptedQuest)> NotifyCloseQuestBoard;
    Request<std::optional<CurrentQuestState>()> RequestTryGetCurrentQuestState;
};

}
