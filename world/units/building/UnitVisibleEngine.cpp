/*
 * Marks units as visible by where they fall across the screen. A moved unit is judged alone, while
 * a moved camera or a teleport step has all of them judged again. Before a camera node has arrived
 * nothing is decided.
 */
#include "platform/drawing/Camera.h"
#include "platform/frame/Clock.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Entities.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/core/Sequencer.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"

namespace World {

namespace {

// In widths of the screen, to either side of it.
constexpr float VisibleMargin = 0.25f;

// Knows which units are on the screen or near it.
class UnitVisibleEngine : public Engine,
                          public Follows<VisibleUnitNode, CameraNode>,
                          public Steps<TeleportInformation> {
  public:
    using Engine::Engine;

    void AddNode(VisibleUnitNode& node) override {
        node.Keep(node.Transform->OnTransformChanged.Add([this, &node] { UpdateVisibility(node); }));
    }

    void AddNode(CameraNode& node) override {
        _cameraNode = node;
        node.Keep(node.Transform->OnTransformChanged.Add(Bind<&UnitVisibleEngine::UpdateAll>(this)));
    }

    void Step(TeleportInformation& teleport, int) override {
        UpdateAll();
        // Set after the update, so whoever reads the flag finds the units judged from their new
        // places.
        if (auto* node = nodesDB.TryQueryNode<TeleportNode>(teleport.TeleportId))
            node->TeleportInformation->TeleportTaskFlag |= TeleportTaskFlag::VisibilityUpdateCompleted;
    }

  private:
    void UpdateAll() {
        for (VisibleUnitNode& node : nodesDB.QueryNodes<VisibleUnitNode>()) UpdateVisibility(node);
    }

    void UpdateVisibility(const VisibleUnitNode& node) {
        IVisibleUnitComponent& unit = *node.Visible;
        const double now = Clock::GameTime();
        // Judges a unit at most once for the same game time, however many events arrive. The
        // camera is tested first: without one the time is not noted, so the unit can still be
        // judged when a camera arrives in that frame.
        if (!_cameraNode || std::exchange(unit.LastUpdatedVisibleTime, now) == now) return;
        const float x =
            _cameraNode->ThirdPersonCamera->RenderCamera->ToViewport(node.Transform->Position()).x;
        // The screen spans 0 to 1, so -0.25 to 1.25 counts as visible: 1.2 is in, 1.3 is out.
        // Height plays no part.
        const bool isVisible = x >= -VisibleMargin && x <= 1 + VisibleMargin;
        // Only the change from visible to invisible is timed, not each update spent outside.
        if (unit.IsVisible && !isVisible) unit.LastInvisibleTime = now;
        unit.SetVisible(isVisible);
    }

    Ref<CameraNode> _cameraNode;
};

ENGINE(UnitVisibleEngine);

}

}
