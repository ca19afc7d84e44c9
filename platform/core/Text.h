#pragma once

#include <string>
#include <string_view>

// Text is UTF-8. The limits that players meet count 16-bit units.
namespace Platform {

int Utf16Length(std::string_view text);

// What is damaged becomes the replacement character.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// The longest beginning with at most `units` units; a character is never split.
std::string_view CutUtf16(std::string_view text, int units);

// Nothing but white space, or any; the wide one of Japanese is included.
bool IsBlank(std::string_view text);
bool HasBlank(std::string_view text);

// Below, above or equal to 0, in the order of a Japanese dictionary.
int CompareNames(std::string_view a, std::string_view b);

}
