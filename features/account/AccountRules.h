#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "platform/core/Date.h"

// What the screens of the account and the store accept and show.
namespace Tovanel::UI {

// Something without blanks, an at sign, and words joined by dashes and at least one dot.
bool IsEmailAddress(std::string_view text);

struct BirthMonth {
    int32_t Year = 0, Month = 0;
    bool operator==(const BirthMonth&) const = default;
};
// None for what is no month from 1900 up to today's.
std::optional<BirthMonth> ReadBirthMonth(std::string_view year, std::string_view month,
                                         const Platform::CalendarTime& today);

}
