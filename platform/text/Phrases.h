#pragma once

#include <array>
#include <string_view>

namespace Platform {

// How much certain units in this place, seen from a gap in a Japanese text, speak for the beginning of a
// phrase there: each with its weight, as "。7331 の4438".
struct PhraseSign {
    int From;
    int Length;
    std::u16string_view Weights;
};
extern const std::array<PhraseSign, 13> PhraseSigns;

// Whether a phrase begins here: a word with all that leans on it.
bool BeginsPhrase(std::u16string_view text, size_t at);

}
