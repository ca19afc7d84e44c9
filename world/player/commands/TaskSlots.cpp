/*
 * Each tick turns a waiting command into a task and executes the task in hand, the sub task before
 * the main one, when it is due. If a main task exists, the command is first put to the running
 * tasks, and their answers decide whether it is dropped, follows them or clears them away. When a
 * main task finishes, the reserved one moves up.
 */
#include "world/player/commands/TaskSlots.h"

#include "platform/frame/Clock.h"

namespace World {

namespace {

using enum InterruptResult;

void Discard(TaskSlots::Held& slot) {
    if (const auto task = std::exchange(slot, {})) task->Dispose();
}

void ForceEnd(const TaskSlots::Held task) {
    if (task && !task->IsFinished()) task->ForceEnd();
}

InterruptResult Ask(const TaskSlots::Held task, IPlayerCommand& command) {
    return task->IsFinished() ? ReserveAsNextTask : task->TryInterrupt(command);
}

}

void TaskSlots::Tick() {
    if (const auto command = std::exchange(_slots.ReserveCommand, {})) {
        if (Main()) {
            Interrupt(*command);
        } else {
            _slots.InprogressMainTask = _create(*command);
        }
    }
    Execute();
}

void TaskSlots::Interrupt(IPlayerCommand& command) {
    const Held task = InHand();
    const bool isSub = task == Sub();
    const InterruptResult result = Ask(task, command);
    if (result == InterruptResult::Failed) return;
    if (result == Success) {
        // These two were not asked, and may have a card or a marker to take back.
        if (isSub) ForceEnd(Main());
        DropReserveTask();
        Clear();
    } else if (isSub && Main()) {
        const InterruptResult mainResult = Ask(Main(), command);
        if (mainResult == InterruptResult::Failed) return;
        if (mainResult == Success) {
            Discard(_slots.InprogressMainTask);
            // The sub task becomes the main one, so that its end brings up the reserved task
            // through Start; from the sub slot it would be taken up without that call.
            _slots.InprogressMainTask = std::exchange(_slots.InprogressSubTask, {});
        }
    }
    PlaceReserveTask(command);
}

void TaskSlots::PlaceReserveTask(IPlayerCommand& command) {
    if (const Held waiting = _slots.ReserveTask) {
        // A waiting task that does not give way keeps its place and the new command is lost,
        // unless answering has finished it: then the slot is emptied too.
        if (!waiting->IsFinished() && waiting->TryInterrupt(command) != Success) {
            if (waiting->IsFinished()) Discard(_slots.ReserveTask);
            return;
        }
        Discard(_slots.ReserveTask);
    }
    const Held task = _slots.ReserveTask = _create(command);
    if (task) task->OnCreateAsReserveTask();
}

void TaskSlots::Execute() {
    if (!InHand() && _slots.ReserveTask) _slots.InprogressMainTask = TakeReserveTask();
    const Held task = InHand();
    if (!task) return;
    // With an interval of 5, a task executed at frame 100 is due again at 106, the first frame
    // where the difference is above 5.
    if (!task->IsFinished() && Clock::Frame() - _slots.LastExecuteFrame > task->UpdateIntervalFrame()) {
        task->Execute();
        _slots.LastExecuteFrame = Clock::Frame();
    }
    if (!task->IsFinished()) return;

    // Compared afresh, since Execute may have put another task in the slot, and that one must
    // stay.
    if (task == Sub()) {
        Discard(_slots.InprogressSubTask);
    } else if (task == Main()) {
        Discard(_slots.InprogressMainTask);
        if (const Held next = _slots.InprogressMainTask = TakeReserveTask()) next->Start();
    }
}

TaskSlots::Held TaskSlots::TakeReserveTask() {
    // Counting from frame 0 lets the next task run without waiting out the interval that its
    // predecessor began.
    _slots.LastExecuteFrame = 0;
    return std::exchange(_slots.ReserveTask, {});
}

void TaskSlots::StartSubTask(IPlayerCommand& command) {
    Held task = _create(command);
    // A refused command still removes the old sub task, which leaves the main one in hand.
    Discard(_slots.InprogressSubTask);
    _slots.InprogressSubTask = task;
    if (task) task->Start();
}

void TaskSlots::DropMainTask() {
    ForceEnd(Main());
    Discard(_slots.InprogressMainTask);
}

void TaskSlots::DropReserveTask() { ForceEnd(TakeReserveTask()); }

void TaskSlots::DropAll() {
    ForceEnd(Sub());
    ForceEnd(Main());
    DropReserveTask();
    Clear();
}

void TaskSlots::Clear() {
    Discard(_slots.InprogressMainTask);
    Discard(_slots.InprogressSubTask);
    TakeReserveTask();
}

}
