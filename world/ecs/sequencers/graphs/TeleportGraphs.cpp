/*
 * Wires the steps of a teleport and the answers to warp requests. TeleportEngine sends one message
 * type throughout, and the condition tells which step has been reached and so which engines clear,
 * load or resume. Steps whose receivers are the same in both modes are wired first, and the rest
 * are wired by mode.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/WarpSequencer.h"

namespace World {

using enum EngineId;

void TeleportSequencer::Setup() {
    using enum TeleportStep::Value;
    // The message type stays the same for all steps, so an engine listed under several of them,
    // such as QuestSkitEngine, must tell them apart by the condition. PrepareForLoadViewTeleport
    // is named without receivers.
    From<TeleportInformation>(TeleportEngine)
        .On(PrepareForLoadViewTeleport, {})
        // The mark first, or it goes with its unit.
        .On(StartTeleport, {XMarkCursorEngine, UnitAppearEngine, BattleStatusUpdateEngine, DropEngine,
                            SkirmishEngine, PlayerTargetEngine, QuestSkitEngine,
                            HeadUpDisplayBattleRecruitEngine, BattleDockEngine, AreaBuildEngine})
        .On(ClearMemory,
            {CombatTextSpawnEngine, OverallPowerStatusNotificationEngine, HeadUpDisplayUnitNameEngine,
             HeadUpDisplayHealthBarEngine, HeadUpDisplaySkirmishCapacityEngine, HeadUpDisplayAnimaGaugeEngine,
             HeadUpDisplaySkillBalloonEngine, HeadUpDisplayCreatureElementEngine,
             HeadUpDisplayCharacterJobEngine})
        .On(LoadAreaCompleted, {ThirdPersonCameraEngine, MissionRecordEngine, BgmUpdateEngine,
                                QuestProgressEngine, HeadUpDisplayScaleEngine, ActiveEnchantPanelEngine})
        .On(AllUnitAppearCompleted,
            {UnitVisibleEngine, ActiveWeaponPanelEngine, ActiveFoodPanelEngine, QuestNavigationEngine})
        .On(LoadQuestSkit, {QuestSkitEngine});
    if (IsTutorial()) {
        // ContentsUIEngine and EmotionPanelEngine are told at the preparation and again at either
        // outcome, completed or cancelled. An engine that holds something back from
        // PrepareForTeleport on needs an entry in both outcomes to let go of it.
        From<TeleportInformation>(TeleportEngine)
            .On(PrepareForTeleport, {AreaBuildEngine, TargetCursorEngine, PlayerStateEngine, PlayerAIEngine,
                                     PlayerCommandExecuteEngine, ContentsUIEngine, EmotionPanelEngine})
            .On(TeleportCompleted,
                {AreaBuildEngine, UnitInformationUpdateEngine, HeadUpDisplayScaleEngine, DropEngine,
                 PlayerStateEngine, PlayerAIEngine, ContentsUIEngine, QuestSkitEngine, QuestProgressEngine,
                 QuestRecordEngine, BgmUpdateEngine, EmotionPanelEngine, UnitTouchEngine})
            .On(TeleportCancelled, {ContentsUIEngine, QuestSkitEngine, EmotionPanelEngine});
    } else {
        // Adds the harvest gauge and mentions to the preparation, the warp, mention and enchant
        // panel engines to the completion, and QuestRecordEngine to the cancellation.
        // QuestRecordEngine also stands later in the completion list than it does in the tutorial.
        From<TeleportInformation>(TeleportEngine)
            .On(PrepareForTeleport,
                {AreaBuildEngine, TargetCursorEngine, PlayerStateEngine, PlayerAIEngine,
                 PlayerCommandExecuteEngine, ContentsUIEngine, HeadUpDisplayHarvestGaugeEngine,
                 EmotionPanelEngine, MentionInvokeEngine})
            .On(TeleportCompleted,
                {AreaBuildEngine, UnitInformationUpdateEngine, HeadUpDisplayScaleEngine, DropEngine,
                 WarpEngine, PlayerStateEngine, PlayerAIEngine, ContentsUIEngine, QuestSkitEngine,
                 QuestProgressEngine, BgmUpdateEngine, EmotionPanelEngine, UnitTouchEngine, QuestRecordEngine,
                 MentionInvokeEngine, ActiveEnchantPanelEngine})
            .On(TeleportCancelled,
                {ContentsUIEngine, QuestSkitEngine, EmotionPanelEngine, QuestRecordEngine});
    }
}

// No condition is named, so QuestRecordEngine gets requests and answers alike and has to read Step
// in the message.
void WarpSequencer::Setup() { From<WarpRequestInformation>(WarpEngine).To({QuestRecordEngine}); }

}
