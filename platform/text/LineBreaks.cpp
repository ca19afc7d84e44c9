#include "platform/text/LineBreaks.h"

#include <memory>
#include <string>
#include <unicode/ubrk.h>

#include "platform/core/Error.h"
#include "platform/text/Phrases.h"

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

bool Parts(char16_t unit) {
    return std::u16string_view(u" \u3000\t/").find(unit) != std::u16string_view::npos;
}

}

void FindLineStarts(std::u16string_view text, std::vector<LineStart>& starts) {
    // Opening them takes milliseconds. "Strict" keeps small kana and long marks from the start of a line.
    thread_local const Breaks s_characters = Open("ja@lb=strict"), s_phrases = Open("ja@lb=strict;lw=phrase");
    starts.assign(text.size() + 1, LineStart::Never);
    ForEach(s_characters.get(), text, [&](size_t at) { starts[at] = LineStart::InsidePhrase; });
    // The dictionary cuts words written in kana, and the weights others: both together hardly ever do.
    ForEach(s_phrases.get(), text, [&](size_t at) {
        if (at == text.size() || Parts(text[at - 1]) || BeginsPhrase(text, at))
            starts[at] = LineStart::BeforePhrase;
    });
}

}
