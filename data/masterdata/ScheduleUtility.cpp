/*
 * Converts between ticks counted from year 1 and calendar dates by letting the 1970-based clock do
 * the arithmetic and shifting the year by 1969: tick 0 reads as 1 January 1970 and becomes 1
 * January of year 1.
 */
#include "data/masterdata/ScheduleUtility.h"

#include "platform/frame/Clock.h"

namespace Data::ScheduleUtility {

using namespace Platform;

namespace {

// Counted from 1970 and moved by calendar years.
constexpr int Years = 1969;
constexpr int64_t TicksPerMillisecond = 10'000;

}

CalendarTime TickTimeToDateTime(int64_t ticks) {
    CalendarTime time = Clock::UtcTime(ticks / TicksPerMillisecond);
    time.Year -= Years;
    const bool isLeapYear = time.Year % 4 == 0 && (time.Year % 100 != 0 || time.Year % 400 == 0);
    // 29 February 1972 would land in year 3, which has no such day.
    if (time.Month == 2 && time.Day == 29 && !isLeapYear) time.Day = 28;
    return Clock::UtcTime(Clock::FromCalendar(time));
}

int64_t DateTimeToTickTime(CalendarTime time) {
    time.Year += Years;
    return Clock::FromCalendar(time) * TicksPerMillisecond;
}

}
