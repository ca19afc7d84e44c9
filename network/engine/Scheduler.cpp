/*
 * Steps tasks and delivers messages, with one lock for the bookkeeping. A pass copies what it
 * needs under the lock and calls the tasks after letting go of it, so that they may call back.
 * Messages wait sorted by time, move to their receiver's inbox when due and are handed over by
 * DischargeMessage; ExecuteTasks then steps what is due. What Remove takes out during a pass is
 * disposed when the last pass ends.
 */
#include "network/engine/Scheduler.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "platform/core/Guarded.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"

namespace ixengine::foundation {

// While one is under way removed tasks are kept, because one of them may be what runs.
class Scheduler::Pass {
  public:
    explicit Pass(Scheduler& scheduler) : _scheduler(scheduler) {
        const std::lock_guard hold(_scheduler._lock);
        ++_scheduler._passes;
    }
    ~Pass() {
        Tasks removed;
        {
            const std::lock_guard hold(_scheduler._lock);
            // Passes nest: Update holds one while its two halves each open another, so the count
            // falls to 0 only when Update returns. The list is swapped out because Dispose may
            // call the scheduler, whose lock cannot be taken twice.
            if (--_scheduler._passes == 0) removed.swap(_scheduler._removed);
        }
        DisposeEach(removed);
    }

  private:
    Scheduler& _scheduler;
};

bool Scheduler::Add(int32_t taskId, std::shared_ptr<Task> task, uint32_t period) {
    const std::lock_guard hold(_lock);
    // Find passes over tasks that have ended, so their ids count as free.
    if (Find(taskId)) return false;
    task->_id = taskId;
    task->_period = period;
    // Added at 5000 with a period of 200, the task is first due at 5200.
    task->_nextExecuteTime = _timer.TotalTime() + period;
    task->_state = Task::TASK_STATE_PRE_START;
    _tasks.push_back(std::move(task));
    return true;
}

void Scheduler::Remove(int32_t taskId) {
    Tasks removed;
    {
        const std::lock_guard hold(_lock);
        // Unlike Find this also meets tasks that have ended; Dispose relies on that to empty the
        // list.
        const auto found = std::ranges::find(_tasks, taskId, [](const auto& task) { return task->_id; });
        if (found == _tasks.end()) return;
        (*found)->_state = Task::TASK_STATE_REMOVE;
        (_passes ? _removed : removed).push_back(std::move(*found));
        _tasks.erase(found);
    }
    DisposeEach(removed);
}

std::shared_ptr<Task> Scheduler::Search(int32_t taskId) const {
    const std::lock_guard hold(_lock);
    return Find(taskId);
}

std::shared_ptr<Task> Scheduler::Find(int32_t taskId) const {
    for (const auto& task : _tasks) {
        if (task->_id == taskId && task->IsEnabled()) return task;
    }
    return nullptr;
}

int32_t Scheduler::GetTaskNum() const {
    const std::lock_guard hold(_lock);
    return static_cast<int32_t>(_tasks.size());
}

void Scheduler::Update(int64_t deltaTime) {
    const Pass pass(*this);
    AdjustUpdateTime(deltaTime);
    DischargeMessage();
    ExecuteTasks();
}

void Scheduler::AdjustUpdateTime(int64_t deltaTime) {
    const int64_t now = Platform::Clock::RealMilliseconds();
    // With deltaTime 10, the last update at 1000 and now 1004, 6 are left; the next update then
    // counts from 1010, so small delays do not add up. One that is late starts afresh from now and
    // catches up on nothing.
    const int64_t left = deltaTime - (now - _prevUpdateTime);
    if (deltaTime == 0 || left <= 0) {
        _prevUpdateTime = now;
        return;
    }
    _prevUpdateTime += deltaTime;
    // In a loop stepped by hand the clock is moved on instead of the thread sleeping.
    if (Platform::Loop::ByHand()) {
        Platform::Clock::PassRealTime(static_cast<double>(left) / 1000);
    } else {
        std::this_thread::sleep_for(std::chrono::milliseconds(left));
    }
}

void Scheduler::DispatchMessage(std::unique_ptr<Message> message, uint32_t delay) {
    const std::lock_guard hold(_lock);
    _sortedMessages.emplace(_timer.TotalTime() + delay, std::move(message));
    // Goes into the inbox at once, because a receiver that ends before the next move would no
    // longer be found and the message would be lost.
    if (delay == 0) MoveDueMessages();
}

void Scheduler::MoveDueMessages() {
    // upper_bound takes in what is due at exactly this time.
    const auto due = _sortedMessages.upper_bound(_timer.TotalTime());
    for (auto i = _sortedMessages.begin(); i != due; i = _sortedMessages.erase(i)) {
        if (const auto receiver = Find(i->second->Receiver))
            receiver->_messages.push_back(std::move(i->second));
    }
}

void Scheduler::DischargeMessage() {
    const Pass pass(*this);
    // Inboxes are emptied before a handler runs. What handlers send meanwhile waits for the next
    // call, so tasks that answer each other cannot keep this one going forever.
    std::vector<std::pair<std::shared_ptr<Task>, std::vector<std::unique_ptr<Message>>>> inboxes;
    {
        const std::lock_guard hold(_lock);
        MoveDueMessages();
        for (const auto& task : _tasks) {
            if (!task->_messages.empty()) inboxes.emplace_back(task, std::exchange(task->_messages, {}));
        }
    }
    for (const auto& [task, messages] : inboxes) {
        for (const auto& message : messages)
            Platform::Guarded("A message of the network", [&] { task->onHandleMessage(*message); });
    }
}

void Scheduler::ExecuteTasks() {
    const Pass pass(*this);
    _timer.Update();
    Tasks tasks, ended;
    {
        const std::lock_guard hold(_lock);
        // One that has ended stays until its last messages have been delivered.
        for (const auto& task : _tasks)
            (task->IsEnabled() || !task->_messages.empty() ? tasks : ended).push_back(task);
        if (!ended.empty()) _tasks = tasks;
    }
    DisposeEach(ended);
    for (const auto& task : tasks) {
        const int64_t now = _timer.TotalTime();
        if (now < task->_nextExecuteTime) continue;
        task->UpdateTaskState();
        // Counted from this step, not from when it was due: with a period of 100, a step due at
        // 1000 but taken at 1030 is followed by one at 1130. The period is read after the step,
        // which may have changed it.
        task->_nextExecuteTime = now + task->_period;
    }
}

void Scheduler::DisposeEach(const Tasks& tasks) {
    for (const auto& task : tasks) Platform::Guarded("The end of a network task", [&] { task->Dispose(); });
}

void Scheduler::Clear() {
    const std::lock_guard hold(_lock);
    for (const auto& task : _tasks) task->Destroy();
}

// The tasks are stepped on the calling thread. One whose onEnd keeps answering TASK_PROCESSING
// keeps this waiting.
void Scheduler::WaitUntilAllTaskFinished() {
    Clear();
    while (GetTaskNum() > 0) Update();
}

void Scheduler::Dispose() {
    // Takes one task at a time and lets go of the lock, which Remove takes itself. Tasks that are
    // added by a Dispose are removed too.
    for (;;) {
        int32_t next;
        {
            const std::lock_guard hold(_lock);
            if (_tasks.empty()) return;
            next = _tasks.front()->_id;
        }
        Remove(next);
    }
}

Scheduler& Engine::GetScheduler() {
    // Never destroyed: what the game's end leaves behind may still ask it.
    static Scheduler& scheduler = *new Scheduler;
    return scheduler;
}

namespace {

// As that scheduler is never destroyed, its tasks, and with them the workers' threads, are ended
// here.
const Platform::Loop::Turn s_join(Platform::Stage::Join, [] { Engine::GetScheduler().Dispose(); });

}

}
