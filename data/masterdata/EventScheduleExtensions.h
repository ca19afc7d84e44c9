#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

#include "network/records/Schedules.h"
#include "platform/core/Date.h"

// When a schedule is open. Days begin at midnight in Japan, and so do the hours and days of the week that a
// schedule names. Moments are Unix milliseconds of the game server's clock, which must have answered once.
namespace Data::EventScheduleExtensions {

using Schedule = std::optional<Types::EventSchedule>;

inline constexpr int64_t Earliest = std::numeric_limits<int64_t>::min();
inline constexpr int64_t Latest = std::numeric_limits<int64_t>::max();

// As a calendar in Japan shows it.
Platform::CalendarTime CurrentDateTime();
Platform::CalendarTime ConvertMilliSecondToDatatime(int64_t milliseconds);

struct Window {
    int64_t Start, End;
    bool operator==(const Window&) const = default;
};
// The stretches in which it is open: all that touch these moments, and few others.
std::vector<Window> StartDateTimeList(const Types::EventSchedule& schedule, int64_t since = Earliest,
                                      int64_t until = Latest);

// No schedule is always open. One can be neither open nor closed, before its start or between two windows.
bool IsOpen(const Schedule& schedule);
bool IsClose(const Schedule& schedule);

// Earliest without a schedule, Latest without such a window.
int64_t StartNearDateTime(const Schedule& schedule);
int64_t BeforeStartNearDateTime(const Schedule& schedule);
// The end of the window that is open now; else Earliest.
int64_t EndNearDateTime(const Schedule& schedule);
// Milliseconds until then; 0 where no window is open.
int64_t TimeLeft(const Schedule& schedule);

// What goes on in rounds is known only to the end of the present one. A list keeps the first end among its
// things here, and asks for them again when that has passed.
class NextEnd {
  public:
    void Clear() { _end = Latest; }
    // What is over already begins no new round.
    void Add(int64_t end);
    void Add(const Schedule& schedule) {
        if (schedule) Add(schedule->EndAt);
    }
    // Says so once.
    bool HasPassed();

  private:
    int64_t _end = Latest;
};

}
