#pragma once

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "platform/core/Rect.h"

namespace Platform {

// A rectangle with round corners. A radius too large for it makes a pill.
struct RoundRect {
    Rect Area;
    float Radius = 0;

    float FittingRadius() const { return std::min({Radius, Area.Width / 2, Area.Height / 2}); }

    // How far the point is from the outline; negative inside.
    float Outside(const glm::vec2& point) const {
        const float radius = FittingRadius();
        const glm::vec2 beyond = glm::abs(point - Area.Center()) - (Area.Size() * 0.5f - radius);
        return glm::length(glm::max(beyond, 0.0f)) + std::min(std::max(beyond.x, beyond.y), 0.0f) - radius;
    }
};

}
