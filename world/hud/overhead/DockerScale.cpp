/*
 * Works out visibility, alpha, scale and offsets of a docker from the camera's depth and field of
 * view.
 */
#include "world/hud/overhead/DockerScale.h"

#include <algorithm>

namespace World {

namespace {

struct Span {
    float Near, Far;
    float At(float part) const { return Near + (Far - Near) * part; }
    float PartOf(float value) const { return (value - Near) / (Far - Near); }
};

constexpr float DisableDistance = 11, FadeDistance = 15, LeastAlpha = 0.5f;
constexpr Span MinMaxDistance{FadeDistance, 37}, MinMaxFieldOfView{24, 56}, MinMaxScale{0.85f, 1.5f};
constexpr Span UpperMinMaxYOffset{-0.2f, -1}, LowerMinMaxYOffset{-0.5f, 0.5f};

}

DockerScale DockerScale::At(float depth, float fieldOfView) {
    if (depth < DisableDistance) return {false, LeastAlpha, {}};
    // Depth 14 gives (14 - 11) / 4 = 0.75, while depth 12 would give 0.25 and is held at 0.5.
    if (depth < FadeDistance)
        return {true, std::max(Span{DisableDistance, FadeDistance}.PartOf(depth), LeastAlpha), {}};
    // The smallest part wins: depth 20 at 40 degrees compares 0.5 with 5 / 22 = 0.227, and the
    // scale becomes about 0.998.
    const float part = std::min({1.0f, MinMaxFieldOfView.PartOf(fieldOfView), MinMaxDistance.PartOf(depth)});
    return {true, 1, Size{MinMaxScale.At(part), UpperMinMaxYOffset.At(part), LowerMinMaxYOffset.At(part)}};
}

}
