/*
 * Reads ticks, 10,000 to a millisecond, as a date counted from year 1: 0 gives 1 January of year
 * 1.
 */
#include "data/util/ScheduleUtility.h"

#include "platform/frame/Clock.h"

namespace Data::ScheduleUtility {

using namespace Platform;

CalendarTime TickTimeToDateTime(int64_t ticks) {
    constexpr int64_t ticksPerMillisecond = 10'000;
    // Counted from 1970 and moved by calendar years.
    CalendarTime time = Clock::UtcTime(ticks / ticksPerMillisecond);
    time.Year -= 1969;
    const bool isLeapYear = time.Year % 4 == 0 && (time.Year % 100 != 0 || time.Year % 400 == 0);
    // 29 February 1972 lands in year 3, which has no such day.
    if (time.Month == 2 && time.Day == 29 && !isLeapYear) time.Day = 28;
    return Clock::UtcTime(Clock::FromCalendar(time));
}

}
