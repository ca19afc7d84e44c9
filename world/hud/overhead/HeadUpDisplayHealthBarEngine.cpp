/*
 * Keeps a handler for each unit that may need a health bar, and shows, updates or hides the bar as
 * the unit's standing changes. Follow creates the handler and its subscriptions, ShowHealthBar
 * takes a bar from the factory onto the docker, and HideHealthBar gives it back once it is hidden.
 * IsWanted decides from the standing and the share of health left, though some events apply rules
 * of their own. A unit must be followed before it can have a bar.
 */
#include "foundation/collections/OrderedMap.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"
#include "world/hud/overhead/HeadUpDisplayUnitHealthBarView.h"

namespace World {

namespace {

// Hangs health bars over the player, the target and those who fight; in towns over nobody.
class HeadUpDisplayHealthBarEngine
    : public HeadUpDisplayEngine,
      public Follows<BattleStatusHpNode, HeadUpDisplayDockerNode>,
      public Steps<CharacterJobLevelUpInfo, EnchantEffectInfo, UnitReviveInfo,
                   ReserveSkillHitResultPerformance, SkirmishEventInfo, CharacterAppearInfo,
                   PlayerSelectTargetCommand, PartyEventInfo, TeleportInformation, UnitDisappearedInfo> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    // The two nodes may come in either order. Follow fails until both are there, so the later one
    // brings up the player's bar.
    void AddNode(BattleStatusHpNode& node) override { ShowIfPlayer(node.ID); }
    void AddNode(HeadUpDisplayDockerNode& node) override { ShowIfPlayer(node.ID); }
    void RemoveNode(BattleStatusHpNode& node) override { DestroyHandler(node.ID); }
    void RemoveNode(HeadUpDisplayDockerNode& node) override { DestroyHandler(node.ID); }

    void Step(CharacterJobLevelUpInfo& info, int) override { ApplyCurrentStatusToView(info.UnitId); }
    void Step(EnchantEffectInfo& info, int) override { ApplyCurrentStatusToView(info.UnitId); }
    void Step(UnitReviveInfo& info, int) override { ApplyCurrentStatusToView(info.UnitId); }
    void Step(ReserveSkillHitResultPerformance& hit, int) override {
        using enum SkillHitResultFlags;
        // Hits that change no health, and so leave nothing to redraw, are passed over.
        if (HasSkillHitResultFlag(hit.SkillHitResultFlags, HpDecrease | HpIncrease))
            ApplyCurrentStatusToView(hit.UnitId);
    }
    void Step(SkirmishEventInfo& event, int condition) override { DispatchSkirmish(event, condition); }
    void Step(UnitDisappearedInfo& info, int) override { DestroyHandler(info.UnitId); }

    void Step(CharacterAppearInfo& info, int) override {
        // Combat is asked first, so that a unit appearing at peace gets no handler here.
        if (StandingOf(info.UnitId).IsInCombat && Follow(info.UnitId)) ShowHealthBar(info.UnitId, AtOnce);
    }

    void Step(PlayerSelectTargetCommand& selection, int) override {
        // The result can be ignored: the loop goes over all followed units anyway, so a former
        // target with no other claim to a bar loses it in the same pass.
        Follow(selection.TargetUnitId);
        // Showing and hiding may fill or empty a handler's bar but must not add or remove
        // handlers, because this loop walks the map.
        for (const auto& [unitId, handler] : _handlers) SetShown(unitId, IsWanted(unitId), AtOnce);
    }

    void Step(PartyEventInfo& event, int condition) override {
        if (!TrackParty(event, condition)) return;
        for (const auto& [unitId, handler] : _handlers) {
            const UnitStanding unit = StandingOf(unitId);
            // Party membership changes only the kind of a bar here, not whether it is shown.
            if (handler.Bar && unit.IsVisible) handler.Bar->UpdateKind(HealthBarKindOf(unit));
        }
    }

    void Step(TeleportInformation& teleport, int step) override {
        // Follow refuses units in towns, so the factory's stock is not needed there.
        if (step == TeleportStep::ClearMemory && IsTown(teleport.NextMasterAreaId)) _factory.Clear();
    }

  private:
    static constexpr bool AtOnce = true, Fading = false;

    struct HealthBarHandler {
        Ref<IHpComponent> Hp;
        // Held until it has faded out.
        DockedWidget<HeadUpDisplayUnitHealthBarView> Bar;
        // Held in the handler because their callbacks look it up by id, partly through Need, and
        // so must not outlast it.
        Subscription VisibleChanged, HpChanged, DebugHpChanged;
    };

    // False where the unit can have no bar, or not yet.
    bool Follow(int64_t unitId) {
        if (_handlers.Contains(unitId)) return true;
        const auto* const status = nodesDB.TryQueryNode<BattleStatusHpNode>(unitId);
        const auto* const area = nodesDB.TryGetSingletonNode<AreaNode>();
        const auto* const docker = DockerOf(unitId);
        if (!status || !area || !docker) return false;
        const std::optional<int32_t> masterAreaId = area->AreaInformation->MasterAreaId;
        if (!masterAreaId || IsTown(*masterAreaId)) return false;

        // Created only after all checks have passed, so that a handler found in the map has its
        // health component and IsWanted can dereference it.
        HealthBarHandler& handler = _handlers[unitId];
        handler.Hp = status->Hp;
        handler.VisibleChanged = docker->Visible->OnVisibleChanged.Add(
            [this, unitId](bool) { SetShown(unitId, IsWanted(unitId), AtOnce); });
        handler.HpChanged =
            handler.Hp->OnHpUpdate.Add([this, unitId](int64_t, int64_t) { OnHpStatusChanged(unitId); });
        handler.DebugHpChanged = handler.Hp->OnDebugHpUpdate.Add(
            [this, unitId](int64_t, int64_t) { ApplyCurrentStatusToView(unitId); });
        return true;
    }

    void DestroyHandler(int64_t unitId) {
        // Must come before the removal: the callback of the hide finds the handler by id, and
        // afterwards it could not return the bar. A unit without a handler is passed over, as this
        // can be called several times for one unit.
        HideHealthBar(unitId, AtOnce);
        _handlers.Remove(unitId);
    }

    bool IsWanted(int64_t unitId) const {
        // The unit must be followed already; callers walk the handlers or are called from a
        // handler's own subscriptions.
        const IHpComponent& hp = *Need(_handlers.Find(unitId)).Hp;
        return CheckShowHealthBarCondition(StandingOf(unitId), CalculateHpRate(hp.Hp, hp.MaxHp));
    }

    void ShowIfPlayer(int64_t unitId) {
        if (unitId == PlayerId() && Follow(unitId)) ShowHealthBar(unitId, AtOnce);
    }

    void SetShown(int64_t unitId, bool isShown, bool skipAnimation) {
        if (isShown) {
            ShowHealthBar(unitId, skipAnimation);
        } else {
            HideHealthBar(unitId, skipAnimation);
        }
    }

    void ShowHealthBar(int64_t unitId, bool skipAnimation) {
        HealthBarHandler* const handler = _handlers.Find(unitId);
        const UnitStanding unit = StandingOf(unitId);
        // Visibility also proves that there is a docker, since StandingOf reports a unit without
        // one as not visible. The next line dereferences DockerOf on that ground.
        if (!handler || handler->Bar || !unit.IsVisible) return;
        if (handler->Bar.Take(_factory, *DockerOf(unitId)->HUDDocker->HealthBarRoot))
            handler->Bar->Show(handler->Hp->Hp, handler->Hp->MaxHp, HealthBarKindOf(unit), skipAnimation);
    }

    void HideHealthBar(int64_t unitId, bool skipAnimation) {
        HealthBarHandler* const handler = _handlers.Find(unitId);
        if (!handler) return;
        // This has to catch a handler that holds no bar too, since SetShown also hides units that
        // have none and the next line dereferences the bar.
        if (handler->Bar.IsGone()) return handler->Bar.ReturnTo(_factory);
        // The fade may outlast the handler or this engine, so the callback is bound to the
        // engine's life and looks the handler up again instead of keeping a pointer.
        handler->Bar->Hide(skipAnimation, WhileAlive(*this, [this, unitId] {
                               if (auto* const hidden = _handlers.Find(unitId))
                                   hidden->Bar.ReturnTo(_factory);
                           }));
    }

    void ApplyCurrentStatusToView(int64_t unitId) {
        const HealthBarHandler* const handler = _handlers.Find(unitId);
        if (handler && handler->Bar) handler->Bar->ApplyToView(handler->Hp->Hp, handler->Hp->MaxHp);
    }

    // In combat the numbers arrive before the blow is seen to land: the bar waits for the battle's steps.
    void OnHpStatusChanged(int64_t unitId) {
        // A missing bar may come up even in combat. Show draws the present numbers, so no update
        // has to follow.
        if (!Need(_handlers.Find(unitId)).Bar) {
            if (IsWanted(unitId)) ShowHealthBar(unitId, AtOnce);
        } else if (!StandingOf(unitId).IsInCombat) {
            ApplyCurrentStatusToView(unitId);
        }
    }

    void OnPlayerJoinSkirmish() override {
        for (const auto& [unitId, handler] : _handlers) {
            if (unitId != PlayerId()) SetShown(unitId, IsWanted(unitId), Fading);
        }
    }

    void OnPlayerLeaveSkirmish() override {
        for (const auto& [unitId, handler] : _handlers) {
            const UnitStanding unit = StandingOf(unitId);
            // The share of health is not asked here: a wounded unit that is neither targeted nor
            // in combat loses its bar.
            if (unitId != PlayerId()) SetShown(unitId, unit.IsTargeted || unit.IsInCombat, Fading);
        }
    }

    void OnUnitJoinSkirmish(int64_t unitId) override {
        const UnitStanding unit = StandingOf(unitId);
        // Follow comes first so that the unit has a handler even if no bar is due yet. With the
        // player in skirmish 5, an untargeted unit joining 8 is followed without a bar;
        // OnPlayerJoinSkirmish can show it later.
        if (Follow(unitId) && (unit.IsTargeted || !unit.IsPlayerInCombat || unit.HasPlayerSkirmishId))
            ShowHealthBar(unitId, Fading);
    }

    void OnUnitLeaveSkirmish(int64_t unitId) override {
        SetShown(unitId, StandingOf(unitId).IsTargeted, Fading);
    }

    HeadUpDisplayHealthBarFactory& _factory = Get<HeadUpDisplayHealthBarFactory>();
    Foundation::OrderedMap<int64_t, HealthBarHandler> _handlers;
};
ENGINE(HeadUpDisplayHealthBarEngine);

}

}
