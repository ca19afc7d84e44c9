/*
 * Keeps an element mark at the name of creatures, as the shared rule on their standing decides. A
 * creature gets its handler when it appears, and loses it by death, disappearance or the removal
 * of its docker. In between, a change of target, skirmish or visibility makes FollowRule ask the
 * rule again, and SetShown takes a mark from the pool or returns it.
 */
#include "foundation/collections/OrderedMap.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"
#include "world/hud/overhead/NameViews.h"

namespace World {

namespace {

// Marks creatures with their element while nobody fights, and the target always.
class HeadUpDisplayCreatureElementEngine
    : public HeadUpDisplayEngine,
      public Follows<HeadUpDisplayDockerNode>,
      public Steps<CreatureAppearInfo, PlayerSelectTargetCommand, SkirmishEventInfo, UnitDisappearedInfo,
                   UnitDeadInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void RemoveNode(HeadUpDisplayDockerNode& node) override { DestroyHandler(node.ID); }

    void Step(CreatureAppearInfo& info, int) override {
        const auto* const docker = DockerOf(info.UnitId);
        const auto* const creature = nodesDB.TryQueryNode<CreatureInformationNode>(info.UnitId);
        // A creature without docker or master data gets no handler from this step, and SetShown
        // passes over units that have none.
        if (!docker || !creature || !creature->Information->CreatureMasterData) return;
        CreatureElementHandler& handler = _handlers[info.UnitId];
        // The element is kept in the handler, so showing the mark later needs no further look at
        // the master data.
        handler.Element = creature->Information->CreatureMasterData->Element;
        // The new visibility is not used from the argument, since SetShown reads it from the
        // docker.
        handler.VisibleChanged =
            docker->Visible->OnVisibleChanged.Add([this, unitId = info.UnitId](bool) { FollowRule(unitId); });
    }

    void Step(PlayerSelectTargetCommand&, int) override {
        // A new target affects the creature that was selected before as well as the new one, so
        // the rule is asked for all.
        for (const auto& [unitId, handler] : _handlers) FollowRule(unitId);
    }
    void Step(SkirmishEventInfo& event, int condition) override { DispatchSkirmish(event, condition); }
    void Step(UnitDisappearedInfo& info, int) override { DestroyHandler(info.UnitId); }
    void Step(UnitDeadInfo& info, int) override { DestroyHandler(info.UnitId); }
    void Step(TeleportInformation& teleport, int step) override {
        // The pool is kept on the way to other areas and cleared only when the next one is a town.
        if (step == TeleportStep::ClearMemory && IsTown(teleport.NextMasterAreaId)) _factory.Clear();
    }

  private:
    struct CreatureElementHandler {
        Types::Element Element{};
        DockedWidget<HeadUpDisplayCreatureElementView> Mark;
        Subscription VisibleChanged;
    };

    void DestroyHandler(int64_t unitId) {
        // The mark returns to the pool while its handler still exists. Death and disappearance can
        // both reach this for one unit, and the later call finds nothing to do.
        SetShown(unitId, false);
        _handlers.Remove(unitId);
    }

    void SetShown(int64_t unitId, bool isShown) {
        CreatureElementHandler* const handler = _handlers.Find(unitId);
        if (!handler) return;
        if (!isShown) return handler->Mark.ReturnTo(_factory);
        const auto* const docker = DockerOf(unitId);
        // Visibility is tested first, so a hidden docker takes no mark from the pool. A mark that
        // is already out stays and is given the same element again.
        if (docker->Visible->IsVisible && handler->Mark.Take(_factory, *docker->HUDDocker->UnitNameRoot))
            handler->Mark->SetElement(handler->Element);
    }

    void FollowRule(int64_t unitId) {
        // The rule works both ways: true brings a mark if the docker is visible, and false returns
        // the one that is out.
        SetShown(unitId, CheckShowCreatureElementCondition(StandingOf(unitId)));
    }

    void OnPlayerJoinSkirmish() override {
        // The player's own skirmish can change the answer for every creature, whereas a single
        // unit's joining or leaving below asks only for that unit.
        for (const auto& [unitId, handler] : _handlers) FollowRule(unitId);
    }
    void OnPlayerLeaveSkirmish() override {
        for (const auto& [unitId, handler] : _handlers) FollowRule(unitId);
    }
    void OnUnitJoinSkirmish(int64_t unitId) override { FollowRule(unitId); }
    void OnUnitLeaveSkirmish(int64_t unitId) override { FollowRule(unitId); }

    HeadUpDisplayCreatureElementFactory& _factory = Get<HeadUpDisplayCreatureElementFactory>();
    Foundation::OrderedMap<int64_t, CreatureElementHandler> _handlers;
};
ENGINE(HeadUpDisplayCreatureElementEngine);

}

}
