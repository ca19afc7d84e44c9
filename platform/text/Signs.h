#pragma once

#include <string_view>

// Signs as people see them: an emoji of several characters is one, and so is a letter with its marks. Places
// count 16-bit units.
namespace Platform {

bool IsInsideSign(std::u16string_view text, int place);

// The next place behind (1) or before (-1) this one that is inside no sign, or an end of the text.
int PlaceBeside(std::u16string_view text, int place, int way);

// Whether the character only joins or alters the emoji with which the text ends. Alone it shows nothing.
bool BelongsToEmoji(std::u16string_view text, char32_t character);

}
