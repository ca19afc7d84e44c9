/*
 * Fills numbered placeholders in a text and writes numbers by short patterns. The scanner copies
 * plain text, splits what stands between braces into an index and a pattern, and asks that
 * argument for its text. Integers and reals both become a row of decimal digits with the position
 * of the point, so that one routine can round, group and trim them. A pattern that can't be read
 * gives no value, and the scanner then leaves the placeholder as it was written.
 */
#include "platform/core/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Platform {

namespace {

constexpr std::string_view DefaultDate = "yyyy/MM/dd HH:mm:ss";

// The defaults serve the empty pattern: at least one whole digit, and decimals only as far as the
// number has them.
struct NumberPattern {
    size_t whole = 1;              // least digits before the point
    size_t least = 0, most = 400;  // digits after it
    bool grouped = false;
};

std::optional<NumberPattern> ReadNumberPattern(std::string_view text) {
    if (text.empty()) return NumberPattern();
    NumberPattern pattern;
    if (std::string_view("DdFfNn").find(text[0]) != std::string_view::npos) {
        const bool whole = text[0] == 'D' || text[0] == 'd';
        // The count when the letter stands alone: F writes 1.5 as 1.50, D writes 7 as 7.
        size_t digits = whole ? 1 : 2;
        const char* end = text.data() + text.size();
        // Parsing has to reach the end, so F1x is no pattern.
        if (text.size() > 1 && std::from_chars(text.data() + 1, end, digits).ptr != end) return std::nullopt;
        if (digits > 99) return std::nullopt;
        pattern.grouped = text[0] == 'N' || text[0] == 'n';
        if (whole) {
            pattern.whole = digits;
            pattern.most = 0;
        } else {
            pattern.least = pattern.most = digits;
        }
        return pattern;
    }
    if (text.find_first_not_of("0#,.") != std::string_view::npos) return std::nullopt;
    const size_t point = std::min(text.find('.'), text.size());
    const std::string_view before = text.substr(0, point), after = text.substr(point);
    pattern.grouped = before.find(',') != std::string_view::npos;
    pattern.whole = size_t(std::ranges::count(before, '0'));
    // The picture #,0.0# gives grouping, one whole digit, at least one decimal and at most two:
    // 1234.5 becomes 1,234.5.
    pattern.least = size_t(std::ranges::count(after, '0'));
    pattern.most = pattern.least + size_t(std::ranges::count(after, '#'));
    return pattern;
}

// An amount as its decimal digits, the first `point` of them before the decimal point.
struct Decimal {
    bool negative = false;
    std::string digits;
    // May be zero or negative: 0.05 has point -1, as one zero stands between the decimal point and
    // the 5.
    int point = 0;
};

Decimal ToDecimal(uint64_t amount, bool negative) {
    Decimal number{negative, std::to_string(amount), 0};
    number.point = int(number.digits.size());
    return number;
}

template <class Real>
Decimal ToDecimal(Real value, int precision) {
    // Precision counts all significant digits: with 7, the value 1234.5 is written as
    // 1.234500e+03, which gives the digits 1234500 and, one above the exponent, point 4.
    char text[32];
    const auto end =
        std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific, precision - 1)
            .ptr;
    const char* exponent = std::find(text, end, 'e');
    Decimal number{std::signbit(value), {text[0]}, 0};
    number.digits += std::string_view(text + 2, exponent);
    // from_chars takes no plus sign.
    std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, number.point);
    ++number.point;
    return number;
}

// Works on the decimal digits, a half going up in size: 2.5 without decimals becomes 3. A carry
// runs through nines and may add a digit in front: 9.96 to one decimal keeps 99, turns it into 100
// and moves the point from 1 to 2, which is 10.0.
void RoundAwayFromZero(Decimal& number, size_t decimals) {
    const int64_t kept = number.point + int64_t(decimals);
    if (kept >= int64_t(number.digits.size())) return;
    // Nothing may be left to keep: 0.06 to one decimal has kept 0 and still rounds up to 0.1,
    // while 0.004 has kept -1 and becomes zero.
    const bool up = kept >= 0 && number.digits[size_t(kept)] >= '5';
    number.digits.resize(size_t(std::max<int64_t>(kept, 0)));
    if (!up) return;
    size_t i = number.digits.size();
    while (i > 0 && number.digits[i - 1] == '9') number.digits[--i] = '0';
    if (i > 0) {
        ++number.digits[i - 1];
    } else {
        number.digits.insert(0, 1, '1');
        ++number.point;
    }
}

std::string Write(Decimal number, const NumberPattern& pattern) {
    RoundAwayFromZero(number, pattern.most);
    // Places outside the digits read as zeros, which pads on both sides: 7 with D3 asks for places
    // -2, -1 and 0 and gives 007.
    const auto digit = [&](int64_t place) {
        return place >= 0 && place < int64_t(number.digits.size()) ? number.digits[size_t(place)] : '0';
    };
    std::string text;
    // Has to follow the rounding: -0.04 to one decimal is 0.0, without a minus.
    if (number.negative && number.digits.find_first_not_of('0') != std::string::npos) text = "-";
    // Zero is the digit 0 with point 1. It doesn't count as a whole digit, so only zeros in the
    // pattern make it appear there.
    const bool hasWhole = number.point > 0 && digit(0) != '0';
    const int64_t whole = std::max<int64_t>(hasWhole ? number.point : 0, int64_t(pattern.whole));
    for (int64_t left = whole; left > 0; --left) {
        text += digit(number.point - left);
        // Counts from the point, so 1234567 gets its commas with 7 and 4 digits left: 1,234,567.
        if (pattern.grouped && left > 1 && left % 3 == 1) text += ',';
    }
    const int64_t used =
        std::min<int64_t>(int64_t(pattern.most), int64_t(number.digits.size()) - number.point);
    std::string decimals;
    for (int64_t i = 0; i < std::max<int64_t>(used, int64_t(pattern.least)); ++i) {
        decimals += digit(number.point + i);
    }
    while (decimals.size() > pattern.least && decimals.back() == '0') decimals.pop_back();
    return decimals.empty() ? text : text + "." + decimals;
}

template <class Real>
std::string WriteReal(Real value, int precision, const NumberPattern& pattern) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    return Write(ToDecimal(value, precision), pattern);
}

// The number of the argument and its pattern, from what stands between the braces.
struct Placeholder {
    size_t index;
    std::string_view pattern;
};

std::optional<Placeholder> ReadPlaceholder(std::string_view inside) {
    Placeholder placeholder{};
    const char* end = inside.data() + inside.size();
    const auto [rest, error] = std::from_chars(inside.data(), end, placeholder.index);
    // The number must come first, without a space: { 0} is no placeholder.
    if (error != std::errc()) return std::nullopt;
    if (rest != end) {
        if (*rest != ':') return std::nullopt;
        placeholder.pattern = {rest + 1, size_t(end - rest - 1)};
    }
    return placeholder;
}

}

std::optional<std::string> FormatArgument::Text(std::string_view pattern) const {
    // Nothing, text and flags are written the same whatever the pattern says.
    if (std::holds_alternative<std::monostate>(_value)) return "";
    if (const auto* text = std::get_if<std::string>(&_value)) return *text;
    if (const auto* flag = std::get_if<bool>(&_value)) return *flag ? "True" : "False";
    if (const auto* time = std::get_if<CalendarTime>(&_value)) {
        return FormatDate(pattern.empty() ? DefaultDate : pattern, *time);
    }
    const std::optional<NumberPattern> shape = ReadNumberPattern(pattern);
    if (!shape) return std::nullopt;
    if (const auto* real = std::get_if<float>(&_value)) return WriteReal(*real, 7, *shape);
    // Fifteen digits drop the noise of binary fractions: 0.1 + 0.2 is written as 0.3. A float gets
    // seven for the same effect.
    if (const auto* real = std::get_if<double>(&_value)) return WriteReal(*real, 15, *shape);
    if (const auto* amount = std::get_if<uint64_t>(&_value)) return Write(ToDecimal(*amount, false), *shape);
    const int64_t number = std::get<int64_t>(_value);
    // Subtracting as unsigned gives the size of the smallest int64_t too, which has no positive
    // counterpart in that type.
    return Write(ToDecimal(number < 0 ? 0 - uint64_t(number) : uint64_t(number), number < 0), *shape);
}

std::string FormatList(std::string_view text, std::span<const FormatArgument> arguments) {
    std::string result;
    const auto copy = [&](size_t length) {
        result += text.substr(0, length);
        // The length is npos when no brace is left, and then the rest is taken.
        text.remove_prefix(std::min(length, text.size()));
    };
    while (!text.empty()) {
        copy(text.find_first_of("{}"));
        if (text.starts_with("{{") || text.starts_with("}}")) {
            text.remove_prefix(1);
            copy(1);
            continue;
        }
        const size_t end = text.find('}');
        if (!text.starts_with('{') || end == std::string_view::npos) {
            copy(1);
            continue;
        }
        const std::optional<Placeholder> placeholder = ReadPlaceholder(text.substr(1, end - 1));
        if (!placeholder) {
            // Copies the brace alone, so that a placeholder further on is still found: in {x{0}
            // the {0} is filled.
            copy(1);
            continue;
        }
        std::optional<std::string> filled;
        if (placeholder->index < arguments.size()) {
            filled = arguments[placeholder->index].Text(placeholder->pattern);
        }
        if (filled) {
            result += *filled;
            text.remove_prefix(end + 1);
        } else {
            // Copies the placeholder with both braces, so {5} stays {5} when there are two
            // arguments.
            copy(end + 1);
        }
    }
    return result;
}

}
