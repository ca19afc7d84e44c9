#include "server/people/Words.h"

#include <algorithm>
#include <unicode/uchar.h>

#include "platform/text/BreakIterator.h"
#include "server/content/Menus.h"

namespace Server {

SystemWordCheckResultCode CheckWords(const Menus& menus, const std::string& name) {
    using enum SystemWordCheckResultCode;
    if (Platform::IsBlank(name)) return WhiteSpace;
    // Names are shown in texts that know marks in angle brackets, and have no emoji. A name with what nobody
    // sees would look like another's, and eight dashes of three squares each lie across everybody's picture.
    const auto isIllegal = [](char16_t c) {
        const bool beginsEmoji = c >= 0xD83C && c <= 0xD83E, beginsTag = c == 0xDB40;
        return c < 0x20 || c == 0x7F || c == u'<' || c == u'>' || c == 0xFFFD || beginsEmoji || beginsTag ||
               c == 0x2E3A || c == 0x2E3B || u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    };
    if (std::ranges::any_of(Platform::ToUtf16(name), isIllegal)) return IllegalCharacters;
    return Masked(menus, name) == name ? Ok : NgWord;
}

std::string PlainName(std::string name) {
    constexpr std::string_view emojiSelector = "\uFE0F", keycap = "\u20E3";
    for (const std::string_view mark : {emojiSelector, keycap}) {
        for (size_t at = 0; (at = name.find(mark, at)) != std::string::npos;) name.erase(at, mark.size());
    }
    return name;
}

CharacterMakeResultCode CheckCharacterName(const Menus& menus, std::string& name) {
    constexpr int longest = 8;
    const auto result = CheckName<CharacterMakeResultCode>(menus, name, longest);
    const bool isRefused = result == CharacterMakeResultCode::Success && Platform::HasBlank(name);
    return isRefused ? CharacterMakeResultCode::NgWordName : result;
}

std::string Masked(const Menus& menus, std::string text) {
    thread_local const Platform::BreakIterator s_words(UBRK_WORD, "ja");
    // The dictionary finds ばか in やばかった too, and an あ before ほんと. No rude word goes on like these.
    constexpr std::u16string_view harmlessEnds[] = {u"った", u"れた", u"んと"};
    const std::u16string said = Platform::ToUtf16(text);
    std::u16string masked = said;
    UBreakIterator* const words = s_words.In(said);
    for (const std::string& word : menus.NgWords) {
        const std::u16string listed = Platform::ToUtf16(word);
        for (size_t at = 0; (at = said.find(listed, at)) != std::u16string::npos; ++at) {
            const size_t end = at + listed.size();
            // No ばか is said with "はじめたばかり", nor あほ with "じゃあほかの".
            const bool isWord = ubrk_isBoundary(words, int32_t(at)) &&
                                ubrk_following(words, int32_t(at)) <= int32_t(end) &&
                                std::ranges::none_of(harmlessEnds, [&](std::u16string_view harmless) {
                                    return said.compare(end, harmless.size(), harmless) == 0;
                                });
            if (isWord) masked.replace(at, listed.size(), listed.size(), u'*');
        }
    }
    return Platform::ToUtf8(masked);
}

}
