#pragma once

#include <string>

#include "platform/core/Date.h"
#include "ui/widgets/UiText.h"

// What is said of something that lasts, or is open, only for a time.
namespace Tovanel::UI::ScheduleTexts {

// In whole days, else hours, minutes or seconds. Tables have words of their own for the first three, which
// follow one another.
std::string TimeLeft(int64_t milliseconds, UiTextType table = UiTextType::UiQuestText,
                     int32_t daysTextId = 10010001);
std::string Start(const Platform::CalendarTime& start);

}
