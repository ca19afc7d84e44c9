#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unicode/ubrk.h>

#include "platform/core/Error.h"

namespace Platform {

// Finds the places of one kind in a text. Opening one takes milliseconds.
class BreakIterator {
  public:
    BreakIterator(UBreakIteratorType kind, const char* rules) {
        UErrorCode error = U_ZERO_ERROR;
        _breaks.reset(ubrk_open(kind, rules, nullptr, 0, &error));
        if (U_FAILURE(error)) throw Error(std::string("No breaks: ") + u_errorName(error));
    }

    // The text must outlive what is asked of it.
    UBreakIterator* In(std::u16string_view text) const {
        UErrorCode error = U_ZERO_ERROR;
        ubrk_setText(_breaks.get(), text.data(), int32_t(text.size()), &error);
        return _breaks.get();
    }

  private:
    struct Close {
        void operator()(UBreakIterator* breaks) const { ubrk_close(breaks); }
    };
    std::unique_ptr<UBreakIterator, Close> _breaks;
};

}
