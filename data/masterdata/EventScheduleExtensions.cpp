/*
 * Turns a schedule into windows of open time and answers from them whether it is open, when it
 * opens next and how long it stays so. StartDateTimeList narrows the days to look at, then leaves
 * the work to HoursOfDays where the schedule has open periods, to RowsOfDays where it has only
 * days of the week, and else returns the whole span. The questions read the server's time and pick
 * among those windows; IsOpen and TimeLeft both rest on EndNearDateTime.
 */
#include "data/masterdata/EventScheduleExtensions.h"

#include <algorithm>
#include <bitset>
#include <charconv>

#include "network/ServerTime.h"
#include "platform/core/Error.h"
#include "platform/frame/Clock.h"

namespace Data::EventScheduleExtensions {

using namespace Platform;

namespace {

constexpr int64_t Second = 1000, Hour = 3600 * Second, Day = 24 * Hour;
// Japan keeps one offset all year, so a constant serves and days have the same length.
constexpr int64_t JapanOffset = 9 * Hour;
// Dates end with the year 9999.
constexpr int64_t LastMoment = 253'402'300'799'999 - JapanOffset;

// Days since 1970 in Japan.
int64_t DayOf(int64_t moment) { return (moment + JapanOffset) / Day; }
// Undoes DayOf for the first moment of a day: Midnight(0) is -32,400,000, which is 15:00 UTC on
// the day before.
int64_t Midnight(int64_t day) { return day * Day - JapanOffset; }
// Day 0 was a Thursday and gives 4, so Sunday is 0. The day must not be negative, or the remainder
// could be too.
int WeekdayOf(int64_t day) { return int((day + 4) % 7); }

// hh:mm or hh:mm:ss.
std::optional<int64_t> ReadTimeOfDay(const std::optional<std::string>& text) {
    if (!text) return std::nullopt;
    // Zeros, so that hh:mm leaves the seconds at 0.
    int parts[3] = {};
    const char* at = text->data();
    const char* const end = at + text->size();
    int count = 0;
    // Leaving by the break keeps count at the index of the last part: 1 for "09:30", 2 for
    // "09:30:15". A colon after the third part lets it reach 3, and a lone "09" leaves it at 0;
    // both are refused below.
    for (; count < 3; ++count) {
        const auto [next, error] = std::from_chars(at, end, parts[count]);
        // from_chars accepts a minus sign, hence the second test.
        if (error != std::errc() || parts[count] < 0) return std::nullopt;
        at = next;
        if (at == end) break;
        if (*at++ != ':') return std::nullopt;
    }
    // The hour may be 24, so 24:00 is read as the midnight that ends the day.
    if (count < 1 || count > 2 || parts[0] > 24 || parts[1] > 59 || parts[2] > 59) return std::nullopt;
    return parts[0] * Hour + parts[1] * 60 * Second + parts[2] * Second;
}

// Day numbers as DayOf counts them, both ends included.
struct Days {
    int64_t First, Last;
};

std::vector<Window> HoursOfDays(const Types::EventSchedule& schedule, int64_t start, int64_t end, Days days,
                                std::bitset<7> weekdays) {
    std::vector<Window> hours;  // from midnight on
    for (const Types::EventScheduleOpenPeriod& period : schedule.OpenPeriods) {
        const auto open = ReadTimeOfDay(period.OpenTime), close = ReadTimeOfDay(period.CloseTime);
        // Hours that close before they open run into the next day: 22:00 to 02:00 becomes hour 22
        // to hour 26. A period with an unreadable time is dropped.
        if (open && close) hours.push_back({*open, *close < *open ? *close + Day : *close});
    }
    const auto isInside = [&](int64_t moment) { return moment >= start && moment <= end; };
    std::vector<Window> windows;
    for (int64_t day = days.First; day <= days.Last && !hours.empty(); ++day) {
        // No days listed means all of them. The list is asked rather than the bits, so a list of
        // nothing but unknown days opens on none.
        if (!schedule.DayOfWeek.empty() && !weekdays[size_t(WeekdayOf(day))]) continue;
        for (const Window& open : hours) {
            const Window window{Midnight(day) + open.Start, Midnight(day) + open.End};
            // A window is kept whole, not cut to the schedule: with a start at 12:00, hours from
            // 10:00 to 14:00 still begin at 10:00.
            if (isInside(window.Start) || isInside(window.End)) windows.push_back(window);
        }
    }
    return windows;
}

// Days in a row are one window, up to a week.
std::vector<Window> RowsOfDays(int64_t start, int64_t end, Days days, std::bitset<7> weekdays) {
    std::vector<Window> windows;
    for (int64_t day = days.First; day <= days.Last; ++day) {
        if (!weekdays[size_t(WeekdayOf(day))]) continue;
        // The loop below moves day itself, so the outer loop goes on after the row. It stops 6
        // days past the first, and looks ahead to the schedule's end rather than to days.Last, so
        // a row keeps its true end even when only the present is asked for.
        const int64_t first = day;
        while (day - first < 6 && day < DayOf(end) && weekdays[size_t(WeekdayOf(day + 1))]) ++day;
        // To the last whole second.
        windows.push_back({std::max(Midnight(first), start), std::min(Midnight(day + 1) - Second, end)});
    }
    return windows;
}

}

CalendarTime CurrentDateTime() { return Clock::JapanTime(App::ServerNow()); }
CalendarTime ConvertMilliSecondToDatatime(int64_t milliseconds) { return Clock::JapanTime(milliseconds); }

std::vector<Window> StartDateTimeList(const Types::EventSchedule& schedule, int64_t since, int64_t until) {
    // Clamping keeps day numbers from being negative and the sums on them from overflowing.
    const int64_t start = std::clamp<int64_t>(schedule.StartAt, 0, LastMoment);
    const int64_t end = std::clamp<int64_t>(schedule.EndAt, 0, LastMoment);
    // Screens ask in every frame, also about what began years ago. Whole weeks are passed over, and the last
    // two are not, so that a row of days begins where it would have begun.
    const int64_t weeks = (DayOf(std::clamp(since, start, LastMoment)) - DayOf(start)) / 7;
    // Ten weeks after the start, 8 * 7 = 56 days are skipped. Only multiples of seven are, which
    // keeps the day of the week on which rows begin.
    const Days days{DayOf(start) + std::max<int64_t>(weeks - 2, 0) * 7, DayOf(std::min(end, until))};
    std::bitset<7> weekdays;
    for (const Types::DayOfWeek day : schedule.DayOfWeek) {
        // bitset::set throws beyond its 7 bits, so unknown days are left out first.
        if (IsKnown(day)) weekdays.set(size_t(day));
    }
    if (!schedule.OpenPeriods.empty()) return HoursOfDays(schedule, start, end, days, weekdays);
    if (!schedule.DayOfWeek.empty()) return RowsOfDays(start, end, days, weekdays);
    // As given, unclamped; since and until play no part here.
    return {{schedule.StartAt, schedule.EndAt}};
}

// Without a schedule EndNearDateTime gives Earliest as well, so that case has to be told apart
// first.
bool IsOpen(const Schedule& schedule) { return !schedule || EndNearDateTime(schedule) != Earliest; }
// Looks at EndAt alone, so it stays false between two windows.
bool IsClose(const Schedule& schedule) { return schedule && App::ServerNow() > schedule->EndAt; }

int64_t StartNearDateTime(const Schedule& schedule) {
    if (!schedule) return Earliest;
    const int64_t now = App::ServerNow();
    // Whatever the days of the week, the next window comes within one.
    const int64_t until = std::min(std::max(now, schedule->StartAt), LastMoment) + 8 * Day;
    int64_t nearest = Latest;
    for (const Window& window : StartDateTimeList(*schedule, now, until)) {
        // A window that is already running is passed over; one that starts this very millisecond
        // counts.
        if (window.Start >= now) nearest = std::min(nearest, window.Start);
    }
    return nearest;
}

int64_t BeforeStartNearDateTime(const Schedule& schedule) {
    if (!schedule) return Earliest;
    const int64_t now = App::ServerNow();
    // The first window begins within a week, too.
    const int64_t until = std::min(now, std::clamp<int64_t>(schedule->StartAt, 0, LastMoment) + 8 * Day);
    int64_t first = Latest;
    // Starting from Earliest skips no weeks, so the result is the first start of all, not the
    // latest one.
    for (const Window& window : StartDateTimeList(*schedule, Earliest, until)) {
        if (window.Start <= now) first = std::min(first, window.Start);
    }
    return first;
}

int64_t EndNearDateTime(const Schedule& schedule) {
    if (!schedule) return Earliest;
    const int64_t now = App::ServerNow();
    // The list still holds windows begun on earlier days, such as one running past midnight.
    for (const Window& window : StartDateTimeList(*schedule, now, now)) {
        if (window.Start <= now && now <= window.End) return window.End;
    }
    return Earliest;
}

int64_t TimeLeft(const Schedule& schedule) {
    const int64_t end = EndNearDateTime(schedule), now = App::ServerNow();
    // Raising end to now turns Earliest into 0 and keeps the subtraction from overflowing.
    return std::max(end, now) - now;
}

void NextEnd::Add(int64_t end) {
    if (end >= App::ServerNow()) _end = std::min(_end, end);
}

bool NextEnd::HasPassed() {
    // The servers' clock may be a little behind what the game takes for it.
    if (_end == Latest || App::ServerNow() <= _end + Second) return false;
    // Forgetting the end is what makes the next call answer false until Add is called again.
    Clear();
    return true;
}

}
