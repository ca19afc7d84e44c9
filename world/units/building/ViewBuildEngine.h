#pragma once

#include "platform/core/Waits.h"
#include "world/ecs/core/Entities.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitComponents.h"

namespace World {

// The base of the engines that give units their models: one at a time, in a task that lasts while any waits.
class ViewBuildEngine : public Engine {
  public:
    using Engine::Engine;

  protected:
    virtual Routine<> BuildPending() = 0;
    // Unless it is running.
    void StartBuilding();
    // Gives back what a build that failed has made, and puts a plain figure there.
    static void GiveUp(UnitViewHandle& build, LegacyUnit* unit);

  private:
    Task _buildTask;
};

// Seconds between looks for what is no danger.
inline constexpr double DelayBuildDuration = 2;

// For creatures, NPCs and harvest points, which wait for the end of a teleport.
template <class N>
class QueuedViewBuildEngine : public ViewBuildEngine, public Follows<N> {
  public:
    QueuedViewBuildEngine(Composition& world, double secondsBetweenLooks)
        : ViewBuildEngine(world), _secondsBetweenLooks(secondsBetweenLooks) {}

    void RemoveNode(N& node) override {
        std::erase(_pending, &node);
        node.View->ViewHandle.Release();
    }

  protected:
    // The node may go while this waits.
    virtual Routine<> Build(Ref<N> node) = 0;
    // Before the first that waits is taken.
    virtual void SortPending() {}

    void Enqueue(N& node) {
        _pending.emplace_back(node);
        StartBuilding();
    }

    std::vector<Ref<N>> _pending;

  private:
    Routine<> BuildPending() final {
        while (!_pending.empty()) {
            if (IsTeleporting(nodesDB)) {
                co_await Seconds(_secondsBetweenLooks);
                continue;
            }
            SortPending();
            const Ref<N> node = _pending.front();
            _pending.erase(_pending.begin());
            co_await Build(node);
            co_await NextFrame();
        }
    }

    const double _secondsBetweenLooks;
};

}
