#pragma once

#include <string_view>

namespace Platform {

// -1, 0 or 1, in the order of a Japanese dictionary: hiragana and katakana stand together.
int Collate(std::string_view a, std::string_view b);

}
