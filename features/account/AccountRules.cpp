/*
 * Judges typed text by its form alone: an e-mail address by its shape and a birth month by its
 * range. IsDomain takes characters off its own view through TakeCharacter until none is left or
 * one does not fit.
 */
#include "features/account/AccountRules.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "platform/core/ParseNumber.h"
#include "platform/core/Text.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t FirstBirthYear = 1900;

// Below 0 for bytes that are no character.
UChar32 TakeCharacter(std::string_view& text) {
    int32_t length = 0;
    UChar32 character = 0;
    // Moves on by at least one byte even where the bytes are damaged, so the loop in IsDomain
    // comes to an end. The text must not be empty.
    U8_NEXT(text.data(), length, int32_t(std::min<size_t>(text.size(), U8_MAX_LENGTH)), character);
    text.remove_prefix(size_t(length));
    return character;
}

// Letters, nonspacing marks, decimal digits and connectors such as the underscore, of any script.
bool IsOfAWord(UChar32 character) {
    return character >= 0 &&
           U_GET_GC_MASK(character) & (U_GC_L_MASK | U_GC_MN_MASK | U_GC_ND_MASK | U_GC_PC_MASK);
}

bool IsDomain(std::string_view text) {
    bool hasDot = false, isInWord = false;
    while (!text.empty()) {
        const UChar32 character = TakeCharacter(text);
        const bool joins = character == '.' || character == '-';
        // A dot or dash needs a word character right before it: a.b-c.de passes, while .a and a..b
        // fail.
        if (joins ? !isInWord : !IsOfAWord(character)) return false;
        hasDot |= character == '.';
        isInWord = !joins;
    }
    // Refuses a domain that ends in a dot or dash, too.
    return hasDot && isInWord;
}

}

bool IsEmailAddress(std::string_view text) {
    const size_t at = text.rfind('@');
    if (at == text.npos || at == 0) return false;
    return !Platform::HasBlank(text.substr(0, at)) && IsDomain(text.substr(at + 1));
}

std::optional<BirthMonth> ReadBirthMonth(std::string_view yearText, std::string_view monthText,
                                         const Platform::CalendarTime& today) {
    const auto year = Platform::ParseNumber<int32_t>(yearText),
               month = Platform::ParseNumber<int32_t>(monthText);
    if (!year || !month || *year < FirstBirthYear || *month < 1 || *month > 12) return std::nullopt;
    // Pairs compare the year first and the month only on a tie, so the current month still passes.
    if (std::pair(*year, *month) > std::pair(today.Year, today.Month)) return std::nullopt;
    return BirthMonth{*year, *month};
}

}
