/*
 * Checks how long the frame rate controller asks to sleep, using a clock that the tests move by
 * hand.
 */
#include <gtest/gtest.h>

#include "app/session/FrameRateController.h"
#include "platform/frame/Clock.h"
#include "platform/system/System.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

namespace {

struct FrameRateTest : SceneTest {
    App::FrameRateController* controller = App::FrameRateController::Get();

    // Plays one whole frame: the work, then the sleep asked for, so the next call starts where
    // this frame ended.
    int SleepAfter(double seconds) {
        Clock::PassRealTime(seconds);
        const int milliseconds = controller->MillisecondsToSleep();
        Clock::PassRealTime(milliseconds / 1000.0);
        return milliseconds;
    }
};

TEST_F(FrameRateTest, FramesComeAtAnEvenPace) {
    // At 30 frames a second a frame lasts 33.3 ms, and 10 ms of work leave 23. At 50 it lasts 20,
    // leaving 10. An FPS of 0 falls back to 30.
    EXPECT_EQ(SleepAfter(0.010), 23);
    controller->FPS = 50;
    EXPECT_EQ(SleepAfter(0.010), 10);
    controller->FPS = 0;
    EXPECT_EQ(SleepAfter(0.010), 23);
}

TEST_F(FrameRateTest, TheNextFramesMakeUpForASlowOne) {
    // This frame ends 66.7 ms late. Each 10 ms frame wins back 23.3, leaving 43.3, then 20, and
    // the third is ahead again.
    EXPECT_EQ(SleepAfter(0.100), 0);
    EXPECT_EQ(SleepAfter(0.010), 0);
    EXPECT_EQ(SleepAfter(0.010), 0);
    EXPECT_GT(SleepAfter(0.010), 0);
}

TEST_F(FrameRateTest, APauseIsNoSlowFrame) {
    System::SetPaused(true);
    Clock::PassRealTime(60);
    System::SetPaused(false);
    // The 60 paused seconds are not counted as work, so a full frame is left to sleep.
    EXPECT_EQ(SleepAfter(0), 33);
    System::ResetForTests();
}

}
