#pragma once

#include <array>
#include <concepts>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/core/Date.h"
#include "platform/core/Enum.h"

namespace Platform {

// What stands in for a placeholder: a number, a flag, text, an enumeration's name, a date, or nothing.
class FormatArgument {
  public:
    FormatArgument(std::nullopt_t = std::nullopt) {}
    FormatArgument(std::nullptr_t) {}
    template <std::integral T>
        requires(!std::same_as<T, char>)
    FormatArgument(T value) {
        if constexpr (std::same_as<T, bool>) {
            _value = value;
        } else if constexpr (std::signed_integral<T>) {
            _value = int64_t(value);
        } else {
            _value = uint64_t(value);
        }
    }
    FormatArgument(float value) : _value(value) {}
    FormatArgument(double value) : _value(value) {}
    FormatArgument(std::string value) : _value(std::move(value)) {}
    FormatArgument(std::string_view value) : _value(std::string(value)) {}
    FormatArgument(const char* value) {
        if (value) _value = std::string(value);
    }
    FormatArgument(Enumeration auto value) : _value(NameOf(value)) {}
    FormatArgument(const CalendarTime& value) : _value(value) {}
    template <class T>
    FormatArgument(const std::optional<T>& value) {
        if (value) *this = FormatArgument(*value);
    }

    // None where the pattern is none for this kind of argument.
    std::optional<std::string> Text(std::string_view pattern) const;

  private:
    std::variant<std::monostate, bool, int64_t, uint64_t, float, double, std::string, CalendarTime> _value;
};

// Replaces {0}, {1:D2}, {2:yyyy/MM/dd} in one pass: braces in an argument stay text, {{ and }} are single
// braces. It never throws, since texts come from data: what can't be filled stays as it is written.
// Numbers take D3 (zeros in front), F1 (decimals), N0 (thousands) or a picture such as 00, 0.0 or #,0.
std::string FormatList(std::string_view text, std::span<const FormatArgument> arguments);

inline std::string Format(std::string_view text, const std::vector<FormatArgument>& arguments) {
    return FormatList(text, arguments);
}

template <class... Arguments>
    requires(std::convertible_to<const Arguments&, FormatArgument> && ...)
std::string Format(std::string_view text, const Arguments&... arguments) {
    const std::array<FormatArgument, sizeof...(Arguments)> list{FormatArgument(arguments)...};
    return FormatList(text, list);
}

}
