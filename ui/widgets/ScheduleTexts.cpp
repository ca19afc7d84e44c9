/*
 * Builds texts for a remaining time and for a starting date from numbered entries of the text
 * tables.
 */
#include "ui/widgets/ScheduleTexts.h"

namespace Tovanel::UI::ScheduleTexts {

namespace {

constexpr UiTextType Table = UiTextType::UiQuestText;
constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int32_t StartTextId = 10010010, SundayTextId = 10020000;

}

std::string TimeLeft(int64_t milliseconds, UiTextType table, int32_t daysTextId) {
    // Division drops the rest: 25 hours give 1 day, 59 999 ms give 0 minutes. The three units use
    // consecutive ids, days first.
    if (milliseconds >= Day) return UiText::Format(table, daysTextId, milliseconds / Day);
    if (milliseconds >= Hour) return UiText::Format(table, daysTextId + 1, milliseconds / Hour);
    return UiText::Format(table, daysTextId + 2, milliseconds / Minute);
}

std::string Start(const CalendarTime& start) {
    // The weekday is an offset: 3 picks entry 10020003.
    return UiText::Format(Table, StartTextId, start.Month, start.Day, start.Hour, start.Minute,
                          UiText::Format(Table, SundayTextId + start.Weekday));
}

}
