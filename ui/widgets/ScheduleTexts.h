#pragma once

#include <string>

#include "platform/core/Date.h"

// What banners say of something that is open only for a time.
namespace Tovanel::UI::ScheduleTexts {

// In whole days, else hours, else minutes.
std::string TimeLeft(const Platform::CalendarTime& now, const Platform::CalendarTime& end);
std::string Start(const Platform::CalendarTime& start);

}
