#pragma once

#include "world/player/commands/IPlayerCommandExecutor.h"

namespace World {

// How a task answers a newer command.
enum class InterruptResult {
    Failed,             // it is refused, or the task has made it its own
    ReserveAsNextTask,  // it may follow
    Success,            // the task gives way at once
};

// One command being carried out, a step at a time. The executor holds it, and so does an answer that it waits
// for.
class PlayerCommandExecuteTask : public Alive, public std::enable_shared_from_this<PlayerCommandExecuteTask> {
  public:
    using enum InterruptResult;

    virtual ~PlayerCommandExecuteTask() = default;

    bool IsFinished() const { return _isFinished; }
    // So many frames pass between two executions.
    virtual int UpdateIntervalFrame() const { return 5; }

    virtual void OnCreateAsReserveTask() {}
    // Called for a sub task, and for one that follows another: one that finds the player idle just runs.
    virtual void Start() { _isStarted = true; }
    // Execute and TryInterrupt are not called once it has finished.
    virtual void Execute() = 0;
    virtual InterruptResult TryInterrupt(IPlayerCommand& command) = 0;
    // Takes back what it has announced or begun.
    virtual void ForceEnd() {}
    virtual void Dispose() {}

  protected:
    using CommandType = PlayerCommandType;

    explicit PlayerCommandExecuteTask(IPlayerCommandExecutor& parent)
        : Parent(parent), Field(parent.Field()) {}

    bool IsStarted() const { return _isStarted; }
    void Finish() { _isFinished = true; }
    // The answer still comes when the executor has dropped the task.
    template <class F>
    IPlayerCommandExecutor::Response Answered(F then) {
        return [task = shared_from_this(), then](int condition) { then(condition); };
    }

    IPlayerCommandExecutor& Parent;
    const PlayerQueries& Field;

  private:
    bool _isFinished = false, _isStarted = false;
};

// Where a task stands, and where it goes at its next execution.
template <class Step>
struct TaskSteps {
    Step Current{}, Next{};

    // True when that is another step.
    bool Advance() { return std::exchange(Current, Next) != Next; }
    // It is in this step, and nothing has asked for another.
    bool RestsIn(Step step) const { return Current == step && Next == step; }
};

}
