#pragma once

#include <cstdint>

#include "data/events/GameEvents.h"

namespace World {

using Tovanel::Events::QuestEventData;

struct QuestTimeLimitData {
    double TimeLomit = 0;  // seconds
    int64_t StartAt = 0;
    int64_t EndAt = 0;
};

// What the field is showing for the quest.
ENUM(QuestPerformanceState, (None, 0), (StartEffect, 1), (ClearCondition, 2));

}
