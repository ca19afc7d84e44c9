#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "network/engine/IdGenerator.h"
#include "network/engine/Task.h"
#include "network/engine/Timer.h"

namespace ixengine::foundation {

// Steps its tasks, in the order in which they were added, and brings them their messages. No lock is held
// while a task runs, so tasks may add, remove and send, and so may other threads.
class Scheduler {
  public:
    Scheduler() = default;
    Scheduler(const Scheduler&) = delete;
    ~Scheduler() { Dispose(); }

    // False where the id is taken. The first step comes after one period.
    bool Add(int32_t taskId, std::shared_ptr<Task> task, uint32_t period);
    // The task is gone at once; from inside a step or a message it is disposed when the update returns.
    void Remove(int32_t taskId);
    // Null where there is none, or where it has ended.
    std::shared_ptr<Task> Search(int32_t taskId) const;
    // Throws where the task is no T.
    template <class T>
    std::shared_ptr<T> Search(int32_t taskId) const {
        const std::shared_ptr<Task> found = Search(taskId);
        return found ? std::shared_ptr<T>(found, &dynamic_cast<T&>(*found)) : nullptr;
    }
    // With those that have ended and are still to be removed.
    int32_t GetTaskNum() const;

    // Messages that are due, then steps that are due. Sleeps until so many milliseconds have passed since the
    // last update; never with 0.
    void Update(int64_t deltaTime = 10);

    // The halves of an update, for two threads.
    void DischargeMessage();
    void ExecuteTasks();

    // A message that no task waits for is dropped.
    void DispatchMessage(std::unique_ptr<Message> message, uint32_t delay = 0);

    // Ends every task: onEnd is its next step.
    void Clear();
    void WaitUntilAllTaskFinished();
    // Removes every task without that.
    void Dispose();

    const Timer& GetTimer() const { return _timer; }
    IdGenerator TaskIdGenerator{100};

  private:
    class Pass;
    using Tasks = std::vector<std::shared_ptr<Task>>;

    void AdjustUpdateTime(int64_t deltaTime);
    static void DisposeEach(const Tasks& tasks);
    // These two with the lock held.
    std::shared_ptr<Task> Find(int32_t taskId) const;
    void MoveDueMessages();

    Timer _timer;
    int64_t _prevUpdateTime = 0;

    mutable std::mutex _lock;
    Tasks _tasks;
    // By the time at which they are due; of one time in the order dispatched.
    std::multimap<int64_t, std::unique_ptr<Message>> _sortedMessages;
    // Tasks are disposed when nobody steps them any more.
    int _passes = 0;
    Tasks _removed;
};

// What the game's frame updates: the network services of its connections.
struct Engine {
    static constexpr int32_t TASK_ID_NETWORK_SERVICE = 30;
    static Scheduler& GetScheduler();
};

}
