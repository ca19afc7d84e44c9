/*
 * Gives the canvas over a unit a sorting order that follows from how the unit stands to the
 * player. A new target, a party change or the player's own joining or leaving of a skirmish leads
 * to UpdateSortOrder, which goes over the docker nodes again; an event of another unit sets the
 * order of that unit alone. The remembered target is shared between the selection step, which
 * writes it, and UpdateSortOrder, which sets that unit apart from the rest.
 */
#include "platform/ui/Canvas.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Follows.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"

namespace World {

namespace {

// Where widgets of several units overlap, those that matter most to the player are in front.
class HeadUpDisplaySortOrderEngine
    : public HeadUpDisplayEngine,
      public Follows<HeadUpDisplayDockerNode>,
      public Steps<PlayerSelectTargetCommand, SkirmishEventInfo, PartyEventInfo> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void AddNode(HeadUpDisplayDockerNode& node) override { SetOrder(node.ID, false); }
    void RemoveNode(HeadUpDisplayDockerNode& node) override {
        // If the ID stayed, choosing the same ID later would look like no change in Step, and the
        // orders would not be updated.
        if (_lastPlayerTargetedUnitId == node.ID) _lastPlayerTargetedUnitId.reset();
    }

    void Step(PlayerSelectTargetCommand& selection, int) override {
        // The new target is stored before UpdateSortOrder reads it; the old one comes back for the
        // comparison.
        if (std::exchange(_lastPlayerTargetedUnitId, selection.TargetUnitId) != selection.TargetUnitId)
            UpdateSortOrder();
    }
    void Step(SkirmishEventInfo& event, int condition) override { DispatchSkirmish(event, condition); }
    void Step(PartyEventInfo& event, int condition) override {
        if (TrackParty(event, condition)) UpdateSortOrder();
    }

  private:
    void OnPlayerJoinSkirmish() override { UpdateSortOrder(); }
    void OnPlayerLeaveSkirmish() override { UpdateSortOrder(); }
    void OnUnitJoinSkirmish(int64_t unitId) override {
        const UnitStanding unit = StandingOf(unitId);
        if (unit.IsPlayerInCombat) SetOrder(unitId, unit.HasPlayerSkirmishId);
    }
    void OnUnitLeaveSkirmish(int64_t unitId) override { SetOrder(unitId, false); }

    void UpdateSortOrder() {
        for (const auto& node : nodesDB.QueryNodes<HeadUpDisplayDockerNode>()) {
            if (!node.HUDDocker || !node.HUDDocker->IsAlive()) continue;
            // An empty target equals no ID. A player who is their own target keeps the player's
            // order.
            if (node.ID == _lastPlayerTargetedUnitId && node.ID != PlayerId()) {
                node.HUDDocker->Canvas->sortingOrder = HeadUpDisplaySortOrder::MainTarget;
            } else {
                SetOrder(node.ID, StandingOf(node.ID).FightsBesidePlayer());
            }
        }
    }

    void SetOrder(int64_t unitId, bool fightsBesidePlayer) {
        if (const auto* const node = DockerOf(unitId))
            node->HUDDocker->Canvas->sortingOrder = SortOrderOf(StandingOf(unitId), fightsBesidePlayer);
    }

    std::optional<int64_t> _lastPlayerTargetedUnitId;
};
ENGINE(HeadUpDisplaySortOrderEngine);

}

}
