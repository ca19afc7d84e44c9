#pragma once

#include <any>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/Enum.h"
#include "platform/core/Routine.h"

namespace Foundation::inline Threading {

using namespace Platform;

ENUM(TaskState, (Created, 0), (Running, 1), (RanToCompletion, 2), (Cancelled, 3), (Faulted, 4));

class Task;

namespace TaskInstruction {

// co_await TaskInstruction::Cancel() ends, as cancelled, the task that the routine runs in.
struct Cancel {
    Platform::Details::Poll NextPoll();
};

}

// Takes started tasks and runs their routines.
class ITaskScheduler {
  public:
    virtual void EnqueueTask(Task task) = 0;

  protected:
    ~ITaskScheduler() = default;
};

// A routine that tells how it ended: Task::Start(Load()).OnTaskCompleted(Bind<&Menu::OnLoaded>(this)). It
// goes on whoever keeps the task; copies are the same task, and an empty one is none. co_await it to wait for
// its end. Work for another thread is co_await OnWorker(job) in the routine.
class Task {
  public:
    using CompletedHandler = Delegate<void(Task)>;

    Task() = default;

    static Task Create(Routine<> routine, std::any userObject = {});
    // The token's source ends the task from elsewhere.
    static Task Create(std::stop_token token, Routine<> routine, std::any userObject = {});
    static Task Start(Routine<> routine) { return Create(std::move(routine)).Start(); }
    static Task Start(std::stop_token token, Routine<> routine) {
        return Create(std::move(token), std::move(routine)).Start();
    }

    static Task Start(std::stop_token token, ITaskScheduler& scheduler, Routine<> routine) {
        return Create(std::move(token), std::move(routine)).Start(scheduler);
    }
    // The job goes to Workers::InOrder() inside the call; the task ends as it does.
    static Task StartAsync(std::function<void()> job, std::stop_token token = {});
    static Task StartAsync(std::function<void()> job, std::stop_token token, ITaskScheduler& scheduler);
    // Ends when all of these have: faulted as the first faulted one, else cancelled if any was.
    static Task WaitAll(std::vector<Task> tasks);
    static Task CompletedTask();
    // All that were started, on whichever scheduler, the oldest first.
    static void CancelAll();

    // The first step comes at the scheduler's next turn. A task that has ended stays as it is.
    Task Start() const;
    Task Start(ITaskScheduler& scheduler) const;

    // Called once, when the task has ended, was cancelled or failed; never for one that has told its end.
    Task OnTaskCompleted(CompletedHandler handler) const;
    // The same, but at once where the task has completed.
    void AddTaskCompleted(CompletedHandler handler) const;
    void RemoveTaskCompleted(const CompletedHandler& handler) const;

    // No further step is taken, and what the routine holds comes back at once. The handlers run at the task's
    // next turn, or now if it was never started.
    void Cancel() const;
    void Abort() const { Cancel(); }
    // The same, and no handler hears of it: for when all who asked are about to go.
    void Abandon() const;

    TaskState State() const;
    bool IsRunning() const { return *this && State() == TaskState::Running; }
    bool IsCompleted() const { return !*this || State() > TaskState::Running; }
    bool HasRunToCompletion() const { return *this && State() == TaskState::RanToCompletion; }
    bool IsCancelled() const { return *this && State() == TaskState::Cancelled; }
    bool IsFaulted() const { return *this && State() == TaskState::Faulted; }
    bool Ready() const { return IsCompleted(); }
    static constexpr bool IsHandle = true;
    std::exception_ptr Exception() const;
    std::stop_token CancellationToken() const;
    bool IsCancellationRequested() const { return CancellationToken().stop_requested(); }

    // Tasks with a larger priority get the next free turn first, equal ones as they came.
    int32_t Priority() const;
    void SetPriority(int32_t priority) const;
    // Nothing uses these yet.
    const std::any& UserObject() const;
    void SetUserObject(std::any userObject) const;
    // For logs.
    Task WithName(std::string name) const;
    std::string ToString() const;

    explicit operator bool() const { return bool(_data); }
    bool operator==(const Task&) const = default;

    // For schedulers: what a component or the platform's tasks can start.
    Routine<> Run() const;

  private:
    friend TaskInstruction::Cancel;
    struct Data;
    struct Steps;
    struct Ending;
    explicit Task(std::shared_ptr<Data> data) : _data(std::move(data)) {}
    Data& Needed() const;
    void End() const;
    static Routine<> RunToEnd(Ending task);

    std::shared_ptr<Data> _data;
};

// Where tasks run that are given no other scheduler. They survive scene changes.
class TaskScheduler final : public ITaskScheduler {
  public:
    static TaskScheduler& Get();

    void EnqueueTask(Task task) override;

    // How many may run at once; below 0, any number. Nothing uses these yet.
    static int32_t MaxRunningTasks();
    static void SetMaxRunningTasks(int32_t count);

  private:
    TaskScheduler() = default;
};

}
