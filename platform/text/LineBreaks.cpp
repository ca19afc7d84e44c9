#include "platform/text/LineBreaks.h"

#include <memory>
#include <string>
#include <unicode/ubrk.h>

#include "platform/core/Error.h"

namespace Platform {

void FindLineBreaks(std::u16string_view text, std::vector<uint8_t>& mayBegin) {
    struct Close {
        void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
    };
    // Opening one takes milliseconds. "Strict" keeps small kana and long marks from the start of a line.
    thread_local const std::unique_ptr<UBreakIterator, Close> s_iterator([] {
        UErrorCode error = U_ZERO_ERROR;
        UBreakIterator* opened = ubrk_open(UBRK_LINE, "ja@lb=strict", nullptr, 0, &error);
        if (U_FAILURE(error)) throw Error(std::string("No line breaks: ") + u_errorName(error));
        return opened;
    }());

    mayBegin.assign(text.size() + 1, 0);
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(s_iterator.get(), text.data(), int32_t(text.size()), &error);
    for (int32_t at = ubrk_next(s_iterator.get()); at != UBRK_DONE; at = ubrk_next(s_iterator.get())) {
        mayBegin[size_t(at)] = 1;
    }
}

}
