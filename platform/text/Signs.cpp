#include "platform/text/Signs.h"

#include <algorithm>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "platform/text/BreakIterator.h"

namespace Platform {

namespace {

constexpr char16_t Joiner = 0x200d, EmojiSelector = 0xfe0f;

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

bool BelongsToEmoji(std::u16string_view text, char16_t character) {
    if (text.empty() || (character != Joiner && character != EmojiSelector)) return false;
    auto at = int32_t(text.size());
    UChar32 last = 0;
    U16_PREV(text.data(), 0, at, last);
    return last == EmojiSelector || u_hasBinaryProperty(last, UCHAR_EXTENDED_PICTOGRAPHIC) ||
           u_hasBinaryProperty(last, UCHAR_EMOJI_MODIFIER);
}

}
