/*
 * Runs coroutines as tasks that end as completed, cancelled or faulted and then tell their
 * handlers. Start marks a task running and hands it to the scheduler, whose queue is served in the
 * loop's routine stage as far as the limit on running tasks allows. Run drives each one taken:
 * Steps moves the held routine on, poll by poll, and settles the state; Ending, destroyed with the
 * frame, calls End, which tells the handlers. Copies of a Task share one Data, and nothing here
 * takes a lock.
 */
#include "foundation/tasks/Task.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "foundation/Reset.h"
#include "foundation/collections/PriorityQueue.h"
#include "platform/core/Event.h"
#include "platform/core/GiveBack.h"
#include "platform/core/HeldRoutine.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"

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
    // Tells a task created without a routine, which runs to completion, from one whose routine was
    // lost on the way, which is cancelled.
    bool isEmpty = false;
    // The state can't say this: a running task that is cancelled changes state at once, but tells
    // its end only when its run finishes.
    bool hasToldItsEnd = false;
    // Stays 0 until Start, which counts from 1, so erasing by it for a task that never started
    // removes no other.
    uint64_t startNumber = 0;

    // By their start numbers. Never destroyed: tasks may be kept until the program ends.
    static std::map<uint64_t, std::weak_ptr<Data>>& ActiveTasks() {
        static auto& active = *new std::map<uint64_t, std::weak_ptr<Data>>;
        return active;
    }
    ~Data() { ActiveTasks().erase(startNumber); }
};

// Waits for the end of the routine, step by step, so that it ends in a known way whatever stops it.
struct Task::Steps {
    Task task;
    // The task whose step is under way, or null. Steps can nest, so NextPoll puts the outer one
    // back however it leaves.
    static inline const Task* s_stepping = nullptr;

    Poll NextPoll() {
        Data& data = *task._data;
        // The token is looked at only here, before a step, so a stop requested during a step takes
        // effect at the next poll. Poll::Now then lets the run finish and End be called.
        if (data.token.stop_requested()) task.Cancel();
        if (data.state != TaskState::Running) return Poll::Now;
        TaskState ended = TaskState::Cancelled;
        const GiveBack leave([outer = std::exchange(s_stepping, &task)] { s_stepping = outer; });
        try {
            // While the routine goes on, the task waits for whatever the routine itself waits for.
            if (StepHeld(data.routine)) return data.routine.Frame()->NextPoll();
            // One whose object has gone doesn't return.
            if (data.isEmpty || data.routine.Returned()) ended = TaskState::RanToCompletion;
        } catch (const WorkDiscarded&) {
            ended = TaskState::Cancelled;
        } catch (...) {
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
    // An Ending that was moved from holds no task, so only the one in the frame ends it.
    ~Ending() {
        if (task) task.End();
    }
};

Poll TaskInstruction::Cancel::NextPoll() {
    // Not the task in whose step a component's routine happens to take its first one.
    const Task* const task = Task::Steps::s_stepping;
    for (const auto* frame = Details::RoutineFrame::Stepping(); task && frame; frame = frame->root->outer) {
        if (frame->root != task->_data->routine.Frame()) continue;
        task->Cancel();
        return Poll::NextFrame;
    }
    // A cancelled task has given up its routine, so the search above can't find its frame; that is
    // no misuse, and it waits instead of throwing.
    if (task && task->IsCancelled()) return Poll::NextFrame;
    throw InvalidOperation("This routine is no task's");
}

Task::Data& Task::Needed() const { return Need(_data); }

Task Task::Create(Routine<> routine, std::any userObject) {
    return Create({}, std::move(routine), std::move(userObject));
}

Task Task::Create(std::stop_token token, Routine<> routine, std::any userObject) {
    const Task task(std::make_shared<Data>());
    task._data->isEmpty = !routine;
    task._data->routine = std::move(routine);
    task._data->token = std::move(token);
    task._data->userObject = std::move(userObject);
    if (task._data->token.stop_requested()) task._data->state = TaskState::Cancelled;
    return task;
}

Task Task::StartAsync(std::function<void()> job, std::stop_token token) {
    return StartAsync(std::move(job), std::move(token), TaskScheduler::Get());
}

namespace {

// Takes the work by value, so that it lives in the coroutine's frame while awaited.
Routine<> Await(OnWorker<std::function<void()>> work) { co_await work; }

}

Task Task::StartAsync(std::function<void()> job, std::stop_token token, ITaskScheduler& scheduler) {
    if (token.stop_requested()) return Create(std::move(token), {});
    return Start(std::move(token), scheduler, Await(OnWorker(std::move(job), Workers::InOrder())));
}

namespace {

Routine<> AwaitAll(std::vector<Task> tasks) {
    for (const Task& task : tasks) co_await task;
    const auto faulted = std::ranges::find_if(tasks, &Task::IsFaulted);
    // Outcomes are weighed only after the waiting. The first fault in list order wins, also over a
    // cancellation: cancelled, faulted A, faulted B ends with A's exception.
    if (faulted != tasks.end()) std::rethrow_exception(faulted->Exception());
    if (std::ranges::any_of(tasks, &Task::IsCancelled)) co_await TaskInstruction::Cancel();
}

}

Task Task::WaitAll(std::vector<Task> tasks) {
    return tasks.empty() ? CompletedTask() : Start(AwaitAll(std::move(tasks)));
}

// All callers share this one task, so a name or user object set on it shows everywhere. Its end
// counts as told, which makes OnTaskCompleted drop handlers instead of collecting them.
Task Task::CompletedTask() {
    static const Task completed = [] {
        const Task task = Create({});
        task._data->state = TaskState::RanToCompletion;
        task._data->hasToldItsEnd = true;
        return task;
    }();
    return completed;
}

void Task::CancelAll() {
    // What a routine gives back may start and end others.
    for (const auto& [number, data] : std::map(Data::ActiveTasks())) Task(data.lock()).Cancel();
}

Task Task::Start() const { return Start(TaskScheduler::Get()); }

Task Task::Start(ITaskScheduler& scheduler) const {
    Data& data = Needed();
    // Only a created task starts; for one that is running or over, Start changes nothing.
    if (data.state == TaskState::Created) {
        static uint64_t started = 0;
        data.state = TaskState::Running;
        data.startNumber = ++started;
        Data::ActiveTasks().emplace(data.startNumber, _data);
        scheduler.EnqueueTask(*this);
    }
    return *this;
}

Task Task::OnTaskCompleted(CompletedHandler handler) const {
    Data& data = Needed();
    if (handler && !data.hasToldItsEnd) data.completed.Add(std::move(handler)).Forever();
    return *this;
}

void Task::AddTaskCompleted(CompletedHandler handler) const {
    // OnTaskCompleted would drop a handler that comes after the end was told; here it is called at
    // once.
    if (IsCompleted()) return handler(*this);
    OnTaskCompleted(std::move(handler));
}

void Task::RemoveTaskCompleted(const CompletedHandler& handler) const { Needed().completed.Remove(handler); }

void Task::Cancel() const {
    if (IsCompleted()) return;
    // A running task is left for its run to end, so its handlers hear of it later; one still in
    // the queue waits for its turn. A task that never started has no run, so it is ended here.
    const bool running = std::exchange(_data->state, TaskState::Cancelled) == TaskState::Running;
    // Giving up the routine may destroy the object that this was called on; the copy keeps the
    // data alive until the end.
    const Task self = *this;
    self._data->routine = {};
    if (!running) self.End();
}

void Task::Abandon() const {
    if (_data) _data->completed.Clear();
    Cancel();
}

void Task::End() const {
    // Still running here means that the run was dropped before Steps could settle the state.
    if (_data->state == TaskState::Running) _data->state = TaskState::Cancelled;
    _data->routine = {};
    _data->hasToldItsEnd = true;
    Data::ActiveTasks().erase(_data->startNumber);
    // Must come before the handlers are cleared: a fault is logged only when nobody was there to
    // hear of it.
    if (IsFaulted() && _data->completed.Empty()) Log::Exception(_data->exception, ToString());
    _data->completed.RaiseSafely(*this);
    _data->completed.Clear();
}

Routine<> Task::Run() const { return RunToEnd(Ending(*this)); }
// The parameter lives in the coroutine's frame, so even a run dropped before its first step
// destroys it and thereby ends the task.
Routine<> Task::RunToEnd(Ending running) { co_await Steps{running.task}; }

TaskState Task::State() const { return Needed().state; }
std::exception_ptr Task::Exception() const { return Needed().exception; }
std::stop_token Task::CancellationToken() const { return Needed().token; }
int32_t Task::Priority() const { return Needed().priority; }
void Task::SetPriority(int32_t priority) const { Needed().priority = priority; }
const std::any& Task::UserObject() const { return Needed().userObject; }
void Task::SetUserObject(std::any userObject) const { Needed().userObject = std::move(userObject); }

Task Task::WithName(std::string name) const {
    Needed().name = std::move(name);
    return *this;
}

std::string Task::ToString() const {
    const std::string& name = Needed().name;
    return "Task (" + (name.empty() ? "" : "name: " + name + " ") + "state: " + NameOf(State()) + ")";
}

namespace {

struct PendingTask {
    Task task;
    uint64_t arrival;

    // Less is the lower priority or, where they are equal, the later arrival: of two with priority
    // 0, arrival 2 is less than arrival 1. The priority is read anew at each comparison.
    bool operator<(const PendingTask& other) const {
        return std::pair(task.Priority(), other.arrival) < std::pair(other.task.Priority(), arrival);
    }
};

PriorityQueue<PendingTask> s_pendingTasks;
uint64_t s_arrivals = 0;
std::vector<Task> s_activeTasks;
// Below 0 there is no limit; 0 lets nothing start. With 2, one active and three pending, one more
// starts.
int32_t s_maxRunningTasks = -1;

void StartPendingTasks() {
    const auto mayStart = [] {
        return s_maxRunningTasks < 0 || int32_t(s_activeTasks.size()) < s_maxRunningTasks;
    };
    while (s_pendingTasks.Count() > 0 && mayStart()) {
        s_activeTasks.push_back(s_pendingTasks.Dequeue().task);
        Tasks::Start(s_activeTasks.back().Run());
    }
    // Comes after the loop, so a task that has ended gives up its place only for the next turn.
    std::erase_if(s_activeTasks, [](const Task& task) { return !task.IsRunning(); });
}

// After the components' routines, whose tasks take their first step in the same frame.
const Loop::Turn s_start(Stage::Routines, &StartPendingTasks);

void EndTasks() {
    // Those that never had a turn end as those under way do: a run that is dropped tells of it. What their
    // handlers start is too late.
    auto pending = std::exchange(s_pendingTasks, decltype(s_pendingTasks)());
    while (pending.Count() > 0) (void)pending.Dequeue().task.Run();
    while (s_pendingTasks.Count() > 0) s_pendingTasks.Dequeue().task.Abandon();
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

void TaskScheduler::EnqueueTask(Task task) { s_pendingTasks.Enqueue({std::move(task), ++s_arrivals}); }

int32_t TaskScheduler::MaxRunningTasks() { return s_maxRunningTasks; }
void TaskScheduler::SetMaxRunningTasks(int32_t count) { s_maxRunningTasks = count; }

}
