/*
 * Wires the life of a unit: appearing, moving, dying, reviving, disappearing and changing its
 * name. UnitAppearEngine sends the messages at both ends of that life, and
 * BattleStatusUpdateEngine sends death and revival. For most of them the condition is the
 * UnitKind, so each kind gets its own receivers. An empty list marks a kind that no engine needs
 * to hear about. Appearing and disappearing differ by tutorial mode, while death, revival and
 * movement use one set of lists.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/ecs/sequencers/UnitNameUpdateSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"

namespace World {

using enum EngineId;

// Each kind has its own message type, and a summon has two: SummonAppearBySkillInfo goes to the
// view in both modes, and SummonAppearInfo goes to SummonMoveEngine.
void UnitAppearSequencer::Setup() {
    using enum UnitKind::Value;
    From<CharacterAppearInfo>(UnitAppearEngine)
        .On(Character, {UnitInformationUpdateEngine, HeadUpDisplayScaleEngine, UnitTouchEngine,
                        HeadUpDisplayHealthBarEngine});
    From<SummonAppearBySkillInfo>(UnitAppearEngine).On(Summon, {UnitViewActionEngine});
    From<WarpAppearInfo>(UnitAppearEngine).On(WarpPoint, {WarpViewBuildEngine});
    From<NpcAppearInfo>(UnitAppearEngine).On(Npc, {NpcViewBuildEngine, UnitShadowEngine});
    if (IsTutorial()) {
        // The player's four receivers are the same in both modes, but here
        // HeadUpDisplayScaleEngine stands before UnitInformationUpdateEngine and in the other
        // branch after it.
        From<PlayerAppearInfo>(UnitAppearEngine)
            .On(Player, {ThirdPersonCameraEngine, HeadUpDisplayScaleEngine, UnitInformationUpdateEngine,
                         UnitTouchEngine});
        From<CreatureAppearInfo>(UnitAppearEngine)
            .On(Creature, {UnitInformationUpdateEngine, HeadUpDisplayScaleEngine,
                           HeadUpDisplaySkirmishCapacityEngine, UnitTouchEngine, UnitShadowEngine});
        From<SummonAppearInfo>(UnitAppearEngine).On(Summon, {SummonMoveEngine});
        // Without receivers no harvest view is built from this message in the tutorial, which is
        // why the tutorial's disappearance list for Harvest is empty too.
        From<HarvestAppearInfo>(UnitAppearEngine).On(Harvest, {});
    } else {
        From<PlayerAppearInfo>(UnitAppearEngine)
            .On(Player, {ThirdPersonCameraEngine, UnitInformationUpdateEngine, HeadUpDisplayScaleEngine,
                         UnitTouchEngine});
        // Adds the creature element display and mentions to what the tutorial wires.
        From<CreatureAppearInfo>(UnitAppearEngine)
            .On(Creature,
                {UnitInformationUpdateEngine, HeadUpDisplayScaleEngine, HeadUpDisplaySkirmishCapacityEngine,
                 HeadUpDisplayCreatureElementEngine, UnitTouchEngine, UnitShadowEngine, MentionInvokeEngine});
        From<SummonAppearInfo>(UnitAppearEngine).On(Summon, {SummonMoveEngine, UnitShadowEngine});
        From<HarvestAppearInfo>(UnitAppearEngine)
            .On(Harvest, {HarvestViewBuildEngine, HeadUpDisplayScaleEngine, UnitTouchEngine,
                          UnitInteractableEngine, UnitInformationUpdateEngine});
    }
}

// A disappearance has three messages: the action for the view, the start, and the end. DropEngine
// hears both the start and the end for a creature. The engines that keep something per unit, such
// as cursors, targets, enchants and displays, are listed at the end.
void UnitDisappearSequencer::Setup() {
    using enum UnitKind::Value;
    From<UnitDisappearActionInfo>(UnitAppearEngine).To({UnitViewActionEngine});
    From<UnitStartDisappearInfo>(UnitAppearEngine)
        .On(Creature, {DropEngine})
        .On({Player, Character, Summon, Harvest, WarpPoint, Npc}, {});
    // Character has the player's receivers plus UnitSkillEffectActiveEngine. Creature and Harvest
    // are left to the branches below, so that the seven kinds are covered once in each mode.
    From<UnitDisappearedInfo>(UnitAppearEngine)
        .On(Player, {TargetCursorEngine, XMarkCursorEngine, PlayerTargetEngine, EnchantUpdateEngine,
                     EnchantViewEmitEngine, HeadUpDisplayUnitNameEngine, HeadUpDisplayHealthBarEngine,
                     HeadUpDisplaySkillBalloonEngine, HeadUpDisplayCharacterJobEngine})
        .On(Character,
            {TargetCursorEngine, XMarkCursorEngine, PlayerTargetEngine, EnchantUpdateEngine,
             EnchantViewEmitEngine, UnitSkillEffectActiveEngine, HeadUpDisplayUnitNameEngine,
             HeadUpDisplayHealthBarEngine, HeadUpDisplaySkillBalloonEngine, HeadUpDisplayCharacterJobEngine})
        .On({Summon, WarpPoint, Npc}, {});
    if (IsTutorial()) {
        From<UnitDisappearedInfo>(UnitAppearEngine)
            .On(Creature, {TargetCursorEngine, XMarkCursorEngine, PlayerTargetEngine, EnchantUpdateEngine,
                           UnitShadowEngine, EnchantViewEmitEngine, DropEngine, UnitSkillEffectActiveEngine,
                           HeadUpDisplayUnitNameEngine, HeadUpDisplayHealthBarEngine,
                           HeadUpDisplaySkirmishCapacityEngine, HeadUpDisplayAnimaGaugeEngine,
                           HeadUpDisplaySkillBalloonEngine, HeadUpDisplayBattleRecruitEngine})
            .On(Harvest, {});
    } else {
        // Adds the creature element display, and DropEngine stands before EnchantViewEmitEngine
        // instead of after it. Harvest has receivers here because its view and gauge are in use in
        // this mode.
        From<UnitDisappearedInfo>(UnitAppearEngine)
            .On(Creature,
                {TargetCursorEngine, XMarkCursorEngine, PlayerTargetEngine, EnchantUpdateEngine,
                 UnitShadowEngine, DropEngine, EnchantViewEmitEngine, UnitSkillEffectActiveEngine,
                 HeadUpDisplayUnitNameEngine, HeadUpDisplayHealthBarEngine, HeadUpDisplaySkillBalloonEngine,
                 HeadUpDisplayAnimaGaugeEngine, HeadUpDisplaySkirmishCapacityEngine,
                 HeadUpDisplayCreatureElementEngine, HeadUpDisplayBattleRecruitEngine})
            .On(Harvest, {TargetCursorEngine, HeadUpDisplayHarvestGaugeEngine});
    }
}

void UnitDeadSequencer::Setup() {
    using enum UnitKind::Value;
    // Death is not the same as disappearing: the unit's view still gets an action here, and the
    // wider clearing of displays waits for UnitDisappearedInfo. Only the player's death reaches
    // the camera, the knocked-out window and the command engine. TutorialProgressEngine is listed
    // without a check of the mode.
    From<UnitDeadInfo>(BattleStatusUpdateEngine)
        .On(Player,
            {UnitViewActionEngine, DestinationCursorEngine, TargetCursorEngine, ThirdPersonCameraEngine,
             KnockedOutWindowEngine, EnchantViewEmitEngine, UnitMoveEngine, PlayerCommandExecuteEngine,
             EnchantUpdateEngine, PlayerStateEngine, MentionInvokeEngine, TutorialProgressEngine})
        .On(Character, {UnitViewActionEngine, EnchantViewEmitEngine, EnchantUpdateEngine, UnitTouchEngine})
        .On(Creature,
            {UnitViewActionEngine, TargetCursorEngine, PlayerTargetEngine, UnitTouchEngine,
             EnchantViewEmitEngine, EnchantUpdateEngine, HeadUpDisplayBattleRecruitEngine,
             HeadUpDisplayUnitNameEngine, HeadUpDisplayCreatureElementEngine, TutorialProgressEngine})
        .On({Harvest, Npc, Summon, WarpPoint}, {});
}

void UnitReviveSequencer::Setup() {
    using enum UnitKind::Value;
    // Engines told of a death that must be undone need an entry here as well, as
    // KnockedOutWindowEngine has for the player and UnitTouchEngine for a character. A creature
    // has no receivers, so nothing wired to its death is reversed by this message.
    From<UnitReviveInfo>(BattleStatusUpdateEngine)
        .On(Player, {UnitViewActionEngine, ThirdPersonCameraEngine, KnockedOutWindowEngine,
                     HeadUpDisplayHealthBarEngine, EnchantViewEmitEngine, PlayerStateEngine,
                     MentionInvokeEngine, TutorialProgressEngine})
        .On(Character,
            {UnitViewActionEngine, HeadUpDisplayHealthBarEngine, UnitTouchEngine, EnchantViewEmitEngine})
        .On({Creature, Harvest, Npc, Summon, WarpPoint}, {});
}

void UnitMoveSequencer::Setup() {
    using enum UnitMoveCondition::Value;
    // Only StartMove counts for the tutorial; stopping and jumping go to the view alone.
    From<UnitMoveInfo>(UnitMoveEngine)
        .On(StartMove, {UnitViewActionEngine, TutorialProgressEngine})
        .On({StopMove, StartJump}, {UnitViewActionEngine});
}

// The message carries just the unit's id, so HeadUpDisplayUnitNameEngine has to get the new name
// elsewhere.
void UnitNameUpdateSequencer::Setup() {
    From<UpdateUnitNameStep>(UnitInformationUpdateEngine).To({HeadUpDisplayUnitNameEngine});
}

}
