/*
 * Wires the course of a quest, its board, its rewards, and the mentions, talk and party changes
 * around it. QuestProgressEngine sends each step to the engines that act on it, and
 * QuestSkitEngine and TutorialProgressEngine send steps back to it. Rewards pass through
 * RewardInvokeEngine to the experience gauge. Engines with something to queue for the screen all
 * send to UIQueueingEngine.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/MentionInvokeSequencer.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/ecs/sequencers/TalkSequencer.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"

namespace World {

using enum EngineId;

void QuestProgressSequencer::Setup() {
    using enum QuestProgressStep::Value;
    // Success and Succeed are different steps with different receivers, as are Failure and Failed.
    // Success and Failure carry the long lists that reach navigation, player state, AI and warp.
    // Failure names MentionInvokeEngine itself, while the good outcome reaches it through
    // PreQuestClear and Succeed.
    From<QuestProgressInfo>(QuestProgressEngine)
        .On(ShowQuestClearCondition, {QuestClearConditionViewEngine})
        .On(PreQuestClear, {MentionInvokeEngine})
        .On(Success, {QuestNavigationEngine, QuestRecordEngine, PlayerStateEngine, PlayerAIEngine,
                      PlayerCommandExecuteEngine, WarpEngine, MissionRecordEngine, TutorialProgressEngine})
        .On(Succeed, {MentionInvokeEngine, PlayerCommandExecuteEngine, TutorialProgressEngine})
        .On(Failure, {QuestNavigationEngine, PlayerStateEngine, PlayerAIEngine, PlayerCommandExecuteEngine,
                      WarpEngine, MentionInvokeEngine, MissionRecordEngine, TutorialProgressEngine})
        .On(Failed, {TutorialProgressEngine, PlayerCommandExecuteEngine})
        .On({PlayQuestSkit, PlayFirstSkit}, {QuestSkitEngine})
        .On(PlaySuccessSkit, {QuestSkitEngine, PlayerStateEngine, PlayerAIEngine, PlayerCommandExecuteEngine})
        .On({Result, End}, {MentionInvokeEngine, PlayerCommandExecuteEngine});
    // Each of the three skit steps sent to QuestSkitEngine has a finished step that comes back
    // here, so QuestProgressEngine can go on.
    From<QuestProgressInfo>(QuestSkitEngine)
        .On({PlayFirstSkitFinished, PlaySuccessSkitFinished, PlayQuestSkitFinished}, {QuestProgressEngine});
    From<TutorialQuestAcceptInfo>(TutorialProgressEngine)
        .On(RequestAcceptTutorialQuest, {QuestProgressEngine});
    From<QuestProgressInfo>(TutorialProgressEngine).On(RequestEnd, {QuestProgressEngine});
    if (IsTutorial()) {
        // The camera is told at Start, whereas the other mode tells it at PreStart. The empty list
        // names PreStart as a step without receivers.
        From<QuestProgressInfo>(QuestProgressEngine)
            .On(PreStart, {})
            .On(Start, {MentionInvokeEngine, QuestClearConditionViewEngine, TutorialProgressEngine,
                        ThirdPersonCameraEngine})
            .On(Play, {MentionInvokeEngine, PlayerStateEngine, TutorialProgressEngine});
    } else {
        // QuestProgressEngine receives its own Start and Play in this mode. In the tutorial
        // TutorialProgressEngine is listed for these steps instead, and neither WarpEngine nor
        // QuestNavigationEngine is.
        From<QuestProgressInfo>(QuestProgressEngine)
            .On(PreStart, {ThirdPersonCameraEngine})
            .On(Start, {WarpEngine, MentionInvokeEngine, QuestClearConditionViewEngine, QuestProgressEngine})
            .On(Play, {QuestNavigationEngine, MentionInvokeEngine, PlayerStateEngine, QuestProgressEngine});
    }
}

void QuestBoardSequencer::Setup() {
    using enum QuestBoardStep::Value;
    From<QuestBoardOpenInfo>(QuestBoardEngine).On(Open, {ContentsUIEngine});
    // Closing does not go to ContentsUIEngine; it tells the quest engines. Opening can also come
    // from TutorialProgressEngine.
    From<QuestBoardCloseInfo>(QuestBoardEngine).On(Close, {QuestProgressEngine, QuestRecordEngine});
    From<QuestBoardOpenInfo>(TutorialProgressEngine).On(Open, {ContentsUIEngine});
}

void RewardInvokeSequencer::Setup() {
    From<RewardShowInfo>(QuestProgressEngine).To({RewardInvokeEngine});
    From<RewardShowInfo>(MissionRecordEngine).To({RewardInvokeEngine});
    // The gauge can in turn send PlayerLevelUp, as wired in StatusUpdateSequencer.
    From<RewardExpInfo>(RewardInvokeEngine).To({HeadUpDisplayExpGaugeEngine});
}

// Other engines reach MentionInvokeEngine as a receiver of their own messages, so only the
// tutorial needs this type.
void MentionInvokeSequencer::Setup() {
    From<MentionInvokeInfo>(TutorialProgressEngine).To({MentionInvokeEngine});
}

// Routes are declared per sender, so each engine that queues has its own line.
void UIQueueingSequencer::Setup() {
    From<UIQueueingInfo>(QuestProgressEngine).To({UIQueueingEngine});
    From<UIQueueingInfo>(QuestSkitEngine).To({UIQueueingEngine});
    From<UIQueueingInfo>(QuestClearConditionViewEngine).To({UIQueueingEngine});
    From<UIQueueingInfo>(MentionInvokeEngine).To({UIQueueingEngine});
    From<UIQueueingInfo>(JobLevelUpNotificationEngine).To({UIQueueingEngine});
}

void TalkSequencer::Setup() { From<ChatSubstance>(TalkAgencyEngine).To({HeadUpDisplayChatBalloonEngine}); }

void PartySequencer::Setup() {
    using enum PartyCondition::Value;
    From<PartyEventInfo>(PartyEngine)
        .On({Update, Delete}, {CharacterViewActiveEngine, HeadUpDisplaySortOrderEngine,
                               HeadUpDisplayHealthBarEngine, HeadUpDisplayUnitNameEngine});
}

}
