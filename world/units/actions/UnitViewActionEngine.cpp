/*
 * Listens to what the sequencers report about units, such as skills, enchantments, deaths,
 * harvests and moves, and passes it on to a handler that drives the unit's view. One handler
 * exists per view node, made in AddNode and dropped in RemoveNode, and the steps find it by unit
 * id and do little or nothing without one. Many steps set flags on the handler from the battle
 * status or enchantment nodes and then let it apply its state. In the other direction, handlers
 * call back into the skill sequencer when a routine has reached a given point.
 */
#include "data/masterdata/Enchantments.h"
#include "data/masterdata/MasterDataTable.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CreatureViewBuildSequencer.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/units/actions/UnitViewHandler.h"

namespace World {

namespace {

using Types::EnchantEffect;
using Types::EnchantIdleReplacement;

// No id and an id without a row both mean no replacement.
EnchantIdleReplacement IdleReplacementOf(std::optional<int32_t> masterEnchantId) {
    const auto* const row =
        masterEnchantId ? Data::Master().EnchantTable->TryFind(*masterEnchantId) : nullptr;
    return row ? row->IdleReplacement : EnchantIdleReplacement::None;
}

bool IsCombatIdleReplaceableEnchant(std::optional<int32_t> masterEnchantId) {
    return IdleReplacementOf(masterEnchantId) != EnchantIdleReplacement::None;
}

// Turns what happens to units into what their views do.
class UnitViewActionEngine
    : public Engine,
      public Follows<UnitViewNode>,
      public Steps<StartSkillActionInfo, StartFoodSkillActionInfo, ChargeSkillInfo, CancelChargeSkillInfo,
                   SkillActionFinishedInfo, ReserveSkillHitResultPerformance, UnitDeadInfo, UnitReviveInfo,
                   EnchantHitEffectInfo, EnchantAddInfo, EnchantAppearInfo, EnchantRemoveInfo,
                   EnchantEmitInfo, SummonAppearBySkillInfo, UnitDisappearActionInfo, CharacterViewBuildInfo,
                   CreatureViewBuildInfo, ExecuteEmotionInfo, StopEmotionInfo, BeginHarvestInfo,
                   EndHarvestInfo, PlayerHarvestCommand, PlayerJoinSkirmishCommand,
                   PlayerLeaveSkirmishCommand, PlayerWithdrawWeaponCommand, SkirmishEventInfo, UnitMoveInfo> {
  public:
    using Engine::Engine;

    void AddNode(UnitViewNode& node) override {
        // The handler learns whether it belongs to the player, and gets a way to start its
        // routines as tasks of this engine.
        _unitViewHandlers[node.ID] = std::make_unique<UnitViewHandler>(
            node, nodesDB, node.ID == PlayerId(),
            [this](Routine<> routine) { return StartTask(std::move(routine)); });
    }
    // Taken out of the map before it is destroyed, so whatever its end sets off no longer finds it
    // there. Dispose does the same for the whole map.
    void RemoveNode(UnitViewNode& node) override { _unitViewHandlers.extract(node.ID); }
    void Dispose() override { std::exchange(_unitViewHandlers, {}); }

    void Step(StartSkillActionInfo& action, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(action.UnitId);
        // Without a view nothing will be played, so the skill is reported as finished at once.
        if (!unit) return action.SkillActionFinishedCallback(action.SkillTargetInfo);
        FaceMainTarget(*unit, action.SkillTargetInfo.get());
        const auto* const status = nodesDB.TryQueryNode<BattleStatusCombatNode>(action.UnitId);
        // Brings the stance in line with the battle status before the action starts, and leaves it
        // alone if they agree already.
        if (status && status->Combat->IsInCombat != unit->UnitView().IsInCombat())
            unit->SetInCombat(status->Combat->IsInCombat);
        unit->DoSkillAction(action,
                            Raising(SkillActionStartedInfo{action.MasterSkillId, action.MasterWeaponId,
                                                           action.SkillId, action.SkillLevel, action.UnitId},
                                    SkillExecuteCondition::SkillActionStarted));
    }

    void Step(StartFoodSkillActionInfo& action, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(action.UnitId);
        if (unit) FaceMainTarget(*unit, action.SkillTargetInfo.get());
        // Unlike a skill, food also needs an active model. Without one the unit is still turned,
        // but the action is reported as finished at once.
        if (!unit || !unit->IsActiveModel())
            return action.SkillActionFinishedCallback(action.SkillTargetInfo);
        unit->DoFoodAction(action, Raising(FoodSkillActionStartedInfo{action.MasterFoodId,
                                                                      action.MasterSkillId, action.UnitId},
                                           SkillExecuteCondition::FoodSkillActionStarted));
    }

    void Step(ChargeSkillInfo& charge, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(charge.UnitId);
        if (!unit) return;
        SetFacingToTarget(*unit, charge.TargetUnitId);
        unit->DoChargeAction(charge, Raising(charge, SkillExecuteCondition::ChangeWeapon));
    }

    void Step(CancelChargeSkillInfo& cancel, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(cancel.UnitId);
        if (!unit) return;
        unit->DoCancelSkill(Raising(cancel, SkillExecuteCondition::ChargeCanceled));
        unit->ApplyStateToView(false);
    }

    void Step(SkillActionFinishedInfo& action, int) override {
        UnitViewHandler* const caster = GetUnitViewHandler(action.UnitId);
        // A channelled skill is ended here, unless the caster still awaits hits.
        if (caster && !caster->AwaitsHits() && caster->UnitView().IsChannelling) caster->DoCancelSkill();
        ApplyStateAfterHits(action.UnitId);
        if (!action.SkillTargetInfo) return;
        if (const auto& main = action.SkillTargetInfo->MainTarget) ApplyStateAfterHits(main->UnitId);
        for (const auto& target : action.SkillTargetInfo->SubTargets) ApplyStateAfterHits(target.UnitId);
    }

    void Step(ReserveSkillHitResultPerformance& hit, int) override {
        if (HasSkillHitResultFlag(hit.SkillHitResultFlags, SkillHitResultFlags::HpDecrease))
            CryOut(hit.UnitId);
        ApplyStateAfterHits(hit.UnitId);
    }

    void Step(SummonAppearBySkillInfo& summon, int) override {
        // Copied into the call, because that may run long after this step has returned.
        ActBehindCasts(summon.OwnerUnitId,
                       [summon](UnitViewHandler& owner) { owner.AddSummonToSpawn(summon); });
    }

    void Step(EnchantHitEffectInfo& hit, int) override { SetStunToView(hit.UnitId); }

    void Step(EnchantAddInfo& enchant, int) override {
        if (IsCombatIdleReplaceableEnchant(enchant.MasterEnchantId))
            SetUpdateCombatIdleStateToView(enchant.TargetUnitId);
    }

    void Step(EnchantAppearInfo& unit, int) override {
        // The list comes whole when a unit appears, so one stun or five lead to a single update.
        if (std::ranges::count(unit.Enchants, EnchantEffect::Stun, &EnchantInfo::EffectType) > 0)
            SetStunToView(unit.UnitId);
        if (!unit.Enchants.empty()) SetUpdateCombatIdleStateToView(unit.UnitId);
    }

    void Step(EnchantRemoveInfo& enchant, int) override {
        // Reads the enchantments again and does not simply clear the stun, so a second stun that
        // still runs keeps the unit stunned.
        if (enchant.EffectType == EnchantEffect::Stun) RemoveStunFromView(enchant.UnitId);
        if (IsCombatIdleReplaceableEnchant(enchant.MasterEnchantId))
            SetUpdateCombatIdleStateToView(enchant.UnitId);
    }

    void Step(EnchantEmitInfo& emission, int) override {
        ActBehindCasts(emission.CasterUnitId,
                       [emission](UnitViewHandler& caster) { caster.AddEnchantToEmit(emission); });
    }

    void Step(CharacterViewBuildInfo& built, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(built.UnitId);
        if (!unit) return;
        // A new view knows nothing of the fight, so stance and death are set again before the
        // state is applied.
        RestoreCombatStance(built.UnitId);
        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(built.UnitId);
        if (status && status->Death->IsDead) SetDeadToView(built.UnitId);
        unit->ApplyStateToView(true);
    }

    void Step(CreatureViewBuildInfo& built, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(built.UnitId);
        if (!unit) return;
        const auto* const row = Data::Master().CreatureTable->Find(built.MasterCreatureId.value_or(-1));
        // Creatures with an active AI, and summons, are marked before the stance is restored
        // below, so that the mark is there when the handler sets it.
        if ((row && row->ActiveAiId > 0) || unit->IsSummon()) unit->AlwaysInCombat = true;
        // A spawn animation takes the place of the stance. If one is asked for without an active
        // model, neither happens and the state alone is applied.
        if (!built.DoSpawnAnimation) {
            RestoreCombatStance(built.UnitId);
        } else if (unit->IsActiveModel()) {
            unit->DoSpawn();
        }
        unit->ApplyStateToView(true);
    }

    void Step(UnitDeadInfo& unit, int) override { SetDeadToView(unit.UnitId); }

    void Step(UnitReviveInfo& revived, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(revived.UnitId);
        if (!unit) return;
        // Has to come before the stance and the state, which would otherwise still be applied to a
        // dead unit.
        unit->SetDead(false);
        // The player may have fallen before there was time to put the weapon away.
        RestoreCombatStance(revived.UnitId);
        unit->ApplyStateToView(false);
    }

    void Step(UnitDisappearActionInfo& leaving, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(leaving.UnitId);
        if (!unit) return;
        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(leaving.UnitId);
        // Creatures and summons that are dead, or have no death status at all, leave with a
        // performance of their own. For others both callbacks run at once and in order, so the
        // removal goes on.
        if ((unit->HasCreatureInfo() || unit->IsSummon()) && (!status || status->Death->IsDead))
            return unit->DoDisappear(leaving.StartDisappear, leaving.Disappeared);
        leaving.StartDisappear();
        leaving.Disappeared();
    }

    void Step(ExecuteEmotionInfo& emotion, int condition) override {
        if (auto* unit = GetUnitViewHandler(emotion.UnitId))
            unit->DoEmote(emotion.MasterEmotionId, condition == ExecuteEmotionCondition::StartExecuteEmotion);
    }

    void Step(StopEmotionInfo& emotion, int) override {
        if (auto* unit = GetUnitViewHandler(emotion.UnitId)) unit->DoCancelEmote();
    }

    void Step(BeginHarvestInfo& harvest, int) override {
        UnitViewHandler* const unit = GetUnitViewHandler(harvest.CharacterUnitId);
        const auto* const point = nodesDB.TryQueryNode<HarvestViewNode>(harvest.HarvestUnitId);
        if (!unit || !point) return;
        unit->UnitView().FaceTowards(point->Transform->Transform());
        unit->DoHarvest(point->View->HarvestMethod);
        unit->ApplyStateToView(false);
    }

    void Step(EndHarvestInfo& harvest, int) override { SetCancelHarvestToView(harvest.CharacterUnitId); }
    void Step(PlayerHarvestCommand&, int) override { SetCancelHarvestToView(PlayerId()); }

    void Step(PlayerJoinSkirmishCommand&, int) override { SetInCombatToView(PlayerId(), true); }
    void Step(PlayerWithdrawWeaponCommand&, int) override { SetInCombatToView(PlayerId(), false); }

    void Step(PlayerLeaveSkirmishCommand&, int condition) override {
        // A refused request leaves the player where he was, so the stance is read back from the
        // battle status and not assumed.
        if (condition == PlayerSkirmishCondition::RequestLeaveSkirmishFailed)
            return RestoreCombatStance(PlayerId());
        SetInCombatToView(PlayerId(), false);
    }

    void Step(SkirmishEventInfo& event, int condition) override {
        if (condition == SkirmishCondition::Join) SetInCombatToView(event.UnitId, true);
        // The player's own leave comes through PlayerLeaveSkirmishCommand, which knows whether it
        // failed, so it is skipped here.
        if (condition == SkirmishCondition::Leave && event.UnitId != PlayerId())
            SetInCombatToView(event.UnitId, false);
    }

    void Step(UnitMoveInfo& move, int condition) override {
        UnitViewHandler* const unit = GetUnitViewHandler(move.UnitId);
        if (!unit) return;
        if (condition == UnitMoveCondition::StartJump) return unit->TriggerJump();
        const bool isRunning = condition == UnitMoveCondition::StartMove;
        unit->SetRunning(isRunning);
        // A dead unit's view gets the flag directly, so its state is not applied again for a move.
        if (unit->IsDead()) {
            unit->UnitView().SetRunning(isRunning);
        } else {
            unit->DoApplyStateToView();
        }
    }

  private:
    // Expired handlers count as missing, though they may still be in the map. Callers have to
    // check for null.
    UnitViewHandler* GetUnitViewHandler(int64_t unitId) const {
        const auto found = _unitViewHandlers.find(unitId);
        return found == _unitViewHandlers.end() || found->second->IsExpired() ? nullptr : found->second.get();
    }

    // For a handler to call when its routine has come that far.
    template <class Payload>
    UnitViewHandler::Callback Raising(Payload payload, int condition) {
        // The payload is kept by value, since the step's own argument may be gone by the time this
        // runs, and a fresh copy goes out with each call.
        return [this, payload, condition] { _skillExecuteSequencer.Next(this, Payload(payload), condition); };
    }

    bool HasCastsWaiting(int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<SkillExecutableNode>(unitId);
        // A unit without the node has nothing waiting, which also ends the wait in AwaitCasts when
        // the caster is removed.
        return unit && !unit->SkillExecute->ReserveExecuteTask.empty();
    }

    // What a cast brings about has come together with it, and that may have yet to reach the caster's view.
    void ActBehindCasts(int64_t casterUnitId, Delegate<void(UnitViewHandler&)> act) {
        // With an empty queue the action runs now, within the step. Otherwise a task waits until
        // the queue is empty, and a caster who has no view by then is passed over.
        if (HasCastsWaiting(casterUnitId)) {
            StartTask(AwaitCasts(casterUnitId, std::move(act)));
        } else if (UnitViewHandler* caster = GetUnitViewHandler(casterUnitId)) {
            act(*caster);
        }
    }

    Routine<> AwaitCasts(int64_t casterUnitId, Delegate<void(UnitViewHandler&)> act) {
        co_await Until([&] { return !HasCastsWaiting(casterUnitId); });
        // Looked up after the wait, as a handler from before it may have been destroyed.
        if (UnitViewHandler* caster = GetUnitViewHandler(casterUnitId)) act(*caster);
    }

    void FaceMainTarget(UnitViewHandler& unit, const SkillTargetInfo* targets) const {
        if (targets && targets->MainTarget) SetFacingToTarget(unit, targets->MainTarget->UnitId);
    }

    // A player who heals himself goes on facing his enemy.
    void SetFacingToTarget(UnitViewHandler& unit, int64_t targetUnitId) const {
        // If player 7 targets 7, he turns to the unit he has selected, say 12. For another target,
        // or another unit, Face turns it to the target given.
        if (unit.UnitId() == PlayerId() && targetUnitId == PlayerId()) return SetPlayerFacingToTarget(unit);
        Face(unit, targetUnitId);
    }

    void SetPlayerFacingToTarget(UnitViewHandler& player) const {
        const auto* const node = nodesDB.TryQueryNode<PlayerTargetNode>(PlayerId());
        // Without a selected target he keeps the direction he has.
        if (node && node->Target->TargetingUnitId) Face(player, *node->Target->TargetingUnitId);
    }

    void Face(UnitViewHandler& unit, int64_t targetUnitId) const {
        const auto* const target = nodesDB.TryQueryNode<UnitViewNode>(targetUnitId);
        // A unit gives no direction to itself, and a target without a view has no place to turn
        // to.
        if (target && targetUnitId != unit.UnitId())
            unit.UnitView().FaceTowards(target->Transform->Transform());
    }

    void ApplyStateAfterHits(int64_t unitId) const {
        UnitViewHandler* const unit = GetUnitViewHandler(unitId);
        // A unit that still awaits hits is left as it is, so its new state does not overtake the
        // blows.
        if (unit && !unit->AwaitsHits()) unit->DoApplyStateToView();
    }

    // The last blow has the sound of the fall.
    void CryOut(int64_t unitId) const {
        UnitViewHandler* const unit = GetUnitViewHandler(unitId);
        const auto* const status = nodesDB.TryQueryNode<BattleStatusHpNode>(unitId);
        if (unit && status && status->Hp->Hp > 0) unit->CryOut();
    }

    void SetDeadToView(int64_t unitId) {
        UnitViewHandler* const unit = GetUnitViewHandler(unitId);
        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(unitId);
        if (!unit || !status) return;
        // Death is read from the battle status, so a report that the status does not bear out
        // leaves the unit standing.
        unit->SetDead(status->Death->IsDead);
        if (!unit->IsDead()) return;
        // Or it would rise with the weapon of the card that it was charging.
        unit->DoCancelSkill(Raising(CancelChargeSkillInfo{unitId}, SkillExecuteCondition::ChargeCanceled));
        // Struck down in the middle of a charge, it falls once that is cancelled.
        if (unit->IsActivatingSkill()) {
            unit->DoApplyStateToView();
        } else {
            unit->ApplyStateToView(false);
        }
    }

    UnitViewHandler* UpdateStun(int64_t unitId) const {
        UnitViewHandler* const unit = GetUnitViewHandler(unitId);
        const auto* const enchants = nodesDB.TryQueryNode<EnchantNode>(unitId);
        if (!unit || !enchants) return nullptr;
        // Asks for the effect among the enchantments held now, so the flag does not depend on
        // which one was just added or removed.
        unit->SetStun(enchants->Enchant->ContainEnchantEffect(EnchantEffect::Stun));
        return unit;
    }

    void SetStunToView(int64_t unitId) const {
        UnitViewHandler* const unit = UpdateStun(unitId);
        // While a skill or task runs the flag changes but the view is not disturbed. Removing a
        // stun has no such limit and applies the state right away.
        if (unit && !unit->IsActivatingSkill() && !unit->HasTask()) unit->DoApplyStateToView();
    }

    void RemoveStunFromView(int64_t unitId) const {
        if (UnitViewHandler* unit = UpdateStun(unitId)) unit->ApplyStateToView(false);
    }

    void SetUpdateCombatIdleStateToView(int64_t unitId) const {
        UnitViewHandler* const unit = GetUnitViewHandler(unitId);
        const auto* const node = nodesDB.TryQueryNode<EnchantNode>(unitId);
        if (!unit || !node) return;
        // Starts from None and keeps the highest value, so the order of the enchantments does not
        // matter. If the greater of two is removed, the other takes over, and with none left the
        // replacement is None.
        EnchantIdleReplacement greatest = EnchantIdleReplacement::None;
        for (const auto& [effect, enchants] : node->Enchant->Enchants) {
            for (const EnchantInfo& enchant : enchants)
                greatest = std::max(greatest, IdleReplacementOf(enchant.MasterEnchantId));
        }
        unit->SetCombatIdleReplacement(greatest, true);
    }

    void SetInCombatToView(int64_t unitId, bool isInCombat) const {
        UnitViewHandler* const unit = GetUnitViewHandler(unitId);
        if (!unit) return;
        unit->SetInCombat(isInCombat);
        // Entering combat turns a player to the selected target. Leaving it turns nobody.
        if (isInCombat && unit->UnitViewNode().Visible->UnitKind == UnitKind::Player)
            SetPlayerFacingToTarget(*unit);
    }

    void RestoreCombatStance(int64_t unitId) const {
        // A unit without a combat status keeps the stance it has.
        if (const auto* status = nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId))
            SetInCombatToView(unitId, status->Combat->IsInCombat);
    }

    void SetCancelHarvestToView(int64_t unitId) const {
        if (UnitViewHandler* unit = GetUnitViewHandler(unitId)) unit->DoCancelHarvest();
    }

    SkillExecuteSequencer& _skillExecuteSequencer = Get<SkillExecuteSequencer>();
    // By unit id, and owned here, so pointers from GetUnitViewHandler must not be kept across a
    // wait.
    std::map<int64_t, std::unique_ptr<UnitViewHandler>> _unitViewHandlers;
};

ENGINE(UnitViewActionEngine);

}

}
