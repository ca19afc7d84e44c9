/*
 * Keeps an anima gauge over creatures that hold anima and that the display condition admits. A
 * unit gets a handler once both its docker node and its anima node can be found. The handler
 * subscribes to changes of visibility and anima, and these, like the player's or a unit's joining
 * a skirmish, lead to FollowRule, which takes or returns the gauge. Handlers are kept by unit id,
 * and the callbacks capture that id, not a reference to the handler.
 */
#include <algorithm>

#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/battle/BattleMarks.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"

namespace World {

namespace {

// Shows the anima that creatures hold; while the player fights, only in that fight.
class HeadUpDisplayAnimaGaugeEngine
    : public HeadUpDisplayEngine,
      public Follows<HeadUpDisplayDockerNode, BattleStatusAnimaNode>,
      public Steps<SkirmishEventInfo, UnitDisappearedInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    // The two nodes of a unit may come in either order. CreateHandler gives up quietly until both
    // can be found, so the later arrival does the work.
    void AddNode(HeadUpDisplayDockerNode& node) override { CreateHandler(node.ID); }
    void AddNode(BattleStatusAnimaNode& node) override { CreateHandler(node.ID); }
    void RemoveNode(HeadUpDisplayDockerNode& node) override { RemoveHandler(node.ID); }
    void RemoveNode(BattleStatusAnimaNode& node) override { RemoveHandler(node.ID); }

    void Step(SkirmishEventInfo& event, int condition) override { DispatchSkirmish(event, condition); }
    void Step(UnitDisappearedInfo& info, int) override { RemoveHandler(info.UnitId); }
    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::ClearMemory) _factory.Clear();
    }

  private:
    struct AnimaGaugeHandler {
        Ref<IAnimaComponent> Anima;
        DockedWidget<HeadUpDisplayAnimaGaugeView> Gauge;
        Subscription VisibleChanged, AnimaUpdated;

        // One element above 0 is enough: counts of 0, 0 and 2 have a maximum of 2, so the gauge
        // may show.
        bool ContainAnyAnima() const { return std::ranges::max(Anima->Animas) > 0; }
    };

    void CreateHandler(int64_t unitId) {
        const auto* const docker = DockerOf(unitId);
        const auto* const status = nodesDB.TryQueryNode<BattleStatusAnimaNode>(unitId);
        if (!docker || !status || docker->Visible->UnitKind != UnitKind::Creature) return;
        AnimaGaugeHandler& handler = _handlers[unitId];
        handler.Anima = status->Anima;
        handler.VisibleChanged =
            docker->Visible->OnVisibleChanged.Add([this, unitId](bool) { FollowRule(unitId); });
        handler.AnimaUpdated = status->Anima->OnAnimaUpdated.Add([this, unitId](const AnimaCounts& animas) {
            // A gauge that is up just takes the new counts; if they have all dropped to 0,
            // UpdateView hides its elements while the widget stays taken. Without a gauge,
            // FollowRule decides whether the new counts call for one.
            const auto& gauge = _handlers[unitId].Gauge;
            if (gauge) {
                gauge->UpdateView(animas);
            } else {
                FollowRule(unitId);
            }
        });
        // Anima that the creature already holds would otherwise stay unseen until the next change.
        FollowRule(unitId);
    }

    void RemoveHandler(int64_t unitId) {
        // The gauge goes back before the handler is erased, since the handler is what holds it.
        ReturnGauge(unitId);
        _handlers.Remove(unitId);
    }

    void ReturnGauge(int64_t unitId) {
        if (auto* const handler = _handlers.Find(unitId)) handler->Gauge.ReturnTo(_factory);
    }

    void FollowRule(int64_t unitId) {
        AnimaGaugeHandler* const handler = _handlers.Find(unitId);
        if (!handler) return;
        if (!handler->ContainAnyAnima() || !CheckShowAnimaGaugeCondition(StandingOf(unitId)))
            return handler->Gauge.ReturnTo(_factory);
        if (handler->Gauge.Take(_factory, *DockerOf(unitId)->HUDDocker->AnimaGaugeRoot))
            handler->Gauge->UpdateView(handler->Anima->Animas);
    }

    void OnPlayerJoinSkirmish() override {
        // Whether the player fights changes which units the condition admits, so every handler is
        // judged again, on leaving as on joining.
        for (const auto& [unitId, handler] : _handlers) FollowRule(unitId);
    }
    void OnPlayerLeaveSkirmish() override { OnPlayerJoinSkirmish(); }
    void OnUnitJoinSkirmish(int64_t unitId) override { FollowRule(unitId); }
    // Returned without asking the rule. The handler stays, so a later change of anima or
    // visibility can still bring the gauge back.
    void OnUnitLeaveSkirmish(int64_t unitId) override { ReturnGauge(unitId); }

    HeadUpDisplayAnimaGaugeFactory& _factory = Get<HeadUpDisplayAnimaGaugeFactory>();
    Foundation::OrderedMap<int64_t, AnimaGaugeHandler> _handlers;
};
ENGINE(HeadUpDisplayAnimaGaugeEngine);

}

}
