/*
 * Makes near drops larger than far ones. A drop that moves rescales itself, a camera that moves
 * rescales all drops, and both paths meet in UpdateScale, which does its work once per drop and
 * frame.
 */
#include "platform/frame/Clock.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"

namespace World {

namespace {

// In front of the camera.
constexpr float NearDepth = 5, FarDepth = 20;
// Between the two depths the scale runs evenly: a depth of 12.5 is halfway and gives 1.2. Outside
// them it stays at 1.4 or 1.
constexpr float NearScale = 1.4f, FarScale = 1;

// Sizes drops by their depth, whenever they or the camera have moved.
class DropScaleEngine : public Engine, public Follows<DropViewScaleNode, CameraNode> {
  public:
    using Engine::Engine;

    void AddNode(DropViewScaleNode& drop) override {
        drop.Keep(
            drop.Transform->OnTransformChanged.Add(WhileAlive(*this, [this, &drop] { UpdateScale(drop); })));
    }

    void AddNode(CameraNode& camera) override {
        camera.Keep(camera.Transform->OnTransformChanged.Add(Bind<&DropScaleEngine::UpdateAll>(this)));
    }

  private:
    void UpdateAll() const {
        for (const DropViewScaleNode& drop : nodesDB.QueryNodes<DropViewScaleNode>()) UpdateScale(drop);
    }

    void UpdateScale(const DropViewScaleNode& drop) const {
        const auto* const camera = nodesDB.TryGetSingletonNode<CameraNode>();
        if (!camera || !drop.Transform || !drop.Transform->Transform().IsActiveInHierarchy()) return;
        // Stamps the time and stops if it was already stamped in this frame. Inactive drops return
        // earlier, so they do not use up their turn.
        if (std::exchange(drop.ViewScale->LastScaleUpdatedTime, Clock::GameTime()) == Clock::GameTime())
            return;
        const float depth = drop.Transform->Position().z - camera->Transform->Position().z;
        const float far = std::clamp((depth - NearDepth) / (FarDepth - NearDepth), 0.f, 1.f);
        drop.Transform->Transform().SetLocalScale(glm::vec3(std::lerp(NearScale, FarScale, far)));
    }
};

ENGINE(DropScaleEngine);

}

}
