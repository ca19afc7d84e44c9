/*
 * Compares two UTF-8 texts with ICU's Japanese collator, which is opened at the first call and
 * then kept; if it can't be opened, plain byte order decides.
 */
#include "platform/text/Collation.h"

#include <unicode/ucol.h>

namespace Platform {

int Collate(std::string_view a, std::string_view b) {
    static const icu::LocalUCollatorPointer s_collator = [] {
        UErrorCode status = U_ZERO_ERROR;
        return icu::LocalUCollatorPointer(ucol_open("ja", &status));
    }();
    if (!s_collator.isValid()) return a < b ? -1 : b < a;
    UErrorCode status = U_ZERO_ERROR;
    return ucol_strcollUTF8(s_collator.getAlias(), a.data(), int32_t(a.size()), b.data(), int32_t(b.size()),
                            &status);
}

}
