#pragma once

#include "world/views/ViewTypes.h"

namespace World {

struct LegacyBone {
    Ref<SceneObject> Transform;
    // In a walk of the model, parents before their children.
    int32_t Index = 0;
    // -1 for the root.
    int32_t ParentIndex = -1;
    std::string Name;
    // With that of all bones above, as the model stood when the skeleton was made.
    glm::vec3 Scale{1};

    glm::vec3 Position() const { return Transform->WorldPosition(); }
    glm::vec3 LocalToWorldSpace(const glm::vec3& point) const { return Transform->ToWorld(point); }
};

// Every object of a model as a bone that is found by its exact name.
class LegacySkeleton {
  public:
    explicit LegacySkeleton(SceneObject& root);
    // From the model's child "Root" down; from the model itself where it has none.
    static std::shared_ptr<LegacySkeleton> OfModel(SceneObject& model);

    const LegacyBone* GetBone(std::string_view boneName) const;
    const LegacyBone& GetBoneOrRoot(std::string_view boneName) const;
    // -1 where there is none.
    int32_t GetBoneIndex(std::string_view boneName) const;
    const LegacyBone& GetRootBone() const { return _bones[_root]; }
    SceneObject* GetRootTransform() const { return GetRootBone().Transform.Get(); }
    // By name.
    const std::vector<LegacyBone>& Bones() const { return _bones; }

  private:
    void Collect(SceneObject& object, int32_t parent);

    std::vector<LegacyBone> _bones;
    size_t _root = 0;
};

}
