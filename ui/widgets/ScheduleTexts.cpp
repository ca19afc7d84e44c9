#include "ui/widgets/ScheduleTexts.h"

#include <algorithm>

#include "platform/frame/Clock.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI::ScheduleTexts {

namespace {

constexpr UiTextType Table = UiTextType::UiQuestText;
constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int32_t DaysLeftTextId = 10010001, HoursLeftTextId = 10010002, MinutesLeftTextId = 10010003,
                  StartTextId = 10010010, SundayTextId = 10020000;

}

std::string TimeLeft(const CalendarTime& now, const CalendarTime& end) {
    const int64_t left = end > now ? Clock::FromCalendar(end) - Clock::FromCalendar(now) : 0;
    if (left >= Day) return UiText::Format(Table, DaysLeftTextId, left / Day);
    if (left >= Hour) return UiText::Format(Table, HoursLeftTextId, left / Hour);
    return UiText::Format(Table, MinutesLeftTextId, left / Minute);
}

std::string Start(const CalendarTime& start) {
    return UiText::Format(Table, StartTextId, start.Month, start.Day, start.Hour, start.Minute,
                          UiText::Format(Table, SundayTextId + start.Weekday));
}

}
