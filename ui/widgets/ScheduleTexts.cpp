#include "ui/widgets/ScheduleTexts.h"

namespace Tovanel::UI::ScheduleTexts {

namespace {

constexpr UiTextType Table = UiTextType::UiQuestText;
constexpr int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int32_t SecondsLeftTextId = 10070003, StartTextId = 10010010, SundayTextId = 10020000;

}

std::string TimeLeft(int64_t milliseconds, UiTextType table, int32_t daysTextId) {
    if (milliseconds >= Day) return UiText::Format(table, daysTextId, milliseconds / Day);
    if (milliseconds >= Hour) return UiText::Format(table, daysTextId + 1, milliseconds / Hour);
    if (milliseconds >= Minute) return UiText::Format(table, daysTextId + 2, milliseconds / Minute);
    return UiText::Format(UiTextType::UiCommonText, SecondsLeftTextId, milliseconds / Second);
}

std::string Start(const CalendarTime& start) {
    return UiText::Format(Table, StartTextId, start.Month, start.Day, start.Hour, start.Minute,
                          UiText::Format(Table, SundayTextId + start.Weekday));
}

}
