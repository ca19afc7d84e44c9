/*
 * Writes each channel, clamped to its range, as two hexadecimal digits: 0.5 is rounded to 128 and
 * gives 80.
 */
#include "platform/core/Color.h"

#include <algorithm>
#include <cmath>

namespace Platform {

std::string Hex(const Color& color) {
    std::string text;
    for (int i = 0; i < 4; ++i) {
        const int level = int(std::lround(std::clamp(color[i], 0.0f, 1.0f) * 255));
        text += "0123456789ABCDEF"[level / 16];
        text += "0123456789ABCDEF"[level % 16];
    }
    return text;
}

}
