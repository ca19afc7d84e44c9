#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// The banner that tells what a quest asks for.
struct QuestClearConditionViewMediator : UIMediator {
    Event<int32_t /*masterQuestId*/> NotifyShowQuestClearConditionView, NotifyQuestStart;
    Request<void()> RequestEndQuestClearConditionAnimation;
};

}
