#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Platform {

// Whether a line may begin here: by the Japanese rules anywhere in a word, at its best before a phrase.
enum class LineStart : uint8_t { Never, InsidePhrase, BeforePhrase };

// One for each unit of the text and one for the end.
void FindLineStarts(std::u16string_view text, std::vector<LineStart>& starts);

}
