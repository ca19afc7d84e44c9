#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <thread>
#include <vector>

namespace ixengine::foundation {

// What is brought to a task, by its id. Derived messages carry something.
struct Message {
    enum MessageType : uint32_t {
        MESSAGE_TASK_SLEEP = 1,
        MESSAGE_TASK_AWAKE = 2,
        MESSAGE_SEND_DATA = 0x10,
        MESSAGE_RECEIVE_DATA = 0x11,
        MESSAGE_USER = 0x1000,
    };

    Message(MessageType type, int32_t sender, int32_t receiver)
        : Type(type), Sender(sender), Receiver(receiver) {}
    virtual ~Message() = default;

    const MessageType Type;
    const int32_t Sender, Receiver;
    uint64_t LParam = 0, WParam = 0;
};

// Work that a scheduler does in steps: one step for each state, at most one in a period.
class Task {
  public:
    enum State {
        TASK_STATE_PRE_START,
        TASK_STATE_START,
        TASK_STATE_EXECUTE,
        TASK_STATE_END,
        TASK_STATE_REMOVE,
        TASK_STATE_SUSPEND,  // takes no steps, but gets its messages
    };
    enum Result { TASK_PROCESSING, TASK_COMPLETE, TASK_ERROR };

    Task() = default;
    Task(const Task&) = delete;
    virtual ~Task() = default;

    // -1 until it is added to a scheduler.
    int32_t GetId() const { return _id; }
    // Between two steps, in milliseconds.
    int64_t GetPeriod() const { return _period; }
    // Holds from its next step on. For any thread. Nothing uses it yet.
    void SetPeriod(int64_t period) { _period = period; }
    // Not after its end or its removal.
    bool IsEnabled() const { return _state != TASK_STATE_REMOVE; }
    // Its next step is onEnd.
    void Destroy();
    // Does nothing once the task has been removed.
    void ChangeState(State state);

  protected:
    friend class Scheduler;

    // A step that throws counts as TASK_ERROR. An error leads to onEnd, also one of the start.
    virtual void onPreStart() {}
    virtual Result onStart() { return TASK_COMPLETE; }
    virtual Result onExecute() = 0;
    virtual Result onEnd() { return TASK_COMPLETE; }
    virtual void onHandleMessage(Message&) {}
    // Once, when the scheduler has let go of the task: after onEnd, or instead of it.
    virtual void Dispose() {}

  private:
    void UpdateTaskState();

    std::atomic<State> _state = TASK_STATE_END;
    int32_t _id = -1;
    std::atomic<int64_t> _period = 0;
    int64_t _nextExecuteTime = 0;
    std::vector<std::unique_ptr<Message>> _messages;
};

// A task with a worker thread beside its steps. In a loop stepped by hand the frame takes the worker's turns.
class AsyncTask : public Task {
  public:
    static void TakeTurnsByHand();

  protected:
    void onPreStart() override;
    Result onEnd() override;

    // A turn of the worker, which waits for work, but no longer than so many milliseconds.
    virtual void asyncExecute(int longestWait) = 0;
    // Ends the wait. For any thread.
    virtual void Wake() = 0;

    // Returns when the worker has ended; the last derived class calls it in its destructor.
    void StopWorker();

  private:
    void TakeTurn(int longestWait);

    std::thread _thread;
    std::atomic<bool> _isStop = false;
};

}
