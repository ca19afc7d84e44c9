/*
 * Checks tasks, which run a coroutine step by step in the frame loop, from their start to one of
 * three ends: run to completion, cancelled or faulted. The tests move time on with Frame() and
 * watch two things, the counter steps for how far a routine got and the text ends for which ends
 * were told and in what order. Scheduler and loop are shared by all tests, so the fixture resets
 * them. The last test is about atomic flags and needs neither.
 */
#include <gtest/gtest.h>

#include "foundation/Reset.h"
#include "foundation/tasks/Atomic.h"
#include "foundation/tasks/Task.h"
#include "foundation/tasks/Thenables.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Later.h"
#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"

using namespace Platform;
using Foundation::Task;
using Foundation::TaskScheduler;

namespace {

struct TaskTest : testing::Test, Alive {
    TaskTest() { Loop::ResetForTests(); }
    ~TaskTest() override {
        Foundation::ResetForTests();
        Loop::ResetForTests();
    }
    static void Frame() { Loop::Step(0.1); }

    void OnEnded(Task task) { ends += task.ToString() + "\n"; }
    // Starts the routine and listens for its end. Tasks started without this helper leave no line
    // in ends.
    Task Started(Routine<> routine) {
        return Task::Start(std::move(routine)).OnTaskCompleted(Bind<&TaskTest::OnEnded>(this));
    }
    // A coroutine that is a member keeps a pointer to its fixture, so its steps are counted there
    // and not in the running test.
    Routine<> TwoSteps() {
        ++steps;
        co_await NextFrame();
        ++steps;
    }
    Routine<> Fails() {
        co_await NextFrame();
        throw InvalidOperation("no net");
    }

    int steps = 0;
    std::string ends;
};

}

TEST_F(TaskTest, TakesItsFirstStepAtTheNextTurnAndTellsItsEndOnce) {
    const Task task = Started(TwoSteps()).WithName("load");
    EXPECT_EQ(steps, 0);
    EXPECT_TRUE(task.IsRunning());
    Frame();
    EXPECT_EQ(steps, 1);
    Frame();
    Frame();
    EXPECT_EQ(steps, 2);
    EXPECT_EQ(ends, "Task (name: load state: RanToCompletion)\n");
    // A task that has ended can be neither cancelled nor started again; state and text stay as
    // they are.
    task.Cancel();
    task.Start();
    Frame();
    EXPECT_TRUE(task.HasRunToCompletion());
    EXPECT_EQ(ends, "Task (name: load state: RanToCompletion)\n");
}

TEST_F(TaskTest, KeepsWhatItsRoutineThrew) {
    const Task task = Started(Fails());
    Frame();
    Frame();
    EXPECT_TRUE(task.IsFaulted());
    EXPECT_EQ(Describe(task.Exception()), "InvalidOperation: no net");
    EXPECT_EQ(ends, "Task (state: Faulted)\n");
}

TEST_F(TaskTest, ACancelledOneGivesBackAtOnceAndTakesNoFurtherStep) {
    // The routine is a static function because its parameters are kept in the coroutine's own
    // frame. The captures of a lambda would lie in the lambda object, which may be gone at the
    // next step.
    struct R {
        static Routine<> Hold(int& held) {
            held = 1;
            const GiveBack back([&held] { held = 0; });
            co_await Seconds(100);
            held = 2;
        }
    };
    int held = 0;
    const Task task = Started(R::Hold(held));
    Frame();
    EXPECT_EQ(held, 1);
    task.Cancel();
    // Cancelling destroys the waiting routine and with it the GiveBack, within the call and
    // without another frame. The 2 after the wait is never reached.
    EXPECT_EQ(held, 0);
    Frame();
    Frame();
    EXPECT_EQ(ends, "Task (state: Cancelled)\n");
}

TEST_F(TaskTest, CanCancelItselfInItsOwnStep) {
    struct R {
        static Routine<> Run(Task& self, int& steps) {
            self.Cancel();
            ++steps;
            co_await NextFrame();
            ++steps;
        }
    };
    Task task;
    // The routine refers to task before it is assigned. That works because the first step is taken
    // in the next frame and not inside Started.
    task = Started(R::Run(task, steps));
    Frame();
    Frame();
    // The step that cancels runs on to its next wait, so the first count is made and the second is
    // not.
    EXPECT_EQ(steps, 1);
    EXPECT_EQ(ends, "Task (state: Cancelled)\n");
}

TEST_F(TaskTest, OneThatEndsWhoRunsItGoesNoFurther) {
    struct Runner : Foundation::ITaskScheduler {
        // The scheduler only hands the task's routine to its own list; the test then steps that
        // list by hand instead of the loop.
        void EnqueueTask(Task task) override { routines.Start(task.Run(), nullptr, false); }
        Details::RoutineList routines;
    } runner;
    struct R {
        static Routine<> Run(Runner& runner, int& steps) {
            runner.routines.StopAll();
            // The condition is true from the start, so nothing but the StopAll before it can keep
            // the routine from going on.
            co_await Until([] { return true; });
            ++steps;
        }
    };
    const Task task = Task::Start({}, runner, R::Run(runner, steps));
    runner.routines.Step(false);
    EXPECT_TRUE(task.IsCancelled());
    EXPECT_EQ(steps, 0);
}

TEST_F(TaskTest, EndsAlsoWithoutItsObjectWithoutARoutineOrByAToken) {
    // TaskTest itself is abstract, so the class that the test macro makes for another test is
    // used. Its constructor resets the loop and its destructor resets Foundation and the loop, so
    // it is made before the first task and destroyed before the next ones start.
    auto gone = std::make_unique<TaskTest_KeepsWhatItsRoutineThrew_Test>();
    const Task orphan = Started(gone->TwoSteps());
    Frame();
    gone.reset();
    std::stop_source source;
    const Task stopped = Task::Start(source.get_token(), TwoSteps());
    // The request comes before the first frame, so the routine does not take even one step.
    source.request_stop();
    const Task empty = Started({});
    Frame();
    Frame();
    EXPECT_TRUE(orphan.IsCancelled());
    EXPECT_TRUE(stopped.IsCancelled());
    EXPECT_TRUE(empty.HasRunToCompletion());
    EXPECT_EQ(steps, 0);
    // Only orphan and empty were started with a listener, so stopped adds no line. An empty
    // routine counts as run to completion.
    EXPECT_EQ(ends, "Task (state: Cancelled)\nTask (state: RanToCompletion)\n");
}

TEST_F(TaskTest, TellsAtOnceThatOneWasCancelledWhichNeverStarted) {
    const Task task = Task::Create(TwoSteps()).OnTaskCompleted(Bind<&TaskTest::OnEnded>(this));
    task.Cancel();
    // There is no frame between Cancel and this check: a task that was never started has no turn
    // to wait for.
    EXPECT_EQ(ends, "Task (state: Cancelled)\n");
    EXPECT_FALSE(task.Start().IsRunning());
}

TEST_F(TaskTest, TheMostUrgentStartFirstAndNoMoreThanAllowed) {
    TaskScheduler::SetMaxRunningTasks(2);
    struct R {
        static Routine<> Run(std::string& order, int priority) {
            order += std::to_string(priority);
            co_await NextFrame();
        }
    };
    std::string order;
    for (const int priority : {1, 2, 3, 4, 5}) {
        const Task task = Task::Create(R::Run(order, priority));
        task.SetPriority(priority);
        task.Start();
    }
    Frame();
    // The tasks were started from the least to the most urgent, yet 5 and 4 take the two places.
    // The others follow as places become free.
    EXPECT_EQ(order, "54");
    for (int i = 0; i < 8; ++i) Frame();
    EXPECT_EQ(order, "54321");
}

TEST_F(TaskTest, ARoutineWaitsForATask) {
    struct R {
        static Routine<> Wait(Task task, int& steps) {
            co_await task;
            steps += 10;
        }
    };
    Task::Start(R::Wait(Started(TwoSteps()), steps));
    Frame();
    Frame();
    Frame();
    // TwoSteps counts 2, and the waiting routine adds its 10 only after that, all within three
    // frames.
    EXPECT_EQ(steps, 12);
}

TEST_F(TaskTest, GoesOnAfterwards) {
    std::string order;
    const auto afterwards = [&order, this] {
        order += std::to_string(steps);
        return TwoSteps();
    };
    Task::Start(Foundation::Then(Foundation::Then(TwoSteps(), afterwards), [&] { order += "!"; }));
    for (int i = 0; i < 3; ++i) Frame();
    // The function is called when the first routine is done, with steps at 2, and the routine it
    // returns is run to its end before "!" is added. That makes 2 + 2 = 4 steps.
    EXPECT_EQ(order, "2!");
    EXPECT_EQ(steps, 4);
}

TEST_F(TaskTest, EndsWithTheGame) {
    const Task task = Started(TwoSteps());
    Frame();
    const Task waiting = Started(TwoSteps());
    // Quitting must reach both kinds of task: one that is between two steps and one that is still
    // waiting for its first turn.
    Loop::Quit();
    EXPECT_TRUE(task.IsCancelled());
    EXPECT_TRUE(waiting.IsCancelled()) << "it had not had its first turn";
    EXPECT_EQ(ends, "Task (state: Cancelled)\nTask (state: Cancelled)\n");
}

TEST_F(TaskTest, WhoComesLateHearsOfTheEndOnlyUntilItIsTold) {
    const auto hear = Bind<&TaskTest::OnEnded>(this);
    const Task task = Task::Start(TwoSteps()).WithName("a");
    task.AddTaskCompleted(hear);
    task.RemoveTaskCompleted(hear);
    Frame();
    Task::CancelAll();
    // The task is cancelled but its end is not told before the next frame, so a listener added now
    // still hears of it.
    task.OnTaskCompleted(hear);
    EXPECT_EQ(ends, "");
    Frame();
    // The end has been told by now, so this listener hears nothing and a single line is found
    // below. CompletedTask() differs: it tells whoever is added at once.
    task.OnTaskCompleted(hear);
    Frame();
    EXPECT_EQ(std::exchange(ends, ""), "Task (name: a state: Cancelled)\n");
    Task::CompletedTask().AddTaskCompleted(hear);
    EXPECT_EQ(ends, "Task (state: RanToCompletion)\n");
}

TEST_F(TaskTest, ThoseOfOnePriorityStartAsTheyCame) {
    std::string order;
    for (const char name : std::string("ABCDEF"))
        Task::Start(Foundation::Then(Routine<>(), [&order, name] { order += name; }));
    Frame();
    EXPECT_EQ(order, "ABCDEF");
}

TEST_F(TaskTest, WaitingForSeveralEndsAsTheWorstOfThem) {
    struct R {
        static Routine<> GivesUp(int& steps) {
            co_await Foundation::TaskInstruction::Cancel();
            // Not reached, since the instruction before it ends the task as cancelled; the
            // expected 2 steps come from TwoSteps alone.
            steps += 100;
        }
    };
    const Task good = Started(TwoSteps()), cancelled = Started(R::GivesUp(steps)), bad = Started(Fails());
    const Task all[] = {Task::WaitAll({good}), Task::WaitAll({cancelled, good}),
                        Task::WaitAll({cancelled, bad})};
    Frame();
    EXPECT_TRUE(cancelled.IsCancelled());
    // One task has been cancelled already, but WaitAll holds on until the last of its tasks has
    // ended. Then a failure outweighs a cancellation, and a cancellation outweighs success.
    for (const Task& task : all) EXPECT_TRUE(task.IsRunning());
    Frame();
    EXPECT_EQ(steps, 2);
    EXPECT_TRUE(all[0].HasRunToCompletion());
    EXPECT_TRUE(all[1].IsCancelled());
    EXPECT_EQ(all[2].Exception(), bad.Exception());
}

TEST_F(TaskTest, OneThatBeginsOnAWorkerEndsAsItsJobDoes) {
    const Task discarded = Task::StartAsync([&] { steps += 100; });
    // Drops the first job before it has run, and its task ends as cancelled. It must stand before
    // the next two jobs are queued, or they would be dropped as well.
    Workers::InOrder().StopAll();
    const Task done = Task::StartAsync([&] { ++steps; });
    const Task failed = Task::StartAsync([] { throw InvalidOperation("full"); });
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(steps, 1);
    EXPECT_TRUE(discarded.IsCancelled());
    EXPECT_TRUE(done.HasRunToCompletion());
    EXPECT_TRUE(failed.IsFaulted());
}

TEST_F(TaskTest, WhatComesAfterAnOperationGetsItOrWhatItBrought) {
    const Later<int> load;
    // The parameter's type decides what is passed: a Later<int> gets the operation itself, an int
    // gets its result.
    Task::Start(Foundation::Then(load, [&](const Later<int>& done) { steps += done.Result(); }));
    Task::Start(Foundation::Then(load, [&](int result) {
        steps += 10 * result;
        return TwoSteps();
    }));
    Frame();
    load.Finish(3);
    Frame();
    Frame();
    // 3 from the first, 10 * 3 from the second and 2 from the routine that the second returns.
    EXPECT_EQ(steps, 35);
}

TEST(AtomicFlags, ChangeAsAWholeOrNotAtAll) {
    std::atomic<int> flags = 0b001;
    EXPECT_FALSE(Foundation::Atomic::SetFlags(flags, 0b011)) << "one is set already";
    // The third argument names the bits that must be clear: bit 0 is set and is among 0b101, so
    // nothing changes. Below, 0b100 is clear, so 0b110 is added and gives 0b111.
    EXPECT_FALSE(Foundation::Atomic::SetFlags(flags, 0b010, 0b101));
    EXPECT_TRUE(Foundation::Atomic::SetFlags(flags, 0b110, 0b100));
    // For clearing, the third argument names bits that must be set. 0b1000 is not, so this is
    // refused; 0b010 is, so the later call turns 0b111 into 0b010.
    EXPECT_FALSE(Foundation::Atomic::ClearFlags(flags, 0b001, 0b1000));
    EXPECT_EQ(flags, 0b111);
    EXPECT_TRUE(Foundation::Atomic::ClearFlags(flags, 0b101, 0b010));
    EXPECT_EQ(flags, 0b010);
}
