/*
 * Takes in routines that need the whole screen and runs them in the order they came. Step puts a
 * routine in the queue and starts RunQueue if it is not running; RunQueue waits for a free field
 * before it takes the next one and goes on until the queue is empty.
 */
#include <deque>

#include "platform/core/Waits.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"

namespace World {

namespace {

// Runs what needs the whole screen one at a time, each once no menu and no loading screen covers the field.
class UIQueueingEngine : public Engine, public Steps<UIQueueingInfo> {
  public:
    using Engine::Engine;

    void Step(UIQueueingInfo& info, int) override {
        _actionQueue.push_back(std::move(info.Routine));
        // A runner still at work picks up the new entry itself; a second one would let two
        // presentations overlap.
        if (_task.IsCompleted()) _task = StartTask(RunQueue());
    }

    void Dispose() override { _actionQueue.clear(); }

  private:
    bool IsFieldInView() const {
        for (const TeleportNode& teleport : nodesDB.QueryNodes<TeleportNode>()) {
            const TeleportTaskFlag flags = teleport.TeleportInformation->TeleportTaskFlag;
            // One teleport without this flag is enough to count as covered; with no teleport at
            // all the field is free.
            if (!HasTeleportTaskFlag(flags, TeleportTaskFlag::HideLoadScreen)) return false;
        }
        const auto* const contents = nodesDB.TryGetSingletonNode<ContentsUIStatusNode>();
        return !contents || !contents->Status->IsShowingMenu;
    }

    Routine<> RunQueue() {
        while (!_actionQueue.empty()) {
            co_await Until([this] { return IsFieldInView(); });
            Routine<> action = std::move(_actionQueue.front());
            _actionQueue.pop_front();
            // An error ends this one presentation and not the runner, so those behind it still get
            // their turn.
            try {
                co_await std::move(action);
            } catch (const std::exception& error) {
                Log::Error(Format("A queued presentation has failed: {0}", error.what()));
            }
        }
    }

    std::deque<Routine<>> _actionQueue;
    Task _task;
};

ENGINE(UIQueueingEngine);

}

}
