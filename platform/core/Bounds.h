/*
 * Describes a box by its centre and half its size, from which the corners are worked out on
 * demand. It tests points on each axis, and in three dimensions finds where a ray enters by
 * narrowing one span of distances axis by axis.
 */
#pragma once

#include <algorithm>
#include <concepts>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <limits>
#include <optional>

#include "platform/core/Fields.h"
#include "platform/core/Ray.h"

namespace Platform {

// A box along the axes. A negative size contains nothing.
template <class Vector>
struct Bounds {
    Vector Center{0};
    Vector Extents{0};
    FIELDS(Center, Extents);

    constexpr Bounds() = default;
    // Takes the full size: centre 1 and size 4 reach from -1 to 3.
    constexpr Bounds(const Vector& center, const Vector& size) : Center(center), Extents(size * 0.5f) {}

    constexpr Vector Size() const { return Extents * 2.0f; }
    constexpr Vector Min() const { return Center - Extents; }
    constexpr Vector Max() const { return Center + Extents; }

    // The edge belongs to it.
    constexpr bool Contains(const Vector& point) const {
        const Vector min = Min(), max = Max();
        for (int i = 0; i < Vector::length(); ++i) {
            // Written as a negation so that a NaN coordinate is outside.
            if (!(point[i] >= min[i] && point[i] <= max[i])) return false;
        }
        return true;
    }

    // The edge belongs to it, and so does a ray that starts inside.
    constexpr bool Meets(const Ray& ray) const
        requires std::same_as<Vector, glm::vec3>
    {
        return EntryOf(ray).has_value();
    }

    // How many of its directions the ray runs until it is inside.
    constexpr std::optional<float> EntryOf(const Ray& ray) const
        requires std::same_as<Vector, glm::vec3>
    {
        const Vector min = Min() - ray.Origin, max = Max() - ray.Origin;
        float enter = 0, leave = std::numeric_limits<float>::infinity();
        bool moves = false;
        for (int i = 0; i < 3; ++i) {
            const float along = ray.Direction[i];
            // The ray runs parallel to these two faces and never crosses them, so its origin must
            // lie between them.
            if (along == 0) {
                if (!(min[i] <= 0 && max[i] >= 0)) return std::nullopt;
                continue;
            }
            const float a = min[i] / along, b = max[i] / along;
            // Only NaN differs from itself.
            if (!(a == a && b == b)) return std::nullopt;
            // A negative direction swaps near and far, hence min and max. Faces at 2 and 4 with a
            // direction of 2 give 1 and 2. As enter begins at 0, a ray from inside gets 0, and a
            // box behind has leave below enter.
            enter = std::max(enter, std::min(a, b));
            leave = std::min(leave, std::max(a, b));
            moves = true;
        }
        if (!moves || enter > leave) return std::nullopt;
        return enter;
    }

    constexpr bool operator==(const Bounds&) const = default;
};

using Bounds2 = Bounds<glm::vec2>;
using Bounds3 = Bounds<glm::vec3>;

}
