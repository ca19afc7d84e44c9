#pragma once

#include "platform/core/VectorRules.h"

namespace Foundation::inline Utils::XMathf {

// Rises from 0 at `from` to 1 at `to`, and starts and ends at rest.
constexpr float SmootherStep(float from, float to, float t) {
    if (from == to) return t < to ? 0 : 1;
    const float x = Platform::Clamp((t - from) / (to - from), 0, 1);
    return x * x * x * (x * (6 * x - 15) + 10);
}

}
