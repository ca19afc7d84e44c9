#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"

namespace World {

namespace {

// Keeps the box within which the player stands close enough to use a unit.
class UnitInteractableEngine : public Engine,
                               public Follows<InteractableUnitNode>,
                               public Steps<HarvestAppearInfo> {
  public:
    using Engine::Engine;

    void RemoveNode(InteractableUnitNode& node) override { _following.erase(node.ID); }

    void Step(HarvestAppearInfo& harvest, int) override {
        SetUnitInteractableRange(harvest.UnitId, harvest.InteractableRange);
    }

    void SetUnitInteractableRange(int64_t unitId, const Bounds3& box) const {
        if (const auto* node = nodesDB.TryQueryNode<InteractableUnitNode>(unitId))
            node->Interactable->InteractableRange = box;
    }

    // A box of this size that goes along with its unit. Nothing uses it yet.
    void SetUnitInteractableRange(int64_t unitId, const glm::vec3& size) {
        const Ref node = nodesDB.TryQueryNode<InteractableUnitNode>(unitId);
        if (!node) return;
        node->Interactable->InteractableRange = {node->Transform->Position(), size};
        _following[unitId] = node->Transform->OnTransformChanged.Add(
            [node] { node->Interactable->InteractableRange.Center = node->Transform->Position(); });
    }

  private:
    std::map<int64_t, Subscription> _following;
};

ENGINE(UnitInteractableEngine);

}

}
