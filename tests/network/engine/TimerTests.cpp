/*
 * Checks timers, the regulator and smoother used with them, and an id generator, with the clock
 * moved by hand.
 */
#include <gtest/gtest.h>

#include "network/engine/IdGenerator.h"
#include "network/engine/Timer.h"
#include "platform/frame/Clock.h"

using namespace ixengine::foundation;

namespace {

void Pass(Timer& timer, int milliseconds) {
    Platform::Clock::PassRealTime(milliseconds / 1000.0);
    timer.Update();
}

}

TEST(NetworkTimer, RunsOnlyWhenItIsStartedAndUpdated) {
    Timer timer, slow(true, 0.5f), stopped(false);
    const Timer* const base = &timer;
    Timer follower(*base, true, 2);
    Pass(timer, 10);
    EXPECT_EQ(timer.TotalTime(), 10);
    EXPECT_EQ(slow.TotalTime(), 0);
    // Update returns the real 10 ms, while the total grows by the scaled 5. The follower doubles
    // the 10 of its base timer to 20.
    EXPECT_EQ(slow.Update(), 10);
    EXPECT_EQ(slow.TotalTime(), 5);
    follower.Update();
    EXPECT_EQ(follower.TotalTime(), 20);
    stopped.Update();
    EXPECT_EQ(stopped.TotalTime(), 0);
}

TEST(NetworkRegulator, IsReadyOnceInAPeriodThatCountsFromTheCheck) {
    Timer timer;
    Regulator regulator(timer, 1000);
    Pass(timer, 999);
    EXPECT_FALSE(regulator.IsReady());
    Pass(timer, 201);
    // With false it only looks and leaves the period running. The next call takes it at 1200 ms,
    // so the following one is due at 2200, not 2000.
    EXPECT_TRUE(regulator.IsReady(false));
    EXPECT_TRUE(regulator.IsReady());
    Pass(timer, 999);
    EXPECT_FALSE(regulator.IsReady());
    Pass(timer, 1);
    EXPECT_TRUE(regulator.IsReady());

    Regulator always(timer, 0), never(timer, -1);
    EXPECT_TRUE(always.IsReady() && always.IsReady());
    EXPECT_FALSE(never.IsReady());
}

TEST(NetworkSmoother, CountsSamplesStillToComeAsZero) {
    Smoother smoother(10);
    EXPECT_EQ(smoother.Update(100), 10);
    for (int i = 0; i < 8; ++i) smoother.Update(100);
    EXPECT_EQ(smoother.Update(100), 100);
    // The oldest 100 drops out: nine times 100 and a zero, divided by ten, give 90.
    EXPECT_EQ(smoother.Update(0), 90);
}

TEST(IdGenerator, StartsAfterItsStart) {
    IdGenerator ids(100);
    EXPECT_EQ(ids.Generate(), 101);
    EXPECT_EQ(ids.Generate(), 102);
}
