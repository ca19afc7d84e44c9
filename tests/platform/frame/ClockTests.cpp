/*
 * Tests the clocks of the game and the conversion of moments to calendars. The loop is reset
 * around each test, so times and frames count from zero, and time passes by steps and explicit
 * calls instead of by waiting. The smallest and the largest 64-bit numbers serve as moments that
 * mean never and must come through conversions unchanged.
 */
#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>
#include <limits>

#include "platform/core/GiveBack.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"

using namespace Platform;

namespace {

struct ClockTest : testing::Test {
    ClockTest() { Loop::ResetForTests(); }
    ~ClockTest() override { Loop::ResetForTests(); }
};

constexpr int64_t Earliest = std::numeric_limits<int64_t>::min();
constexpr int64_t Latest = std::numeric_limits<int64_t>::max();

}

TEST_F(ClockTest, GameTimeRunsAtItsSpeedWhileTheOthersGoOn) {
    const int64_t start = Clock::UtcMilliseconds();
    Loop::Step(0.5);
    Clock::SetGameSpeed(0);
    Loop::Step(0.5);
    // Real time may pass without a frame: it ends at 0.5 + 0.5 + 2 = 3, while unscaled time has
    // only the two steps and game time only the first.
    Clock::PassRealTime(2);
    EXPECT_EQ(Clock::Frame(), 2);
    EXPECT_DOUBLE_EQ(Clock::GameTime(), 0.5);
    EXPECT_DOUBLE_EQ(Clock::GameDelta(), 0);
    EXPECT_DOUBLE_EQ(Clock::UnscaledTime(), 1);
    EXPECT_DOUBLE_EQ(Clock::RealTime(), 3);
    EXPECT_EQ(Clock::UtcMilliseconds() - start, 3000);
    Clock::SetTickMilliseconds(std::numeric_limits<int32_t>::max());
    // One millisecond past the largest tick count wraps around to the smallest.
    Clock::PassRealTime(0.001);
    EXPECT_EQ(Clock::TickMilliseconds(), std::numeric_limits<int32_t>::min());
}

TEST_F(ClockTest, MomentsConvertToTicksAndToCalendarsAndBack) {
    EXPECT_EQ(Clock::ToTicks(0), 621'355'968'000'000'000);
    EXPECT_EQ(Clock::JapanTime(0), (CalendarTime{1970, 1, 1, 9, 0, 0, 0, 4}));
    // A millisecond before 1970 has to round down into the day before, not towards zero. The last
    // number is the weekday, counted from Sunday as 0: Wednesday is 3.
    EXPECT_EQ(Clock::UtcTime(-1), (CalendarTime{1969, 12, 31, 23, 59, 59, 999, 3}));
    EXPECT_EQ(Clock::FromCalendar(Clock::UtcTime(-1)), -1);
    // Right beside never lies an ordinary moment, which must still sort as long ago.
    EXPECT_LT(Clock::UtcTime(Earliest + 1), Clock::UtcTime(0));
}

TEST_F(ClockTest, LocalTimeLeadsBackInSummerAndInWinter) {
    const char* const zone = std::getenv("TZ");
    // Keeps a copy of the text, as the pointer may not survive setenv, and remembers whether there
    // was any, since an empty zone differs from none.
    const GiveBack restore([before = std::string(zone ? zone : ""), isSet = zone != nullptr] {
        if (isSet) {
            setenv("TZ", before.c_str(), 1);
        } else {
            unsetenv("TZ");
        }
        tzset();
    });
    setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", 1);
    tzset();
    // Noon in UTC is 7 o'clock in this zone in January and 8 o'clock in July.
    const int64_t winter = Clock::FromCalendar({2026, 1, 31, 12}),
                  summer = Clock::FromCalendar({2026, 7, 31, 12});
    EXPECT_EQ(Clock::LocalTime(summer).Hour - Clock::LocalTime(winter).Hour, 1);
    for (const int64_t moment : {winter, summer})
        EXPECT_EQ(Clock::FromLocalCalendar(Clock::LocalTime(moment)), moment);
}

TEST_F(ClockTest, NeverSurvivesEveryConversion) {
    for (const int64_t never : {Earliest, Latest}) {
        EXPECT_EQ(Clock::ToTicks(never), never);
        EXPECT_EQ(Clock::FromCalendar(Clock::UtcTime(never)), never);
        EXPECT_EQ(Clock::FromCalendar(Clock::JapanTime(never)), never);
        EXPECT_EQ(Clock::FromCalendar(Clock::LocalTime(never)), never);
    }
}
