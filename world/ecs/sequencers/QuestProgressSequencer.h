/*
 * Moves an accepted quest from step to step, with its state and ids in one record. Accepting a
 * tutorial quest has a record of its own, answered by callback.
 */
#pragma once

#include "network/records/Quests.h"
#include "platform/core/Delegate.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct QuestProgressStep {
    // The numbers are not a timeline: Success is 30 and Failure 40, yet they are alternatives.
    // Compare for equality, not for order.
    enum Value {
        RequestAcceptTutorialQuest = 0,
        PreStart = 9,
        Start = 10,
        ShowQuestClearCondition = 15,
        Play = 20,
        PreQuestClear = 29,
        Success = 30,
        Succeed = 31,
        Failure = 40,
        Failed = 41,
        Accepting = 50,
        PlaySuccessSkit = 60,
        PlaySuccessSkitFinished = 61,
        PlayFirstSkit = 70,
        PlayFirstSkitFinished = 71,
        PlayQuestSkit = 80,
        PlayQuestSkitFinished = 81,
        Result = 100,
        End = 1000,
        RequestEnd = 10000,
    };
};

struct QuestProgressInfo {
    Types::QuestState QuestState{};
    int32_t MasterQuestId = 0;
    int32_t LottedQuestId = 0;

    // A lotted quest goes first: MasterQuestId 5 with LottedQuestId 12 gives 12, with
    // LottedQuestId 0 it gives 5.
    int32_t GetMasterQuestId() const { return LottedQuestId >= 1 ? LottedQuestId : MasterQuestId; }
};

// The servers' answer comes through one of the callbacks.
struct TutorialQuestAcceptInfo {
    int32_t MasterQuestId = 0;
    Platform::Delegate<void()> SuccessResponse, FailedResponse;
};

// The accepted quest goes through its states.
class QuestProgressSequencer final : public Sequencer {
    void Setup() override;
};

}
