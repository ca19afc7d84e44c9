/*
 * Wires up who hears about skirmishes, enchants, status gains, drops, harvests and emotes. From
 * names a message type and the engine that sends it, and On pairs one or more conditions with the
 * engines that receive it. Sender, type and condition together pick the list, so one type can take
 * different routes from different engines. A receiver can be the sender of the next message, as
 * EnchantViewEmitEngine is for enchants. Of these graphs only the skirmish one depends on tutorial
 * mode.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"

namespace World {

using enum EngineId;

// The mode is read while Setup runs, so a later change of mode does not by itself alter these
// routes. Create and Delete are wired once for both modes, and the branches hold just Join, Leave
// and Change, so no condition is declared twice.
void SkirmishSequencer::Setup() {
    using enum SkirmishCondition::Value;
    From<SkirmishEventInfo>(SkirmishEngine)
        .On({Create, Delete}, {HeadUpDisplaySkirmishCapacityEngine, HeadUpDisplayBattleRecruitEngine});
    if (IsTutorial()) {
        // TutorialProgressEngine hears of Join and Leave but not of Change.
        // BattleStatusUpdateEngine stands first for Join and last for Leave; keep such places when
        // adding a receiver, because list order can matter, as it does for StartTeleport.
        From<SkirmishEventInfo>(SkirmishEngine)
            .On(Join,
                {BattleStatusUpdateEngine, UnitSkillEffectActiveEngine, UnitViewActionEngine,
                 HeadUpDisplayHealthBarEngine, HeadUpDisplayUnitNameEngine, HeadUpDisplayAnimaGaugeEngine,
                 HeadUpDisplaySortOrderEngine, TutorialProgressEngine, BgmUpdateEngine})
            .On(Leave, {PlayerInputEngine, UnitSkillEffectActiveEngine, UnitViewActionEngine,
                        HeadUpDisplayHealthBarEngine, HeadUpDisplayUnitNameEngine,
                        HeadUpDisplayAnimaGaugeEngine, HeadUpDisplaySortOrderEngine, TutorialProgressEngine,
                        BgmUpdateEngine, BattleStatusUpdateEngine})
            .On(Change, {BattleStatusUpdateEngine, UnitSkillEffectActiveEngine, HeadUpDisplayHealthBarEngine,
                         HeadUpDisplayUnitNameEngine, HeadUpDisplayAnimaGaugeEngine,
                         HeadUpDisplaySortOrderEngine, BgmUpdateEngine});
    } else {
        // Against the tutorial lists, all three conditions gain the creature element, character
        // job and CharacterViewActiveEngine receivers and lose TutorialProgressEngine where it
        // stood. A receiver wanted in both modes must be added to both branches.
        From<SkirmishEventInfo>(SkirmishEngine)
            .On(Join,
                {BattleStatusUpdateEngine, UnitSkillEffectActiveEngine, UnitViewActionEngine,
                 HeadUpDisplayHealthBarEngine, HeadUpDisplayUnitNameEngine, HeadUpDisplayAnimaGaugeEngine,
                 HeadUpDisplayCreatureElementEngine, HeadUpDisplayCharacterJobEngine,
                 HeadUpDisplaySortOrderEngine, BgmUpdateEngine, CharacterViewActiveEngine})
            .On(Leave, {PlayerInputEngine, UnitSkillEffectActiveEngine, UnitViewActionEngine,
                        HeadUpDisplayHealthBarEngine, HeadUpDisplayUnitNameEngine,
                        HeadUpDisplayAnimaGaugeEngine, HeadUpDisplayCreatureElementEngine,
                        HeadUpDisplayCharacterJobEngine, HeadUpDisplaySortOrderEngine, BgmUpdateEngine,
                        CharacterViewActiveEngine, BattleStatusUpdateEngine})
            .On(Change, {BattleStatusUpdateEngine, UnitSkillEffectActiveEngine, HeadUpDisplayHealthBarEngine,
                         HeadUpDisplayUnitNameEngine, HeadUpDisplayAnimaGaugeEngine,
                         HeadUpDisplayCreatureElementEngine, HeadUpDisplayCharacterJobEngine,
                         HeadUpDisplaySortOrderEngine, BgmUpdateEngine, CharacterViewActiveEngine});
    }
}

// UnitViewActionEngine is reached in two ways: straight from EnchantUpdateEngine, and from
// EnchantViewEmitEngine, which receives the same add, remove and appear messages and has an
// EmitEnchant route of its own.
void EnchantEffectSequencer::Setup() {
    using enum EnchantCondition::Value;
    From<EnchantAddInfo>(EnchantUpdateEngine)
        .On(AddEnchant, {EnchantViewEmitEngine, UnitViewActionEngine, UnitMoveEngine, ThirdPersonCameraEngine,
                         MpGaugeEngine, ActiveEnchantPanelEngine});
    From<EnchantEffectInfo>(EnchantUpdateEngine)
        .On(EnchantEffect, {CombatTextSpawnEngine, HeadUpDisplayHealthBarEngine, MpGaugeEngine});
    From<EnchantRemoveInfo>(EnchantUpdateEngine)
        .On(RemoveEnchant, {EnchantViewEmitEngine, UnitViewActionEngine, ActiveEnchantPanelEngine});
    From<EnchantAppearInfo>(EnchantUpdateEngine)
        .On(AppearEnchant, {EnchantViewEmitEngine, UnitViewActionEngine, ActiveEnchantPanelEngine});
    From<EnchantEmitInfo>(EnchantViewEmitEngine).On(EmitEnchant, {UnitViewActionEngine});
    // The sender receives HitEffectInvoked in SkillExecuteSequencer, so a skill hit can lead on to
    // the view of an enchant without passing EnchantUpdateEngine.
    From<EnchantHitEffectInfo>(SkillHitEffectPerformEngine)
        .On(EmitEnchantByHitEffect, {EnchantViewEmitEngine, UnitViewActionEngine});
}

void StatusUpdateSequencer::Setup() {
    using enum CharacterStatusUpdateCondition::Value;
    From<CharacterStatusUpdateInfo>(StatusUpdateEngine)
        .On(StatusUp, {OverallPowerStatusNotificationEngine, MissionRecordEngine});
    From<CharacterJobLevelUpInfo>(UnitInformationUpdateEngine)
        .On(CharacterLevelUp,
            {HeadUpDisplayUnitNameEngine, HeadUpDisplayHealthBarEngine, HeadUpDisplayLevelUpEffectEngine});
    From<CharacterInformationUpdateInfo>(UnitInformationUpdateEngine)
        .On(CharacterInformationUpdated, {HeadUpDisplayUnitNameEngine, HeadUpDisplayCharacterJobEngine});
    // The type is the one used for CharacterLevelUp, but here the experience gauge sends it. That
    // gauge is fed by DropExp, RewardExpInfo and the job messages, and unlike the other route this
    // one reaches the notifications and MissionRecordEngine.
    From<CharacterJobLevelUpInfo>(HeadUpDisplayExpGaugeEngine)
        .On(PlayerLevelUp, {OverallPowerStatusNotificationEngine, JobLevelUpNotificationEngine,
                            HeadUpDisplayUnitNameEngine, HeadUpDisplayHealthBarEngine, MissionRecordEngine});
}

void DropSequencer::Setup() {
    using enum DropCondition::Value;
    From<PreDropExperienceInfo>(DropEngine).On(PreDropExp, {MentionInvokeEngine});
    From<GmclDropExperience>(DropEngine).On(DropExp, {HeadUpDisplayExpGaugeEngine});
    // The guide explains the first treasure.
    From<ConsumeDropItemCompleteEvent>(DropEngine)
        .On(DropTreasure,
            {HeadUpDisplayStatusUpNotifyEngine, OverallPowerStatusNotificationEngine, MentionInvokeEngine});
}

void HarvestSequencer::Setup() {
    using enum HarvestCondition::Value;
    From<BeginHarvestInfo>(HarvestEngine)
        .On(BeginHarvest, {UnitViewActionEngine, PlayerCommandExecuteEngine, PlayerStateEngine,
                           HeadUpDisplayHarvestGaugeEngine});
    // The harvest gauge is told of the beginning but not of the end on this path.
    // PlayerHarvestSequencer reaches it with the EndHarvest of its own condition enum.
    From<EndHarvestInfo>(HarvestEngine)
        .On(EndHarvest, {UnitViewActionEngine, PlayerCommandExecuteEngine, PlayerStateEngine});
}

void EmotionSequencer::Setup() {
    using enum ExecuteEmotionCondition::Value;
    From<ExecuteEmotionInfo>(EmotionEngine)
        .On({StartExecuteEmotion, ExecutingEmotion}, {UnitViewActionEngine});
    From<StopEmotionInfo>(EmotionEngine).On(StopEmotion, {UnitViewActionEngine});
}

}
