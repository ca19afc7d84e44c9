/*
 * Hashes a Bounds2 and writes it as text, in both cases from its center and extents.
 */
#pragma once

#include <string>

#include "foundation/bytes/HashCode.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "platform/core/Bounds.h"

// Nothing uses it yet.
namespace Foundation::inline Extensions {

inline int32_t GetHashCode(const Bounds2& bounds) {
    // Adding 0 makes one of the two zeros, which are equal.
    const glm::vec2 center = bounds.Center + 0.f, extents = bounds.Extents + 0.f;
    // The center becomes one number first, and that goes in before the extents; another order or
    // grouping would give other hash codes.
    const int32_t ofCenter = HashCode().Add(center.x).Add(center.y).ToHashCode();
    return HashCode().Add(ofCenter).Add(extents.x).Add(extents.y).ToHashCode();
}

inline std::string ToString(const Bounds2& bounds) {
    ToStringBuilder text(typeid(bounds), ToStringStyle::NoClassName);
    return "Bounds2" + text.Append("center", bounds.Center).Append("extends", bounds.Extents).ToString();
}

}
