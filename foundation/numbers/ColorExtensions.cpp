/*
 * Sets the alpha or lightness of colours and converts between RGB and HSL. Lighten goes to HSL and
 * back, then restores the alpha itself, since HSL carries none.
 */
#include "foundation/numbers/ColorExtensions.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

#include "platform/core/VectorRules.h"

namespace Foundation::inline Extensions {

Color Alpha(const Color& color, float alpha) { return {color.r, color.g, color.b, Clamp(alpha, 0, 1)}; }

Color Lighten(const Color& color, float ratio, bool hdr) {
    HSL hsl = RGBToHSL(color);
    hsl.L *= 1 + std::max(0.f, ratio);
    Color lighter = HSLToRGB(hsl, hdr);
    lighter.a = color.a;
    return lighter;
}

HSL RGBToHSL(const Color& color) {
    const float r = color.r, g = color.g, b = color.b;
    const float max = std::max({r, g, b}), min = std::min({r, g, b}), d = max - min;
    HSL hsl{0, 0, (max + min) / 2};
    // A grey has no hue, and leaving here keeps d from dividing by zero below.
    if (d == 0) return hsl;
    hsl.S = d / (hsl.L > 0.5f ? 2 - max - min : max + min);
    if (max == r) {
        // Adding 6 keeps the hue from going negative: (1, 0, 0.5) gives -0.5 + 6 = 5.5, which
        // becomes 0.917.
        hsl.H = (g - b) / d + (g < b ? 6 : 0);
    } else {
        hsl.H = max == g ? (b - r) / d + 2 : (r - g) / d + 4;
    }
    hsl.H /= 6;
    return hsl;
}

Color HSLToRGB(const HSL& hsl, bool hdr) {
    const float sextant = hsl.H * 6;
    const float c = (1 - std::abs(2 * hsl.L - 1)) * hsl.S;
    const float x = c * (1 - std::abs(std::fmod(sextant, 2.f) - 1));
    glm::vec3 rgb(0);
    if (hsl.S != 0) {
        const glm::vec3 bySextant[] = {{c, x, 0}, {x, c, 0}, {0, c, x}, {0, x, c}, {x, 0, c}, {c, 0, x}};
        // Hue 1 gives 6, which is held to the last row; x is 0 there, so it is red as for hue 0.
        rgb = bySextant[std::clamp(int(sextant), 0, 5)];
    }
    rgb += hsl.L - (hsl.S != 0 ? c / 2 : 0);
    return Color(hdr ? rgb : glm::clamp(rgb, 0.f, 1.f), 1);
}

}
