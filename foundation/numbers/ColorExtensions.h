#pragma once

#include "platform/core/Color.h"

namespace Foundation::inline Extensions {

using namespace Platform;

// The same colour with this alpha, held between 0 and 1.
Color Alpha(const Color& color, float alpha);

// Brighter by this part of its lightness; a negative ratio changes nothing. Only with `hdr` may a channel go
// above 1.
Color Lighten(const Color& color, float ratio, bool hdr = false);

// Hue, saturation and lightness from 0 to 1.
struct HSL {
    float H = 0, S = 0, L = 0;
};

HSL RGBToHSL(const Color& color);
Color HSLToRGB(const HSL& hsl, bool hdr = false);

}
