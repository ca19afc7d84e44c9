#include "foundation/OrderedMap.h"
#include "world/ecs/core/Engine.h"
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

    void RemoveNode(HeadUpDisplayDockerNode& node) override { ReturnBalloon(node.ID); }

    void Step(HarvestObtainedItemInfo& info, int) override {
        const int64_t unitId = info.CharacterUnitId;
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId);
        if (!docker) return;
        auto& balloon = _activeNodes[unitId];
        if (!balloon.Take(_factory, *docker->HUDDocker->HarvestBalloonRoot)) return;
        balloon->OnShowCompleted = WhileAlive(*this, [this, unitId] { ReturnBalloon(unitId); });
        balloon->Show(info);
    }

  private:
    void ReturnBalloon(int64_t unitId) {
        if (auto* const balloon = _activeNodes.Find(unitId)) balloon->ReturnTo(_factory);
        _activeNodes.Remove(unitId);
    }

    HeadUpDisplayHarvestBalloonFactory& _factory = Get<HeadUpDisplayHarvestBalloonFactory>();
    Foundation::OrderedMap<int64_t, DockedWidget<HeadUpDisplayHarvestBalloonView>> _activeNodes;
};
ENGINE(HeadUpDisplayHarvestBalloonEngine);

}

}
