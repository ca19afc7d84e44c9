#pragma once

#include "world/ecs/entities/SceneFactory.h"
#include "world/ecs/entities/UnitNodes.h"

namespace World {

// Builds the units that the server announces, at the top of the scene. Null where the template does not serve
// all nodes of the kind.
class UnitFactory final : public SceneFactory {
  public:
    using SceneFactory::SceneFactory;

    VisibleUnitNode* BuildPlayer(int64_t unitId, const glm::vec3& position);
    VisibleUnitNode* BuildCharacter(int64_t unitId, const glm::vec3& position);
    VisibleUnitNode* BuildCreature(int64_t unitId, const glm::vec3& position);
    VisibleUnitNode* BuildHarvest(int64_t unitId, const glm::vec3& position);
    VisibleUnitNode* BuildWarpPoint(int64_t unitId, const glm::vec3& position);
    VisibleUnitNode* BuildNpc(int64_t unitId, const glm::vec3& position);
    SummonableNode* BuildSummon(int64_t unitId, int64_t ownerId, const glm::vec3& position);

  private:
    template <class D>
    VisibleUnitNode* Build(TemplateField original, int64_t unitId, const glm::vec3& position);
    VisibleUnitNode* MakeTappable(VisibleUnitNode* unit);
};

class CaptureStudioUnitViewFactory final : public SceneFactory {
  public:
    using SceneFactory::SceneFactory;
    CaptureStudioCharacterViewNode* BuildCharacter(int64_t unitId);
};

}
