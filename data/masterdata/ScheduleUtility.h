#pragma once

#include <cstdint>

#include "platform/core/Date.h"

// Dates of the master data: 100 ns from the start of year 1, in Japan.
namespace Data::ScheduleUtility {

// The data is written for this way of reading it: from March before a leap year to the February in it, days
// come out one earlier than they were counted.
Platform::CalendarTime TickTimeToDateTime(int64_t ticks);
// What is read as that date.
int64_t DateTimeToTickTime(Platform::CalendarTime time);

constexpr Platform::CalendarTime StartOfDay(Platform::CalendarTime time) {
    time.Hour = time.Minute = time.Second = time.Millisecond = 0;
    return time;
}

}
