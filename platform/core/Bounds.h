#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace Platform {

// A box along the axes. A negative size contains nothing.
template <class Vector>
struct Bounds {
    Vector Center{0};
    Vector Extents{0};

    constexpr Bounds() = default;
    constexpr Bounds(const Vector& center, const Vector& size) : Center(center), Extents(size * 0.5f) {}

    constexpr Vector Size() const { return Extents * 2.0f; }
    constexpr Vector Min() const { return Center - Extents; }
    constexpr Vector Max() const { return Center + Extents; }

    // The edge belongs to it.
    constexpr bool Contains(const Vector& point) const {
        const Vector min = Min(), max = Max();
        for (int i = 0; i < Vector::length(); ++i) {
            if (!(point[i] >= min[i] && point[i] <= max[i])) return false;
        }
        return true;
    }

    constexpr bool operator==(const Bounds&) const = default;
};

using Bounds2 = Bounds<glm::vec2>;
using Bounds3 = Bounds<glm::vec3>;

}
