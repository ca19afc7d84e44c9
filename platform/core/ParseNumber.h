#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace Platform {

// The number that the whole text is: none for anything before or behind it, or one that does not fit.
// A base may follow for whole numbers.
template <class T>
std::optional<T> ParseNumber(std::string_view text, auto... base) {
    T number{};
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number, base...);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

}
