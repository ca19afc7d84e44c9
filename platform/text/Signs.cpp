#include "platform/text/Signs.h"

#include <algorithm>
#include <memory>
#include <string>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "platform/core/Error.h"

namespace Platform {

namespace {

constexpr char16_t Joiner = 0x200d, EmojiSelector = 0xfe0f;

struct Close {
    void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
};
using Breaks = std::unique_ptr<UBreakIterator, Close>;

Breaks Open() {
    UErrorCode error = U_ZERO_ERROR;
    Breaks opened(ubrk_open(UBRK_CHARACTER, "ja", nullptr, 0, &error));
    if (U_FAILURE(error)) throw Error(std::string("No breaks between signs: ") + u_errorName(error));
    return opened;
}

}

bool IsInsideSign(std::u16string_view text, int place) {
    if (place <= 0 || place >= int(text.size())) return false;
    thread_local const Breaks s_signs = Open();
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(s_signs.get(), text.data(), int32_t(text.size()), &error);
    return !ubrk_isBoundary(s_signs.get(), place);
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
