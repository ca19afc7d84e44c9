/*
 * Wires a skill from charge to finish. SkillExecuteEngine announces the stages,
 * UnitViewActionEngine receives the action and reports when it has started, and
 * SkillHitEffectPerformEngine takes the hits on to the health bar and combat text. The same
 * message types can come from more than one of these engines, so the sender matters as much as the
 * condition. Tutorial mode has its own lists for charging, food skills and the finish.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"

namespace World {

using enum EngineId;

void SkillExecuteSequencer::Setup() {
    using enum SkillExecuteCondition::Value;
    From<StartSkillActionInfo>(SkillExecuteEngine)
        .On(StartSkillAction, {UnitViewActionEngine, PlayerCommandExecuteEngine});
    // The hit goes first to SkillHitEffectPerformEngine, whose two routes below lead to the view,
    // the health bar and the combat text. MpGaugeEngine is told directly.
    From<SkillHitEffectInvokeInfo>(SkillExecuteEngine)
        .On(HitEffectInvoked, {SkillHitEffectPerformEngine, MpGaugeEngine});
    From<BattleStatusUpdateInfo>(SkillExecuteEngine).On(ApplyBattleStatus, {BattleStatusUpdateEngine});
    From<StartExecuteWeaponSkillInfo>(SkillExecuteEngine)
        .On(StartExecuteWeaponSkill, {PlayerStateEngine, TutorialProgressEngine});
    From<StartExecuteUnitSkillInfo>(SkillExecuteEngine).On(StartExecuteUnitSkill, {});
    From<ChargeSkillInfo>(UnitViewActionEngine).On(ChangeWeapon, {WeaponViewBuildEngine});
    // ChargeCanceled is also sent by SkillExecuteEngine with this same type. That message reaches
    // the view, and this one goes on from the view to WeaponViewBuildEngine.
    From<CancelChargeSkillInfo>(UnitViewActionEngine).On(ChargeCanceled, {WeaponViewBuildEngine});
    From<SkillActionStartedInfo>(UnitViewActionEngine)
        .On(SkillActionStarted, {HeadUpDisplaySkillBalloonEngine, ActiveWeaponPanelEngine});
    From<ReserveSkillHitResultPerformance>(SkillHitEffectPerformEngine)
        .On(StartSkillResultPerformance, {UnitViewActionEngine, HeadUpDisplayHealthBarEngine});
    From<SkillHitEffectInfo>(SkillHitEffectPerformEngine).On(CombatTextInvoke, {CombatTextSpawnEngine});
    if (IsTutorial()) {
        // SummonMoveEngine is missing from every list of this branch, and the food skill steps
        // have no receivers.
        From<ChargeSkillInfo>(SkillExecuteEngine)
            .On(ChargeSkillStart, {UnitViewActionEngine, UnitMoveEngine, ActiveWeaponPanelEngine,
                                   PlayerStateEngine, MpGaugeEngine, HeadUpDisplayHitNoticeEngine});
        From<CancelChargeSkillInfo>(SkillExecuteEngine)
            .On(ChargeCanceled, {UnitViewActionEngine, PlayerCommandExecuteEngine, ActiveWeaponPanelEngine,
                                 PlayerStateEngine, MpGaugeEngine});
        From<StartFoodSkillActionInfo>(SkillExecuteEngine).On(StartFoodSkillAction, {});
        From<StartExecuteFoodSkillInfo>(SkillExecuteEngine).On(StartExecuteFoodSkill, {});
        // Beyond the different receivers, the order differs from the other branch:
        // PlayerCommandExecuteEngine stands before SkillHitEffectPerformEngine here and after it
        // there. Keep this in mind before merging the lists.
        From<SkillActionFinishedInfo>(SkillExecuteEngine)
            .On(SkillActionFinished, {PlayerCommandExecuteEngine, SkillHitEffectPerformEngine,
                                      UnitViewActionEngine, WeaponViewBuildEngine, ActiveWeaponPanelEngine,
                                      PlayerStateEngine, MentionInvokeEngine, TutorialProgressEngine});
        From<FoodSkillActionStartedInfo>(UnitViewActionEngine).On(FoodSkillActionStarted, {});
    } else {
        From<ChargeSkillInfo>(SkillExecuteEngine)
            .On(ChargeSkillStart,
                {UnitViewActionEngine, UnitMoveEngine, ActiveWeaponPanelEngine, PlayerStateEngine,
                 SummonMoveEngine, MpGaugeEngine, HeadUpDisplayHitNoticeEngine});
        From<CancelChargeSkillInfo>(SkillExecuteEngine)
            .On(ChargeCanceled, {UnitViewActionEngine, PlayerCommandExecuteEngine, ActiveWeaponPanelEngine,
                                 PlayerStateEngine, MpGaugeEngine, SummonMoveEngine});
        // Food follows the path of other skills: the view gets the start of the action and then
        // sends FoodSkillActionStarted to the balloon and the food panel.
        From<StartFoodSkillActionInfo>(SkillExecuteEngine).On(StartFoodSkillAction, {UnitViewActionEngine});
        From<StartExecuteFoodSkillInfo>(SkillExecuteEngine).On(StartExecuteFoodSkill, {PlayerStateEngine});
        From<SkillActionFinishedInfo>(SkillExecuteEngine)
            .On(SkillActionFinished,
                {SkillHitEffectPerformEngine, PlayerCommandExecuteEngine, PlayerStateEngine,
                 UnitViewActionEngine, ActiveWeaponPanelEngine, ActiveFoodPanelEngine, MentionInvokeEngine,
                 WeaponViewBuildEngine, SummonMoveEngine});
        From<FoodSkillActionStartedInfo>(UnitViewActionEngine)
            .On(FoodSkillActionStarted, {HeadUpDisplaySkillBalloonEngine, ActiveFoodPanelEngine});
    }
}

}
