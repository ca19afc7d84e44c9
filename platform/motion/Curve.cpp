/*
 * Evaluates authored keys at a time: curves by cubic pieces that follow the slopes at both ends,
 * gradients by straight mixing. Both blend the first key after the time with its left neighbour,
 * so keys must be sorted. Outside them the nearest value holds, unless a curve repeats.
 */
#include "platform/motion/Curve.h"

#include <algorithm>
#include <cmath>

#include "platform/core/VectorRules.h"

namespace Platform {

namespace {

template <class Key>
auto KeyAfter(const std::vector<Key>& keys, float time) {
    // A key exactly at this time counts as passed, so the span between both neighbours is never 0,
    // even where keys share a time.
    return std::upper_bound(keys.begin(), keys.end(), time,
                            [](float t, const Key& key) { return t < key.Time; });
}

}

float Curve::At(float time) const {
    if (Keys.empty()) return 0;
    const float first = Keys.front().Time, length = Keys.back().Time - first;
    if (Repeats && length > 0 && (time < first || time > first + length)) {
        // With keys from 1 to 3, time 6 becomes 1 + 5 - 2 * 2 = 2; time 0 also becomes 2, as floor
        // rounds down.
        time = first + (time - first) - length * std::floor((time - first) / length);
    }
    const auto right = KeyAfter(Keys, time);
    if (right == Keys.begin()) return Keys.front().Value;
    const auto left = right - 1;
    if (right == Keys.end()) return left->Value;

    const float span = right->Time - left->Time;
    const float t = (time - left->Time) / span;
    // An endless slope is a step.
    if (!std::isfinite(left->OutSlope) || !std::isfinite(right->InSlope)) return left->Value;
    const float t2 = t * t, t3 = t2 * t;
    // Slopes are per unit of time; the span scales them to t.
    return (2 * t3 - 3 * t2 + 1) * left->Value + (t3 - 2 * t2 + t) * span * left->OutSlope +
           (3 * t2 - 2 * t3) * right->Value + (t3 - t2) * span * right->InSlope;
}

float Curve::LastTime() const { return Keys.empty() ? 0 : Keys.back().Time; }

Color Gradient::At(float t) const {
    if (Keys.empty()) return Color(1);
    t = Clamp(t, 0.0f, 1.0f);
    const auto right = KeyAfter(Keys, t);
    if (right == Keys.begin()) return Keys.front().Value;
    const auto left = right - 1;
    if (right == Keys.end()) return left->Value;
    return Lerp(left->Value, right->Value, (t - left->Time) / (right->Time - left->Time));
}

}
