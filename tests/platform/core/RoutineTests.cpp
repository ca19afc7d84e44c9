/*
 * Checks how coroutines started through Tasks, a RoutineSlot or another routine begin, wait, stop,
 * and pass on results and errors. The fixture resets Loop before a test and Tasks after it, and
 * Step runs frames by hand, so a test decides how many frames and seconds go by. Routines append
 * to a string as they pass their waits, and a GiveBack in them appends when the routine is freed,
 * so the finished string shows both what ran and in which order things were released.
 */
#include <gtest/gtest.h>
#include <string>

#include "platform/core/GiveBack.h"
#include "platform/core/Request.h"
#include "platform/core/Routine.h"
#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"

using namespace Platform;

namespace {

class RoutineTest : public testing::Test {
  protected:
    RoutineTest() { Loop::ResetForTests(); }
    // This body runs before the member log is destroyed, so a GiveBack that writes during the
    // reset still has its string. The locals of the test are gone by then.
    ~RoutineTest() override { Tasks::ResetForTests(); }
    void Step(int frames = 1, double seconds = 0.1) {
        while (frames-- > 0) Loop::Step(seconds);
    }
    std::string log;
};

// The value is a copy held in the coroutine, so it outlasts the expression that made the call. The
// wait puts the result one frame after the await.
Routine<int> Twice(int value) {
    co_await NextFrame();
    co_return 2 * value;
}
Routine<int> Throws() {
    co_await NextFrame();
    throw InvalidOperation("on purpose");
}

}

TEST_F(RoutineTest, TasksBeginAtTheNextTurnAndWaitForFramesAndTimes) {
    // A local struct cannot use the automatic variables of the function around it, but it can use
    // static ones. The pointer is set again on every run because log belongs to the fixture of
    // that run.
    static std::string* out;
    out = &log;
    struct R {
        // With steps of 0.1 s, step 1 writes a and step 2 writes b. The 0.2 s then take steps 3
        // and 4, which ends in c, and Twice waits one more frame, so the 8 comes in step 5.
        static Routine<> Run() {
            *out += 'a';
            co_await NextFrame();
            *out += 'b';
            co_await Seconds(0.2);
            *out += 'c';
            *out += std::to_string(co_await Twice(4));
        }
    };
    const RoutineHandle handle = Tasks::Start(R::Run());
    // Tasks::Start by itself runs nothing of the routine; its first stretch belongs to the next
    // Step.
    EXPECT_EQ(log, "");
    Step();
    EXPECT_EQ(log, "a");
    Step();
    EXPECT_EQ(log, "ab");
    Step(2);
    EXPECT_EQ(log, "abc");
    EXPECT_TRUE(handle.Running());
    Step();
    EXPECT_EQ(log, "abc8");
    EXPECT_FALSE(handle.Running());
}

TEST_F(RoutineTest, AnErrorGoesToWhoeverAwaits) {
    struct R {
        static Routine<> Run(std::string& log) {
            try {
                co_await Throws();
            } catch (const InvalidOperation&) {
                log += "caught";
            }
            // Nobody awaits this routine, so the error ends it without leaving Step; otherwise the
            // test would break off here.
            throw InvalidOperation("at the top it is logged");
        }
    };
    const RoutineHandle handle = Tasks::Start(R::Run(log));
    Step(2);
    EXPECT_EQ(log, "caught");
    EXPECT_FALSE(handle.Running());
}

TEST_F(RoutineTest, StoppingItselfRunsTheRestOfTheStepAndNothingAfterItsNextWait) {
    struct R {
        // The handle comes by reference because it is assigned after Run has been called. A copy
        // would be the empty handle from before the start.
        static Routine<> Run(std::string& log, RoutineHandle& self) {
            const GiveBack back([&log] { log += "back"; });
            co_await NextFrame();
            // Stopping from inside cannot free the coroutine that is running, so "rest " is still
            // written. The next co_await ends it, even though its condition is true at once.
            self.Stop();
            log += "rest ";
            co_await Until([] { return true; });
            log += "never";
        }
    };
    RoutineHandle self;
    self = Tasks::Start(R::Run(log, self));
    Step(3);
    EXPECT_EQ(log, "rest back");
}

TEST_F(RoutineTest, AConditionThatStopsTheRoutineIsTheLastOfIt) {
    struct R {
        static Routine<> Run(std::string& log, RoutineHandle& self) {
            const GiveBack back([&log] { log += "back"; });
            co_await NextFrame();
            int looks = 0;
            // The second look stops the routine and also reports the condition as met. The stop
            // must win: the routine is freed, which writes "back", and is not resumed. Four steps
            // leave room for the start, the frame and both looks.
            co_await Until([&] {
                if (++looks == 2) self.Stop();
                return looks == 2;
            });
            log += "never";
        }
    };
    RoutineHandle self;
    self = Tasks::Start(R::Run(log, self));
    Step(4);
    EXPECT_EQ(log, "back");
}

TEST_F(RoutineTest, AnOperationThatOthersHoldIsAwaitedThroughItsPointer) {
    struct Load {
        bool done = false;
        bool Ready() const { return done; }
    };
    struct R {
        static Routine<> Run(std::shared_ptr<Load> load, std::string& log) {
            co_await load;
            // An empty pointer holds nothing up. Both awaits are passed in the single Step after
            // done is set.
            co_await std::shared_ptr<Load>();
            log += "done";
        }
    };
    const auto load = std::make_shared<Load>();
    // The handle is dropped here, and the routine goes on without it.
    Tasks::Start(R::Run(load, log));
    Step();
    EXPECT_EQ(log, "");
    load->done = true;
    Step();
    EXPECT_EQ(log, "done");
}

TEST_F(RoutineTest, ASlotHoldsWhatWasStartedLastAlsoFromTheFirstStretch) {
    // Starts what it is given, as a component does.
    struct Starter {
        Details::RoutineList running;
        // Unlike Tasks::Start, this runs the first stretch inside the call, which is why the test
        // sees results without a single Step.
        RoutineHandle Start(Routine<> routine) { return running.Start(std::move(routine), nullptr, true); }
    } starter;
    struct R {
        static Routine<> Wait(std::string& log, char name) {
            const GiveBack back([&log, name] { log += name; });
            co_await Until([] { return false; });
        }
        static Routine<> Replace(std::string& log, RoutineSlot& slot, Starter& starter) {
            const GiveBack back([&log] { log += "first "; });
            // This happens while the slot is still busy starting Replace itself. The routine named
            // b was started last, so it has to stay in the slot when the outer Start returns, and
            // Replace is let go at its next wait.
            slot.Start(starter, Wait(log, 'b'));
            co_await NextFrame();
            log += "never";
        }
        static Routine<> Give(std::string& log, RoutineSlot& slot) {
            const GiveBack back([&log] { log += " up"; });
            // The slot is emptied before the Start that fills it has returned. That Start must not
            // put Give back into the slot afterwards.
            slot.Stop();
            co_await NextFrame();
            log += "never";
        }
    };
    RoutineSlot slot;
    slot.Start(starter, R::Wait(log, 'a'));
    slot.Start(starter, R::Replace(log, slot, starter));
    EXPECT_EQ(log, "afirst ");
    EXPECT_TRUE(slot.Running());
    slot.Start(starter, R::Give(log, slot));
    // Starting Give released b, and Give then went at its own NextFrame and wrote " up".
    EXPECT_EQ(log, "afirst b up");
    EXPECT_FALSE(slot.Running());
}

TEST_F(RoutineTest, StopGivesBackAtOnceWhatTheAwaitedRoutineHolds) {
    struct R {
        static Routine<> Inner(std::string& log) {
            const GiveBack back([&log] { log += "inner "; });
            co_await Seconds(10);
        }
        static Routine<> Outer(std::string& log) {
            const GiveBack back([&log] { log += "outer"; });
            co_await Inner(log);
        }
    };
    const RoutineHandle handle = Tasks::Start(R::Outer(log));
    Step();
    handle.Stop();
    // What is awaited is released before the one awaiting it, and without waiting for another Step
    // or the ten seconds.
    EXPECT_EQ(log, "inner outer");
}

TEST_F(RoutineTest, AMemberFunctionIsFreedInsteadOfResumedOnceItsObjectIsGone) {
    struct Owner : Alive {
        explicit Owner(std::string& l) : log(l) {}
        std::string& log;
        Routine<> Run() {
            // The capture binds to the string itself. Capturing this instead would read the log
            // member of an Owner that has already been destroyed when the GiveBack runs.
            const GiveBack back([&text = log] { text += "back "; });
            co_await NextFrame();
            log += "never";
        }
    };
    struct R {
        // C++ shows a coroutine's promise the object of a member function just like a first
        // parameter taken by reference. Await therefore takes the pointer, so as not to pass for a
        // member function of Owner, and the deleted overload turns the mistake into a compile
        // error.
        static Routine<> Await(Owner& owner, std::string& log) = delete;
        static Routine<> Await(std::unique_ptr<Owner>& owner, std::string& log) {
            co_await owner->Run();
            log += "went on";
        }
    };
    auto owner = std::make_unique<Owner>(log);
    const RoutineHandle task = Tasks::Start(owner->Run()), outer = Tasks::Start(R::Await(owner, log));
    Step();
    owner.reset();
    Step();
    EXPECT_FALSE(task.Running());
    // The task and the awaited Run are both freed, giving "back " twice. The outer routine is not
    // bound to the owner and goes on as if its await had ended normally.
    EXPECT_EQ(log, "back back went on");
    EXPECT_FALSE(outer.Running());
}

TEST_F(RoutineTest, WhatAGoneObjectAwaitsEndsWithIt) {
    struct Owner : Alive {
        Routine<> Run(std::string& log) { co_await Wait(log); }
        static Routine<> Wait(std::string& log) {
            const GiveBack back([&log] { log += "back"; });
            // Wait is static and has no object of its own; it ends because the routine awaiting it
            // belongs to the Owner. "back" is there after the second Step, while Frames(2) would
            // have lasted until the third.
            co_await Frames(2);
            log += "never";
        }
    };
    auto owner = std::make_unique<Owner>();
    const RoutineHandle task = Tasks::Start(owner->Run(log));
    Step();
    owner.reset();
    Step();
    EXPECT_EQ(log, "back");
    EXPECT_FALSE(task.Running());
}

TEST_F(RoutineTest, EndOfFrameAwaitedWhileTheFrameEndsMeansTheNextOne) {
    struct R {
        static Routine<> Run(std::string& log) {
            for (int i = 0; i < 3; ++i) {
                // From the second round on this is awaited while a frame is ending. If it were met
                // at once, the log would read 111 instead of 123.
                co_await EndOfFrame();
                log += std::to_string(Clock::Frame());
            }
        }
    };
    Tasks::Start(R::Run(log));
    Step(3);
    EXPECT_EQ(log, "123");
}

TEST_F(RoutineTest, AllEndsWithTheLastAndAnyWithTheFirst) {
    struct R {
        static Routine<> Wait(int frames, std::string& log) {
            const GiveBack back([=, &log] { log += std::to_string(frames); });
            co_await Frames(frames);
            log += '!';
        }
        static Routine<> Run(std::string& log) {
            // Started in step 1, the first wait writes !1 in step 2 and the second !2 in step 3.
            // The Any begins in that same step; in step 4 its shorter wait writes !1, and the
            // longer one is freed with a 2 but no exclamation mark.
            co_await All(Wait(1, log), Wait(2, log));
            log += ' ';
            co_await Any(Wait(2, log), Wait(1, log));
            log += '.';
        }
    };
    Tasks::Start(R::Run(log));
    Step(4);
    EXPECT_EQ(log, "!1!2 !12.");
}

TEST_F(RoutineTest, AnswersInsideTheCallCostNoFrameAndOnlyTheFirstCounts) {
    using Ok = Delegate<void(int)>;
    using Failed = Delegate<void(int64_t)>;
    Request<void(int, Ok, Failed)> unbound, bound;
    Failed late;
    const Subscription handler = bound.Bind([&](int value, Ok ok, Failed failed) {
        ok(value + 1);
        late = failed;
    });
    struct R {
        static Routine<> Run(Request<void(int, Ok, Failed)>& unbound, Request<void(int, Ok, Failed)>& bound,
                             std::string& log) {
            const int64_t frame = Clock::Frame();
            auto none = co_await Ask(unbound, 6);
            log += std::to_string(none.Error());
            auto seven = co_await Ask(bound, 6);
            log += std::to_string(seven.Value()) + (frame == Clock::Frame() ? " same frame" : " later");
        }
    };
    Tasks::Start(R::Run(unbound, bound, log));
    Step();
    // The request was answered long ago and its routine has ended. The kept delegate must still be
    // callable and change nothing.
    late(3);
    // This reads as -1, the error when nothing is bound, followed by 7 from the handler.
    EXPECT_EQ(log, "-17 same frame");
}

TEST_F(RoutineTest, AskWithinFailsWhenNobodyAnswers) {
    using Ok = Delegate<void()>;
    using Failed = Delegate<void(int64_t)>;
    Query<void(Ok, Failed)> silent;
    const Subscription handler = silent.Bind([](Ok, Failed) {});
    struct R {
        static Routine<> Run(Query<void(Ok, Failed)>& silent, std::string& log) {
            log += std::to_string((co_await Ask(silent).Within(1)).Error());
        }
    };
    Tasks::Start(R::Run(silent, log));
    // The question is asked in step 1, so nine steps make 0.8 s of waiting and two more complete
    // the second.
    Step(9);
    EXPECT_EQ(log, "");
    Step(2);
    EXPECT_EQ(log, "-1");
}

TEST_F(RoutineTest, WorkComesBackInALaterFrameWithWhatItThrew) {
    struct R {
        static Routine<> Run(std::string& log) {
            log += std::to_string(co_await OnWorker([] { return 42; }));
            co_await OnWorker([] {});
            try {
                co_await OnWorker([]() -> int { throw InvalidOperation("on purpose"); });
            } catch (const InvalidOperation&) {
                log += " caught";
            }
        }
    };
    Tasks::Start(R::Run(log));
    Step();
    EXPECT_EQ(log, "");
    // One step for each of the three jobs: a result is handed over in a later frame than the one
    // that asked, however fast the work was.
    Step(3);
    EXPECT_EQ(log, "42 caught");
}

TEST(Request, BindingAgainLeavesTheFormerSubscriptionWithoutPower) {
    Request<int(int)> request;
    EXPECT_FALSE(request(1));
    Subscription first = request.Bind([](int x) { return x; });
    const Subscription second = request.Bind([](int x) { return 2 * x; });
    // The first subscription was replaced by the second and must not unbind it. The answer 4 shows
    // that the doubling handler is still there; the former one would give 2.
    first.End();
    EXPECT_EQ(request(2), 4);
}
