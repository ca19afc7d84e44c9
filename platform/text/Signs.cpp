#include "platform/text/Signs.h"

#include <algorithm>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "platform/text/BreakIterator.h"

namespace Platform {

namespace {

constexpr char32_t Joiner = 0x200d, EmojiSelector = 0xfe0f;

// The flags of some countries are a black one and its letters in these.
bool IsTag(char32_t character) { return character >= 0xe0020 && character <= 0xe007f; }

}

bool IsInsideSign(std::u16string_view text, int place) {
    if (place <= 0 || place >= int(text.size())) return false;
    thread_local const BreakIterator s_signs(UBRK_CHARACTER, "ja");
    return !ubrk_isBoundary(s_signs.In(text), place);
}

int PlaceBeside(std::u16string_view text, int place, int way) {
    do {
        place += way;
    } while (IsInsideSign(text, place));
    return std::clamp(place, 0, int(text.size()));
}

bool BelongsToEmoji(std::u16string_view text, char32_t character) {
    if (text.empty() || (character != Joiner && character != EmojiSelector && !IsTag(character)))
        return false;
    auto at = int32_t(text.size());
    char32_t last = 0;
    U16_PREV(text.data(), 0, at, last);
    const auto is = [last](UProperty property) { return u_hasBinaryProperty(UChar32(last), property); };
    // A digit, too, becomes one by the selector: as a key with its cap.
    if (character == EmojiSelector) return is(UCHAR_EMOJI);
    return is(UCHAR_EXTENDED_PICTOGRAPHIC) || is(UCHAR_EMOJI_MODIFIER) ||
           (character == Joiner ? last == EmojiSelector : IsTag(last));
}

}
