#pragma once

namespace Platform {
class SceneObject;
}

namespace World {

// What the player's implementer needs of two views, in order to hang the one on the other.
class IHasSkeleton {
  public:
    // Null while there is no model.
    virtual Platform::SceneObject* SkeletonRoot() = 0;

  protected:
    ~IHasSkeleton() = default;
};

class ISkeletonEffect {
  public:
    virtual bool HasEffectInstance() const = 0;
    virtual void AttachToRoot(Platform::SceneObject& root) = 0;

  protected:
    ~ISkeletonEffect() = default;
};

}
