#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>

namespace Platform {

// A moment as a calendar and a clock show it, in whatever zone it was asked for.
struct CalendarTime {
    int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0, Millisecond = 0;
    int Weekday = 1;  // Sunday is 0
    auto operator<=>(const CalendarTime&) const = default;
};

// Patterns know yyyy yy MM M dd d HH H mm m ss s. What follows a backslash or stands in quotes is
// literal; all else stands as it is.
std::string FormatDate(std::string_view pattern, const CalendarTime& time);

// None where the text does not follow the pattern or names no day of the calendar.
std::optional<CalendarTime> ParseDate(std::string_view pattern, std::string_view text);

}
