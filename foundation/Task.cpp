/*
 * Runs routines as tasks with a state, a priority, a stop token and completion handlers. Start
 * marks a task as Running and queues it; at the Routines stage StartPendingTasks takes tasks out
 * while the limit allows and starts their Run routine. Steps then drives the task's own routine
 * and sets the final state, and Ending calls End when the frame goes, which raises the completion
 * event. The queue, the active list and the limit are shared by all tasks.
 */
#include "foundation/Task.h"

#include <utility>
#include <vector>

#include "foundation/PriorityQueue.h"
#include "foundation/Reset.h"
#include "platform/core/Event.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"

namespace Foundation::inline Threading {

using namespace Platform;

using Details::Poll;

struct Task::Data {
    Routine<> routine;
    std::stop_token token;
    std::any userObject;
    std::string name;
    int32_t priority = 0;
    TaskState state = TaskState::Created;
    std::exception_ptr exception;
    Event<Task> completed;
};

// Waits for the end of the routine, step by step, so that it ends in a known way whatever stops it.
struct Task::Steps {
    Task task;

    Poll NextPoll() {
        Data& data = *task._data;
        // Checked before each step, so a stop requested between two steps ends the task without
        // running more of its routine. Cancel changes the state, and the next line leaves.
        if (data.token.stop_requested()) task.Cancel();
        if (data.state != TaskState::Running) return Poll::Now;
        // Stays Cancelled when the routine stops without returning or throwing. An empty routine
        // counts as completed.
        TaskState ended = TaskState::Cancelled;
        try {
            if (data.routine.Step()) return data.routine.Frame()->NextPoll();
            // One whose object has gone doesn't return.
            if (!data.routine || data.routine.Returned()) ended = TaskState::RanToCompletion;
        } catch (...) {
            // Kept for the handlers to read; End logs it when there are none.
            data.exception = std::current_exception();
            ended = TaskState::Faulted;
        }
        // A step may have cancelled its own task.
        if (data.state == TaskState::Running) data.state = ended;
        return Poll::Now;
    }
};

// Goes with the frame that runs the task, also when whoever runs it goes first.
struct Task::Ending {
    Task task;

    explicit Ending(Task t) : task(std::move(t)) {}
    Ending(Ending&&) = default;
    ~Ending() {
        // The check passes over an Ending that was moved from on its way into the frame, so that
        // only the last holder ends the task.
        if (task) task.End();
    }
};

Task::Data& Task::Needed() const { return Need(_data); }

Task Task::Create(Routine<> routine, std::any userObject) {
    return Create({}, std::move(routine), std::move(userObject));
}

Task Task::Create(std::stop_token token, Routine<> routine, std::any userObject) {
    const Task task(std::make_shared<Data>());
    task._data->routine = std::move(routine);
    task._data->token = std::move(token);
    task._data->userObject = std::move(userObject);
    // With a token that is already stopped the task starts out as Cancelled, so Start doesn't
    // queue it.
    if (task._data->token.stop_requested()) task._data->state = TaskState::Cancelled;
    return task;
}

Task Task::Start() const { return Start(TaskScheduler::Get()); }

Task Task::Start(ITaskScheduler& scheduler) const {
    Data& data = Needed();
    if (data.state == TaskState::Created) {
        // Running begins with queueing, not with the first step, so a second Start doesn't queue
        // the task again.
        data.state = TaskState::Running;
        scheduler.EnqueueTask(*this);
    }
    return *this;
}

Task Task::OnTaskCompleted(CompletedHandler handler) const {
    Data& data = Needed();
    // A handler given to a task that is past Running is dropped, not called.
    if (handler && data.state <= TaskState::Running) data.completed.Add(std::move(handler)).Forever();
    return *this;
}

void Task::Cancel() const {
    if (IsCompleted()) return;
    // The state changes before the routine is destroyed, so whatever runs during that finds the
    // task already cancelled. A task that was only Created has no frame to end it, so End is
    // called below. A queued one still goes through Run, where Steps leaves at once and Ending
    // calls End.
    const bool running = std::exchange(_data->state, TaskState::Cancelled) == TaskState::Running;
    // The copy keeps the data alive, since destroying the routine may destroy the very Task this
    // was called on.
    const Task self = *this;
    self._data->routine = {};
    if (!running) self.End();
}

void Task::Abandon() const {
    // The handlers go first, so that the cancelling reaches none of them.
    if (_data) _data->completed.Clear();
    Cancel();
}

void Task::End() const {
    // Still Running here means that the frame went before Steps could set a result.
    if (_data->state == TaskState::Running) _data->state = TaskState::Cancelled;
    _data->routine = {};
    // Must come before the handlers are cleared: an exception is logged only when no handler is
    // there to hear of it.
    if (IsFaulted() && _data->completed.Empty()) Log::Exception(_data->exception, ToString());
    _data->completed.RaiseSafely(*this);
    _data->completed.Clear();
}

Routine<> Task::Run() const { return RunToEnd(Ending(*this)); }
// The parameter lives in the coroutine's frame, which is what ties End to the end of that frame.
Routine<> Task::RunToEnd(Ending running) { co_await Steps{running.task}; }

TaskState Task::State() const { return Needed().state; }
std::exception_ptr Task::Exception() const { return Needed().exception; }
int32_t Task::Priority() const { return Needed().priority; }
void Task::SetPriority(int32_t priority) const { Needed().priority = priority; }
const std::any& Task::UserObject() const { return Needed().userObject; }

Task Task::WithName(std::string name) const {
    Needed().name = std::move(name);
    return *this;
}

std::string Task::ToString() const {
    const std::string& name = Needed().name;
    return "Task (" + (name.empty() ? "" : "name: " + name + " ") + "state: " + NameOf(State()) + ")";
}

namespace {

struct StartsLater {
    bool operator()(const Task& a, const Task& b) const { return a.Priority() < b.Priority(); }
};

PriorityQueue<Task, StartsLater> s_pendingTasks;
std::vector<Task> s_activeTasks;
int32_t s_maxRunningTasks = -1;

void StartPendingTasks() {
    const auto mayStart = [] {
        // A negative limit means no limit, and 0 starts nothing.
        return s_maxRunningTasks < 0 || int32_t(s_activeTasks.size()) < s_maxRunningTasks;
    };
    // With a limit of 2 and three tasks queued, two start and the third waits. Ended tasks leave
    // the list only after the loop, so their places are free from the next turn on.
    while (s_pendingTasks.Count() > 0 && mayStart()) {
        s_activeTasks.push_back(s_pendingTasks.Dequeue());
        Tasks::Start(s_activeTasks.back().Run());
    }
    std::erase_if(s_activeTasks, [](const Task& task) { return !task.IsRunning(); });
}

// After the components' routines, whose tasks take their first step in the same frame.
const Loop::Turn s_start(Stage::Routines, &StartPendingTasks);

void EndTasks() {
    s_pendingTasks.Clear();
    s_activeTasks.clear();
}
const Loop::Turn s_end(Stage::Join, &EndTasks);

const OnReset s_reset([] {
    EndTasks();
    s_maxRunningTasks = -1;
    Tasks::ResetForTests();
});

}

TaskScheduler& TaskScheduler::Get() {
    static TaskScheduler scheduler;
    return scheduler;
}

void TaskScheduler::EnqueueTask(Task task) { s_pendingTasks.Enqueue(std::move(task)); }

int32_t TaskScheduler::MaxRunningTasks() { return s_maxRunningTasks; }
// Read when the next pending task is about to start; tasks already running go on under a lowered
// limit.
void TaskScheduler::SetMaxRunningTasks(int32_t count) { s_maxRunningTasks = count; }

}
