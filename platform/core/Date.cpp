/*
 * Writes and reads dates by the same patterns. Both directions let TakePiece cut the pattern into
 * literals and parts of the time; FormatDate appends each piece, while ParseDate takes it off the
 * front of the text and checks the whole date at the end.
 */
#include "platform/core/Date.h"

#include <algorithm>
#include <charconv>
#include <chrono>

namespace Platform {

namespace {

// Literal text, or a part of the time with the least number of digits that it is written with.
struct Piece {
    std::string_view literal;
    int CalendarTime::* part = nullptr;
    int digits = 0;
};

constexpr struct {
    std::string_view letters;
    int CalendarTime::* part;
} Parts[] = {
    {"yyyy", &CalendarTime::Year}, {"yy", &CalendarTime::Year},   {"MM", &CalendarTime::Month},
    {"M", &CalendarTime::Month},   {"dd", &CalendarTime::Day},    {"d", &CalendarTime::Day},
    {"HH", &CalendarTime::Hour},   {"H", &CalendarTime::Hour},    {"mm", &CalendarTime::Minute},
    {"m", &CalendarTime::Minute},  {"ss", &CalendarTime::Second}, {"s", &CalendarTime::Second},
};

// Needs a pattern that is not empty, and takes at least one character off it, so the loops of its
// callers end. A quote that is never closed stands for itself.
Piece TakePiece(std::string_view& pattern) {
    const char first = pattern[0];
    size_t length = 1, skipped = 0, closing = 0;
    if (first == '\\' && pattern.size() > 1) {
        length = skipped = 1;
    } else if ((first == '\'' || first == '"') && pattern.find(first, 1) != std::string_view::npos) {
        skipped = closing = 1;
        length = pattern.find(first, 1) - 1;
    } else {
        // The whole run of a letter must match: "MM" is the month, but "MMM" is literal text.
        length = std::min(pattern.find_first_not_of(first), pattern.size());
        for (const auto& [letters, part] : Parts) {
            if (pattern.substr(0, length) != letters) continue;
            pattern.remove_prefix(length);
            return {{}, part, int(length)};
        }
    }
    const Piece piece{pattern.substr(skipped, length)};
    pattern.remove_prefix(skipped + length + closing);
    return piece;
}

}

std::string FormatDate(std::string_view pattern, const CalendarTime& time) {
    std::string text;
    while (!pattern.empty()) {
        const Piece piece = TakePiece(pattern);
        text += piece.literal;
        if (!piece.part) continue;
        const bool shortYear = piece.part == &CalendarTime::Year && piece.digits == 2;
        const std::string number = std::to_string(shortYear ? time.Year % 100 : time.*piece.part);
        // Pads but never cuts: day 5 becomes "05" under "dd", and 15 stays "15" under "d".
        text.append(size_t(std::max(0, piece.digits - int(number.size()))), '0');
        text += number;
    }
    return text;
}

std::optional<CalendarTime> ParseDate(std::string_view pattern, std::string_view text) {
    CalendarTime time;
    while (!pattern.empty()) {
        const Piece piece = TakePiece(pattern);
        if (!piece.part) {
            if (!text.starts_with(piece.literal)) return std::nullopt;
            text.remove_prefix(piece.literal.size());
            continue;
        }
        int& part = time.*piece.part;
        // A single letter reads up to two digits, a longer part no more than its own length, so
        // "yyyyMMdd" can split "20240315" without separators.
        const size_t most = std::min(text.size(), size_t(std::max(piece.digits, 2)));
        // Unsigned, so that a minus sign is not read as part of a number.
        unsigned value = 0;
        const auto end = std::from_chars(text.data(), text.data() + most, value).ptr;
        const int taken = int(end - text.data());
        // "MM" needs both digits and refuses "3/", which "M" would read as 3.
        if (taken == 0 || taken < piece.digits) return std::nullopt;
        part = int(value);
        // Two digits always mean this century: "24" is 2024.
        if (piece.part == &CalendarTime::Year && piece.digits == 2) part += 2000;
        text.remove_prefix(size_t(taken));
    }
    using namespace std::chrono;
    // Parts that the pattern lacks keep their defaults, so a pattern with only a time still has a
    // valid date.
    const year_month_day date{year(time.Year), month(unsigned(time.Month)), day(unsigned(time.Day))};
    // Text left over fails too. The calendar accepts a year 0, hence the check of its own.
    if (!text.empty() || time.Year < 1 || !date.ok()) return std::nullopt;
    if (time.Hour > 23 || time.Minute > 59 || time.Second > 59) return std::nullopt;
    // Worked out from the date, since no pattern can name it.
    time.Weekday = int(weekday(sys_days(date)).c_encoding());
    return time;
}

}
