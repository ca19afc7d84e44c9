#include "platform/core/Text.h"

#include <algorithm>
#include <memory>
#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include "platform/core/Log.h"

namespace Platform {

namespace {

// Takes one character off the front; broken bytes count as one replacement character each.
UChar32 TakeCharacter(std::string_view& text) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = int32_t(std::min<size_t>(text.size(), U8_MAX_LENGTH));
    int32_t taken = 0;
    UChar32 character;
    U8_NEXT_OR_FFFD(bytes, taken, length, character);
    text.remove_prefix(size_t(taken));
    return character;
}

std::unique_ptr<icu::Collator> MakeCollator() {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getJapanese(), error));
    if (U_SUCCESS(error)) return collator;
    Log::Error(std::string("Names are sorted by their bytes, as the order of the language is missing: ") +
               u_errorName(error));
    return nullptr;
}

}

int Utf16Length(std::string_view text) {
    int units = 0;
    while (!text.empty()) units += U16_LENGTH(TakeCharacter(text));
    return units;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    while (!text.empty()) {
        const UChar32 character = TakeCharacter(text);
        if (character > 0xffff) units += U16_LEAD(character);
        units += character > 0xffff ? U16_TRAIL(character) : char16_t(character);
    }
    return units;
}

std::string ToUtf8(std::u16string_view text) {
    std::string bytes;
    bytes.reserve(text.size() * 3);
    for (size_t i = 0; i < text.size();) {
        UChar32 character;
        U16_NEXT_OR_FFFD(text.data(), i, text.size(), character);
        char taken[U8_MAX_LENGTH];
        int32_t length = 0;
        U8_APPEND_UNSAFE(taken, length, character);
        bytes.append(taken, size_t(length));
    }
    return bytes;
}

std::string_view CutUtf16(std::string_view text, int units) {
    std::string_view rest = text;
    while (!rest.empty()) {
        std::string_view next = rest;
        units -= U16_LENGTH(TakeCharacter(next));
        if (units < 0) break;
        rest = next;
    }
    return text.substr(0, text.size() - rest.size());
}

// Joiners and the like show nothing either.
bool IsBlank(std::string_view text) {
    while (!text.empty()) {
        const UChar32 character = TakeCharacter(text);
        if (!u_isUWhiteSpace(character) &&
            !u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
            return false;
    }
    return true;
}

bool HasBlank(std::string_view text) {
    while (!text.empty()) {
        if (u_isUWhiteSpace(TakeCharacter(text))) return true;
    }
    return false;
}

int CompareNames(std::string_view a, std::string_view b) {
    static const std::unique_ptr<icu::Collator> collator = MakeCollator();
    if (!collator) return a.compare(b);
    UErrorCode error = U_ZERO_ERROR;
    return collator->compareUTF8({a.data(), int32_t(a.size())}, {b.data(), int32_t(b.size())}, error);
}

}
