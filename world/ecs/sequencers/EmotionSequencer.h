/*
 * Tells of a unit's emote as it is to start, is running or stops; the start names the emote, the
 * stop only the unit.
 */
#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct ExecuteEmotionCondition {
    enum Value { ExecutingEmotion = 0, StartExecuteEmotion = 1, StopEmotion = 2 };
};

struct ExecuteEmotionInfo {
    int32_t MasterEmotionId = 0;
    int64_t UnitId = 0;
};

struct StopEmotionInfo {
    int64_t UnitId = 0;
};

// Any unit plays an emote, or stops.
class EmotionSequencer final : public Sequencer {
    void Setup() override;
};

}
