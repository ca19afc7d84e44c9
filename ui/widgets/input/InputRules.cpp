/*
 * Judges single characters against the text into which they are to go, and finds word starts and
 * split pairs for the caret. Validated first folds full-width forms and then hands the character
 * to the rule of its kind, which accepts, exchanges or refuses it. Nothing is stored between
 * calls, so the result depends on the arguments alone.
 */
#include "ui/widgets/input/InputRules.h"

#include <algorithm>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

namespace Tovanel::UI::Utility {

namespace {

constexpr std::u16string_view Separators = u" .,\t\r\n";
constexpr std::u16string_view EmailSpecials = u"!#$%&'*+-/=?^_`{|}~";

bool Has(std::u16string_view text, char16_t character) { return text.find(character) != text.npos; }
bool IsDigit(char16_t c) { return c >= '0' && c <= '9'; }
bool IsAlphanumeric(char16_t c) { return IsDigit(c) || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

// 0 outside the text.
char16_t At(std::u16string_view text, int index) {
    return index >= 0 && index < int(text.size()) ? text[size_t(index)] : 0;
}

bool FitsNumber(const InputPlace& place, char16_t character, bool isDecimal) {
    const bool selectsFromStart = place.Anchor == 0 || place.Focus == 0;
    const bool minusIsSelected = selectsFromStart && place.Anchor != place.Focus;
    // Nothing may go in front of a minus unless it is replaced too. In "-5" a 3 at the start is
    // refused with a bare caret, but accepted while the minus is selected.
    if (place.Position == 0 && place.Text.starts_with('-') && !minusIsSelected) return false;
    if (character == '.') return isDecimal && !Has(place.Text, '.');
    if (character == '-') return place.Position == 0 || selectsFromStart;
    return IsDigit(character);
}

char16_t InName(const InputPlace& place, char16_t character) {
    const char16_t before = At(place.Text, place.Position - 1), behind = At(place.Text, place.Position);
    const auto parts = [](char16_t c) { return c == ' ' || c == '\''; };
    if (u_isalpha(character)) {
        // Typing "mcDONALD" gives "Mcdonald". After an apostrophe either case is kept, so both
        // "O'neil" and "O'Neil" can be typed.
        if (u_islower(character) && (place.Position == 0 || before == ' '))
            return char16_t(u_toupper(character));
        if (u_isupper(character) && place.Position > 0 && !parts(before))
            return char16_t(u_tolower(character));
        return character;
    }
    const bool isSecondApostrophe = character == '\'' && Has(place.Text, '\'');
    // A space or apostrophe may not touch another one. The ends of the text read as 0 and do not
    // count as one.
    return parts(character) && !isSecondApostrophe && !parts(before) && !parts(behind) ? character : 0;
}

bool FitsAddress(const InputPlace& place, char16_t character) {
    if (character == '@') return !Has(place.Text, '@');
    if (character != '.') return IsAlphanumeric(character) || Has(EmailSpecials, character);
    // An index past the end looks at the last character instead, so a second dot at the end of
    // "a." is refused. In an empty text it reads 0.
    const auto isDot = [&](int index) {
        return At(place.Text, std::min(index, int(place.Text.size()) - 1)) == '.';
    };
    return !isDot(place.Position) && !isDot(place.Position + 1);
}

}

char16_t Validated(CharacterValidation validation, const InputPlace& place, char16_t character) {
    using enum CharacterValidation;
    // Japanese input methods type letters and digits in full width.
    if (character >= 0xff01 && character <= 0xff5e) character = char16_t(character - 0xfee0);
    switch (validation) {
        case Integer:
        case Decimal:
            return FitsNumber(place, character, validation == Decimal) ? character : 0;
        case Alphanumeric:
            return IsAlphanumeric(character) ? character : 0;
        case Name:
            return InName(place, character);
        case EmailAddress:
            return FitsAddress(place, character) ? character : 0;
        default:
            return character;
    }
}

int NextWordStart(std::u16string_view text, int from) {
    // In "ab cd" from 0 the separator at 2 is found and the result is 3. Without a further
    // separator it is the end of the text.
    const size_t separator = text.find_first_of(Separators, size_t(from) + 1);
    return int(separator == text.npos ? text.size() : separator + 1);
}

int PreviousWordStart(std::u16string_view text, int from) {
    // Begins two back to skip the separator right before the caret: in "ab cd" 5 leads to 3, and 3
    // leads to 0. Below 2 the subtraction would wrap around.
    const size_t separator = from < 2 ? text.npos : text.find_last_of(Separators, size_t(from) - 2);
    return separator == text.npos ? 0 : int(separator) + 1;
}

bool SplitsPair(std::u16string_view text, int position) {
    // False at both ends of the text, where At gives 0.
    return U16_IS_LEAD(At(text, position - 1)) && U16_IS_TRAIL(At(text, position));
}

}
