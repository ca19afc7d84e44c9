/*
 * Hangs the target cursor on the head-up display of the unit that the player selects, and takes it
 * down when that choice no longer holds. A selection shows it or cancels it; walking and
 * teleporting hide it outright. Harvesting, joining a fight, death, disappearance and the loss of
 * a display hide it only if HideCursorIfNeed finds that the unit matters. _carrierId remembers
 * where the cursor hangs, which can differ from the current target.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/player/PlayerQueries.h"
#include "world/player/cursors/CursorViews.h"

namespace World {

namespace {

// Keeps the cursor over the player's target.
class TargetCursorEngine
    : public Engine,
      public Follows<TargetCursorNode, HeadUpDisplayDockerNode>,
      public Steps<PlayerSelectTargetCommand, PlayerMoveToDestinationCommand, PlayerHarvestCommand,
                   PlayerJoinSkirmishCommand, UnitDeadInfo, UnitDisappearedInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void OnFrameworkInitialized() override { _factory.Build(); }

    void AddNode(TargetCursorNode& node) override {
        _cursor = node.View();
        // A newly built cursor stays detached and still until a unit is selected.
        Hide();
    }

    void RemoveNode(HeadUpDisplayDockerNode& node) override { HideCursorIfNeed(node.ID); }

    void Step(PlayerSelectTargetCommand& selection, int condition) override {
        if (condition == PlayerSelectTargetCondition::CancelSelectTarget) return Hide();
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(selection.TargetUnitId);
        // A unit without a display cannot carry the cursor, so it stays where it was and
        // _carrierId keeps naming its old carrier.
        if (!docker || !_cursor) return;
        _cursor->Show(*docker->HUDDocker->TargetCursorRoot);
        _carrierId = docker->ID;
    }
    void Step(PlayerMoveToDestinationCommand&, int) override { Hide(); }
    void Step(TeleportInformation&, int) override { Hide(); }
    void Step(PlayerHarvestCommand& harvest, int) override { HideCursorIfNeed(harvest.HarvestUnitId); }
    void Step(PlayerJoinSkirmishCommand& join, int) override { HideCursorIfNeed(join.TargetUnitId); }
    void Step(UnitDeadInfo& unit, int) override { HideCursorIfNeed(unit.UnitId); }
    void Step(UnitDisappearedInfo& unit, int) override { HideCursorIfNeed(unit.UnitId); }

  private:
    void HideCursorIfNeed(int64_t unitId) {
        const std::optional<int64_t> target = PlayerQueries(nodesDB).TargetingUnitId();
        // With target 9 and the cursor still on unit 7, news of 9, of 7 or of the player hides it,
        // while news of unit 5 leaves it. With no target, news of any unit hides it.
        if (!target || unitId == target || unitId == PlayerId() || unitId == _carrierId) Hide();
    }

    void Hide() {
        if (_cursor) _cursor->Hide();
        // Cleared along with the hiding, so later news of the former carrier no longer matches by
        // it.
        _carrierId.reset();
    }

    TargetCursorFactory& _factory = Get<TargetCursorFactory>();
    Ref<TargetCursorView> _cursor;
    // The unit that it hangs on, and would be destroyed with.
    std::optional<int64_t> _carrierId;
};
ENGINE(TargetCursorEngine);

}

}
