#pragma once

#include <memory>
#include <vector>

#include "world/ecs/core/Engine.h"
#include "world/ecs/core/IMemoryManager.h"

namespace World {

// The engines of one world in adding order, and the entities that they share.
class EnginesRoot {
  public:
    explicit EnginesRoot(IMemoryManager& memoryManager) : _memoryManager(memoryManager) {}

    // It takes the place that its id gives it.
    void AddEngine(EngineId id, std::unique_ptr<Engine> engine);
    Engine* FindEngine(EngineId id) const;
    Entities& NodesDB() { return _nodesDB; }

    void RegisterMediators();
    void BroadcastFrameworkInitialized();
    // False when an engine has thrown: the rest of this tick is left out.
    bool Update();
    // From then on nothing reaches the engines. A second time changes nothing.
    void Dispose();

  private:
    IMemoryManager& _memoryManager;
    std::vector<std::unique_ptr<Engine>> _engines;
    Entities _nodesDB{_engines};
    bool _isDisposed = false;
};

}
