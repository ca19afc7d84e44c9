/*
 * Moves the clock by hand and records what the scheduler does with its tasks. A task goes through
 * prepare, start, execute, end and dispose, one step in each period, while messages reach it
 * independently of that period. Workers write into the fixture's one list, so the order of steps
 * shows even between two tasks. Pass advances the clock and then updates, which makes each step
 * fall at a known millisecond.
 */
#include <gmock/gmock.h>
#include <string>

#include "network/engine/Scheduler.h"
#include "platform/frame/Clock.h"

using namespace ixengine::foundation;
using testing::ElementsAre;

namespace {

using Steps = std::vector<std::string>;

struct Numbered : Message {
    Numbered(int32_t receiver, int n) : Message(MESSAGE_USER, -1, receiver), number(n) {}
    int number;
};

struct Worker : Task {
    explicit Worker(Steps& log) : steps(log) {}
    void onPreStart() override { steps.push_back("prepare"); }
    Result onStart() override {
        steps.push_back("start");
        return atStart;
    }
    Result onExecute() override {
        steps.push_back("execute");
        // The step is logged before the callback, so it stays in the list even if the callback
        // throws.
        if (inStep) inStep();
        return TASK_PROCESSING;
    }
    Result onEnd() override {
        steps.push_back("end");
        return TASK_COMPLETE;
    }
    void onHandleMessage(Message& message) override {
        // The cast is unchecked, so a Worker may be sent nothing but Numbered messages.
        steps.push_back("message " + std::to_string(static_cast<Numbered&>(message).number));
        if (inStep) inStep();
    }
    void Dispose() override { steps.push_back("dispose"); }

    Steps& steps;
    Result atStart = TASK_COMPLETE;
    std::function<void()> inStep;
};

struct NetworkScheduler : testing::Test {
    // Declared first and therefore destroyed last, as workers hold a reference to it.
    Steps steps;
    Scheduler scheduler;
    std::shared_ptr<Worker> worker = std::make_shared<Worker>(steps);

    void Pass(int milliseconds) {
        Platform::Clock::PassRealTime(milliseconds / 1000.0);
        scheduler.Update(0);
    }
    void Send(int32_t receiver, int number, uint32_t delay = 0) {
        scheduler.DispatchMessage(std::make_unique<Numbered>(receiver, number), delay);
    }
};

}

TEST_F(NetworkScheduler, ASuspendedTaskOnlyGetsItsMessagesUntilAllAreEnded) {
    scheduler.Add(7, worker, 0);
    worker->ChangeState(Task::TASK_STATE_SUSPEND);
    Send(7, 1);
    Pass(10);
    Pass(10);
    // Waiting ends the suspended task too, although it was never prepared or started.
    scheduler.WaitUntilAllTaskFinished();
    EXPECT_THAT(steps, ElementsAre("message 1", "end", "dispose"));
}

TEST_F(NetworkScheduler, TakesOneStepOfATaskInEachPeriod) {
    EXPECT_TRUE(scheduler.Add(7, worker, 100));
    EXPECT_FALSE(scheduler.Add(7, std::make_shared<Worker>(steps), 0));
    // The first step also waits a full period: nothing at 99 ms, prepare at 100, still only that
    // at 199, start at 200, execute at 300.
    Pass(99);
    EXPECT_THAT(steps, ElementsAre());
    Pass(1);
    Pass(99);
    EXPECT_THAT(steps, ElementsAre("prepare"));
    Pass(1);
    Pass(100);
    EXPECT_THAT(steps, ElementsAre("prepare", "start", "execute"));
    EXPECT_EQ(scheduler.Search<Worker>(7), worker);

    // Destroy only asks for the end. At 400 ms the task ends and can't be found any more, but it
    // is counted until it is disposed of at 500.
    worker->Destroy();
    Pass(100);
    EXPECT_EQ(scheduler.Search(7), nullptr);
    EXPECT_EQ(scheduler.GetTaskNum(), 1);
    Pass(100);
    EXPECT_THAT(steps, ElementsAre("prepare", "start", "execute", "end", "dispose"));
    EXPECT_EQ(scheduler.GetTaskNum(), 0);
}

TEST_F(NetworkScheduler, EndsATaskWhoseStartFailsOrWhoseStepThrows) {
    worker->atStart = Task::TASK_ERROR;
    scheduler.Add(1, worker, 0);
    // One step in each pass: a failed start goes straight to the end, without execute. Disposal
    // frees id 1 for the next worker.
    for (int i = 0; i < 4; ++i) Pass(0);
    EXPECT_THAT(steps, ElementsAre("prepare", "start", "end", "dispose"));

    steps.clear();
    const auto thrower = std::make_shared<Worker>(steps);
    thrower->inStep = [] { throw std::runtime_error("broken"); };
    scheduler.Add(1, thrower, 0);
    for (int i = 0; i < 5; ++i) Pass(0);
    EXPECT_THAT(steps, ElementsAre("prepare", "start", "execute", "end", "dispose"));
}

TEST_F(NetworkScheduler, BringsMessagesInTheOrderInWhichTheyFallDue) {
    // The long period keeps the task's own steps out of the list. Messages 3 and 4 fall due
    // together and keep the order of sending; message 5 has no receiver and vanishes quietly.
    scheduler.Add(1, worker, 1000);
    Send(1, 3, 50);
    Send(1, 4, 50);
    Send(1, 1);
    Send(1, 2, 20);
    Send(2, 5);
    scheduler.Update(0);
    EXPECT_THAT(steps, ElementsAre("message 1"));
    Pass(60);  // the clock of this update is read after its messages
    scheduler.Update(0);
    EXPECT_THAT(steps, ElementsAre("message 1", "message 2", "message 3", "message 4"));
}

TEST_F(NetworkScheduler, DisposesWhatIsRemovedInsideAnUpdateOnlyWhenItReturns) {
    scheduler.Add(1, worker, 0);
    // The worker is removed from within its own message handler, so it has to live until that
    // returns. Its id is free at once, even for a new task.
    worker->inStep = [&] {
        scheduler.Remove(1);
        EXPECT_EQ(scheduler.Search(1), nullptr);
        EXPECT_TRUE(scheduler.Add(1, std::make_shared<Worker>(steps), 1000));
        steps.push_back("removed");
    };
    Send(1, 1);
    scheduler.Update(0);
    EXPECT_THAT(steps, ElementsAre("message 1", "removed", "dispose"));

    // Outside an update the disposal happens at once, and removing an id that is gone does
    // nothing.
    scheduler.Remove(1);
    scheduler.Remove(1);
    EXPECT_THAT(steps, ElementsAre("message 1", "removed", "dispose", "dispose"));
}

TEST_F(NetworkScheduler, DeliversTheLastMessagesOfATaskThatHasEnded) {
    scheduler.Add(1, worker, 0);
    worker->Destroy();
    Send(1, 0);
    // The first call ends the task. The second would dispose of it, but a message is still
    // waiting, so the task is kept until DischargeMessage has delivered it.
    scheduler.ExecuteTasks();
    scheduler.ExecuteTasks();
    EXPECT_THAT(steps, ElementsAre("end"));
    scheduler.DischargeMessage();
    scheduler.ExecuteTasks();
    EXPECT_THAT(steps, ElementsAre("end", "message 0", "dispose"));
}

TEST_F(NetworkScheduler, KeepsItsRhythm) {
    scheduler.Update(0);
    const int64_t start = Platform::Clock::RealMilliseconds();
    // Each update waits until 10 ms have passed since the last one. That waiting itself moves the
    // clock, as the test never does.
    for (int i = 0; i < 3; ++i) scheduler.Update(10);
    EXPECT_EQ(Platform::Clock::RealMilliseconds() - start, 30);

    scheduler.Add(1, worker, 100);
    scheduler.WaitUntilAllTaskFinished();
    EXPECT_THAT(steps, ElementsAre("end", "dispose"));
}
