#pragma once

#include <string_view>
#include <vector>

namespace Platform {

// Where a line may begin, by the Japanese rules: one flag for each unit and one for the end.
void FindLineBreaks(std::u16string_view text, std::vector<uint8_t>& mayBegin);

}
