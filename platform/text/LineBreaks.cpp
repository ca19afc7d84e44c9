#include "platform/text/LineBreaks.h"

#include "platform/text/BreakIterator.h"
#include "platform/text/Phrases.h"

namespace Platform {

namespace {

template <class Found>
void ForEach(const BreakIterator& kind, std::u16string_view text, const Found& found) {
    UBreakIterator* const breaks = kind.In(text);
    for (int32_t at = ubrk_next(breaks); at != UBRK_DONE; at = ubrk_next(breaks)) found(size_t(at));
}

bool Parts(char16_t unit) {
    return std::u16string_view(u" \u3000\t/").find(unit) != std::u16string_view::npos;
}

}

void FindLineStarts(std::u16string_view text, std::vector<LineStart>& starts) {
    // "Strict" keeps small kana and long marks from the start of a line.
    thread_local const BreakIterator s_characters(UBRK_LINE, "ja@lb=strict"),
        s_phrases(UBRK_LINE, "ja@lb=strict;lw=phrase");
    starts.assign(text.size() + 1, LineStart::Never);
    ForEach(s_characters, text, [&](size_t at) { starts[at] = LineStart::InsidePhrase; });
    // The dictionary cuts words written in kana, and the weights others: both together hardly ever do.
    ForEach(s_phrases, text, [&](size_t at) {
        if (at == text.size() || Parts(text[at - 1]) || BeginsPhrase(text, at))
            starts[at] = LineStart::BeforePhrase;
    });
}

}
