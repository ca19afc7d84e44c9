/*
 * Checks the order in which combined routines run and how a queue limits them. The routines write
 * a capital letter when they begin and the small one when they end, so one string records the
 * whole course. Combinations are started as tasks and stepped frame by frame, while the queue
 * starts its routines on a component and thus depends on that object being active.
 */
#include <gtest/gtest.h>

#include "data/util/AsyncUtility.h"
#include "data/util/RoutineQueue.h"
#include "tests/data/LogLines.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Data;
using namespace Data::AsyncUtility;

namespace {

struct AsyncUtilityTest : SceneTest {
    // Writes its name, takes that many frames, and writes it small.
    Routine<> Work(char name, int frames) {
        said += name;
        for (int i = 0; i < frames; ++i) co_await NextFrame();
        said += char(name + 'a' - 'A');
    }
    // Returns the frame in which the routine ended, counted from 1, or -1 if it still runs after
    // 49 frames.
    int FramesOf(Routine<> routine) {
        const RoutineHandle running = Tasks::Start(std::move(routine));
        for (int frame = 1; frame < 50; ++frame) {
            Step();
            if (!running.Running()) return frame;
        }
        return -1;
    }
    std::string said;
};

TEST_F(AsyncUtilityTest, RoutinesRunOneAfterAnotherOrTogether) {
    FramesOf(Sequence(Work('A', 2), Work('B', 1)));
    EXPECT_EQ(said, "AaBb");
    said.clear();
    FramesOf(WaitForAll(Work('A', 3), Work('B', 1)));
    EXPECT_EQ(said, "ABba");
    // Waiting for nothing still takes a frame.
    EXPECT_EQ(FramesOf(WaitForAll(Routines())), 1);
}

TEST_F(AsyncUtilityTest, TheFirstToEndStopsTheOthers) {
    FramesOf(WaitForAny(Work('A', 9), Work('B', 1)));
    // Long enough for A to write its small letter if it had been left running.
    Step(20);
    EXPECT_EQ(said, "ABb");
}

TEST_F(AsyncUtilityTest, AnActionRunsWhenItsTurnComes) {
    Routine<> routine = Do([this] { said += '!'; });
    EXPECT_EQ(said, "");
    // False means that the routine has ended; it did its work in this one step.
    EXPECT_FALSE(routine.Step());
    EXPECT_EQ(said, "!");
}

TEST_F(AsyncUtilityTest, SoManyItemsAreWorkedOnAtATime) {
    FramesOf(Parallel(2, std::string("ABCDE"), [this](char name) { return Work(name, 2); }));
    // A and B end in the same frame, and both have written before C and D begin.
    EXPECT_EQ(said, "ABabCDcdEe");
    EXPECT_EQ(FramesOf(Parallel(2, std::string(), [this](char name) { return Work(name, 2); })), 2);
    said.clear();
    FramesOf(Parallel(1, std::string("-AB"),
                      [this](char name) { return name == '-' ? Routine<>() : Work(name, 1); }));
    EXPECT_EQ(said, "AaBb") << "an item that gives no work ends nothing";
}

struct RoutineQueueTest : AsyncUtilityTest {
    struct Owner : Component {};
    Owner* owner = Create("Owner")->Add<Owner>();
    // Optional so that a test can end the queue before its owner. One place is open, and the
    // function given here decides where a routine runs.
    std::optional<RoutineQueue> queue{std::in_place, 1,
                                      [this](Routine<> routine) { owner->Start(std::move(routine)); }};
};

TEST_F(RoutineQueueTest, TheNextStartsWhenOneHasEnded) {
    queue->Run(Work('A', 2));
    queue->Run(Work('B', 0));
    queue->Run(Work('C', 1));
    EXPECT_EQ(said, "A");
    Step(2);
    // A's end lets B run through and C begin within the same frame.
    EXPECT_EQ(said, "AaBbC");
}

TEST_F(RoutineQueueTest, OneThatFailsFreesItsPlace) {
    const LogLines log;
    // Captures nothing, because the lambda itself is gone by the time the routine goes on after
    // the first frame.
    queue->Run([]() -> Routine<> {
        co_await NextFrame();
        throw InvalidOperation("broken");
    }());
    queue->Run(Work('A', 0));
    Step();
    EXPECT_EQ(said, "Aa");
    EXPECT_EQ(log.Count(), 1);
}

TEST_F(RoutineQueueTest, GoesOnAfterItsOwnerWasSwitchedOff) {
    queue->Run(Work('A', 5));
    queue->Run(Work('B', 0));
    owner->Object().SetActive(false);
    owner->Object().SetActive(true);
    queue->Run(Work('C', 0));
    // Switching off ended A before its small letter, yet its place was freed: B and C run without
    // a frame being stepped.
    EXPECT_EQ(said, "ABbCc");
}

TEST_F(RoutineQueueTest, WhatWaitsGoesWithTheQueue) {
    queue->Run(Work('A', 1));
    queue->Run(Work('B', 1));
    queue.reset();
    Step(5);
    // A belongs to the owner by now and finishes; B was still waiting and never starts.
    EXPECT_EQ(said, "Aa");
    EXPECT_THROW(RoutineQueue(0, {}), ArgumentError);
}

}
