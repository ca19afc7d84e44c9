#include "platform/text/LineBreaks.h"

#include <memory>
#include <string>
#include <unicode/ubrk.h>

#include "platform/core/Error.h"

namespace Platform {

namespace {

struct Close {
    void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
};
using Breaks = std::unique_ptr<UBreakIterator, Close>;

Breaks Open(const char* rules) {
    UErrorCode error = U_ZERO_ERROR;
    Breaks opened(ubrk_open(UBRK_LINE, rules, nullptr, 0, &error));
    if (U_FAILURE(error)) throw Error(std::string("No line breaks: ") + u_errorName(error));
    return opened;
}

template <class Found>
void ForEach(UBreakIterator* breaks, std::u16string_view text, const Found& found) {
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(breaks, text.data(), int32_t(text.size()), &error);
    for (int32_t at = ubrk_next(breaks); at != UBRK_DONE; at = ubrk_next(breaks)) found(size_t(at));
}

bool IsKatakanaOrKanji(char16_t unit) { return unit >= u'ァ' && unit < 0xA000 && unit != u'・'; }

}

void FindLineStarts(std::u16string_view text, std::vector<LineStart>& starts) {
    // Opening them takes milliseconds. "Strict" keeps small kana and long marks from the start of a line.
    thread_local const Breaks s_characters = Open("ja@lb=strict"), s_phrases = Open("ja@lb=strict;lw=phrase");
    starts.assign(text.size() + 1, LineStart::Never);
    ForEach(s_characters.get(), text, [&](size_t at) { starts[at] = LineStart::InsidePhrase; });
    ForEach(s_phrases.get(), text, [&](size_t at) {
        // To the dictionary a compound such as ダメージ上限 is two.
        const bool isInCompound =
            at < text.size() && IsKatakanaOrKanji(text[at - 1]) && IsKatakanaOrKanji(text[at]);
        if (!isInCompound) starts[at] = LineStart::BeforePhrase;
    });
}

}
