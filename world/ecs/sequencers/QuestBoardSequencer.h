/*
 * Asks for the quest board to open and tells when it has closed.
 */
#pragma once

#include "platform/core/Delegate.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct QuestBoardStep {
    enum Value { Open = 0, Close = 1 };
};

struct QuestBoardOpenInfo {
    bool OpenQuestMap = false;
    int32_t MasterQuestId = 0;
    // The outcome comes back through these; only a failure brings a number with it.
    Platform::Delegate<void()> SuccessResponse;
    Platform::Delegate<void(int64_t)> FailedResponse;
};

struct QuestBoardCloseInfo {
    bool AcceptedQuest = false;
};

// The quest board is to open, or has closed.
class QuestBoardSequencer final : public Sequencer {
    void Setup() override;
};

}
