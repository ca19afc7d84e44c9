/*
 * Shows what a unit has obtained by harvesting in a balloon on that unit's docker. A step takes a
 * widget for the unit, hooks up its return and starts it. The widget goes back when it has shown
 * everything or when the docker's node is removed.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HarvestViews.h"

namespace World {

namespace {

// Gives whoever has harvested a balloon, until it has shown all.
class HeadUpDisplayHarvestBalloonEngine : public Engine,
                                          public Follows<HeadUpDisplayDockerNode>,
                                          public Steps<HarvestObtainedItemInfo> {
  public:
    using Engine::Engine;

    // Runs for each docker removed, also for one that has no balloon out.
    void RemoveNode(HeadUpDisplayDockerNode& node) override { _activeNodes.Return(node.ID); }

    void Step(HarvestObtainedItemInfo& info, int) override {
        const int64_t unitId = info.CharacterUnitId;
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId);
        if (!docker) return;
        auto* const balloon = _activeNodes.Take(unitId, *docker->HUDDocker->HarvestBalloonRoot);
        if (!balloon) return;
        // Set before Show, so that the return is in place however soon the showing ends.
        balloon->OnShowCompleted = _activeNodes.ReturnerOf(unitId);
        balloon->Show(info);
    }

  private:
    DockedWidgets<HeadUpDisplayHarvestBalloonView, HeadUpDisplayHarvestBalloonFactory> _activeNodes{
        Get<HeadUpDisplayHarvestBalloonFactory>()};
};
ENGINE(HeadUpDisplayHarvestBalloonEngine);

}

}
