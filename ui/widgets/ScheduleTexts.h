#pragma once

#include <string>

#include "platform/core/Date.h"
#include "ui/widgets/UiText.h"

// What is said of something that lasts, or is open, only for a time.
namespace Tovanel::UI::ScheduleTexts {

// In whole days, else hours, else minutes. Tables have words of their own for these, which follow one
// another.
std::string TimeLeft(int64_t milliseconds, UiTextType table = UiTextType::UiQuestText,
                     int32_t daysTextId = 10010001);
std::string Start(const Platform::CalendarTime& start);

}
