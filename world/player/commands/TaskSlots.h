#pragma once

#include "world/ecs/entities/PlayerControl.h"
#include "world/player/commands/PlayerCommandExecuteTask.h"

namespace World {

// How tasks move through the three slots of the command component: the main task, a sub task that runs in its
// place, and the one that follows. A task may be replaced while it runs, so each is held during every call.
class TaskSlots {
  public:
    using Held = std::shared_ptr<PlayerCommandExecuteTask>;
    // None where the command is refused.
    using Create = Delegate<Held(IPlayerCommand&)>;

    TaskSlots(IPlayerCommandComponent& component, Create create)
        : _slots(component), _create(std::move(create)) {}

    // Takes up the reserved command, then executes the task in hand if it is due.
    void Tick();

    Held Main() const { return _slots.InprogressMainTask; }
    Held Sub() const { return _slots.InprogressSubTask; }
    Held InHand() const { return Sub() ? Sub() : Main(); }

    void StartSubTask(IPlayerCommand& command);
    void PlaceReserveTask(IPlayerCommand& command);
    // What these drop is ended by force first.
    void DropMainTask();
    void DropReserveTask();
    void DropAll();
    // Without a word to anybody.
    void Clear();

  private:
    void Interrupt(IPlayerCommand& command);
    void Execute();
    Held TakeReserveTask();

    IPlayerCommandComponent& _slots;
    const Create _create;
};

}
