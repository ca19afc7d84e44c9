#pragma once

#include <string_view>

#include "platform/core/Enum.h"

// What may be typed into a field. Characters are 16-bit units.
namespace Tovanel::UI::Utility {

ENUM(CharacterValidation, (None, 0), (Integer, 1), (Decimal, 2), (Alphanumeric, 3), (Name, 4),
     (EmailAddress, 5));

// Where a character is to go, and the two ends of the selection.
struct InputPlace {
    std::u16string_view Text;
    int Position = 0;
    int Anchor = 0, Focus = 0;
};

// The character to insert, which may be another one; 0 refuses it.
char16_t Validated(CharacterValidation validation, const InputPlace& place, char16_t character);

int NextWordStart(std::u16string_view text, int from);
int PreviousWordStart(std::u16string_view text, int from);

// Whether the position lies between the two halves of one character.
bool SplitsPair(std::u16string_view text, int position);

}
