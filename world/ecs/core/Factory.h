#pragma once

#include "platform/core/Routine.h"
#include "world/ecs/core/Entities.h"

namespace World {

class Composition;
struct ContextTemplateHolder;

// Builds the entities of a kind. A world makes one of each when an engine first asks for it.
class Factory : public Alive {
  public:
    explicit Factory(Composition& world);
    Factory(const Factory&) = delete;
    virtual ~Factory() = default;

  protected:
    const ContextTemplateHolder& Templates() const;
    // A new object below the world's own, for what the factory keeps.
    SceneObject& CreateRoot() const;

    Entities& nodesDB;

  private:
    Composition& _world;
};

// A factory whose assets are loaded before the world starts, and kept until its end.
class IPersistentAssetHandler {
  public:
    virtual Routine<> LoadAssets() = 0;
    virtual void ReleaseAssets() = 0;

  protected:
    ~IPersistentAssetHandler() = default;
};

}
