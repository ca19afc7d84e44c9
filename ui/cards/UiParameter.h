/*
 * Gathers shared constants, grouped by the part of the interface that uses them. The colours are
 * written in bytes and turned into fractions while compiling.
 */
#pragma once

#include <cstdint>

#include "platform/core/Color.h"

// Colours and limits that several screens share.
namespace Tovanel::UI::UiParameter {

// Each channel is divided by 255, so 107 becomes about 0.42, and the colour is opaque throughout.
// The parameters are floats because a division of integers would give 0 for any value below 255.
constexpr Platform::Color FromBytes(float red, float green, float blue) {
    return {red / 255, green / 255, blue / 255, 1};
}

namespace Card {
inline constexpr Platform::Color NormalIconColor = FromBytes(255, 255, 255);
// For a card that the player has yet to find.
inline constexpr Platform::Color UnkwonIconColor = FromBytes(18, 18, 18);
}

namespace Cook::Amount {
inline constexpr Platform::Color NormalFontOutlineColor = FromBytes(72, 40, 13);
inline constexpr Platform::Color AlertFontOutlineColor = FromBytes(255, 0, 0);
}

namespace Cook::Recipe {
inline constexpr int32_t SlotValidIndexMin = 1, SlotValidIndexMax = 5;
}

namespace EditBox {
inline constexpr Platform::Color EditableColor = FromBytes(107, 69, 38);
inline constexpr Platform::Color UneditableColor = FromBytes(252, 243, 206);
}

namespace ModalWindow {
inline constexpr float MaxHeight = 1568;
}

}
