/*
 * An axis-aligned rectangle kept as corner and size, with its far edges computed on each call. The
 * tests count lower edges as inside and upper ones as outside, so of two neighbours sharing an
 * edge only one contains a point on it.
 */
#pragma once

#include <algorithm>
#include <glm/vec2.hpp>

#include "platform/core/Fields.h"

namespace Platform {

// A rectangle by its lower left corner and its size.
struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;
    FIELDS(X, Y, Width, Height);

    static Rect Between(glm::vec2 min, glm::vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    float XMin() const { return X; }
    float YMin() const { return Y; }
    float XMax() const { return X + Width; }
    float YMax() const { return Y + Height; }
    glm::vec2 Min() const { return {X, Y}; }
    glm::vec2 Max() const { return {X + Width, Y + Height}; }
    glm::vec2 Size() const { return {Width, Height}; }
    glm::vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }

    bool Contains(glm::vec2 point) const {
        return point.x >= X && point.y >= Y && point.x < XMax() && point.y < YMax();
    }
    bool Overlaps(const Rect& other) const {
        return other.X < XMax() && X < other.XMax() && other.Y < YMax() && Y < other.YMax();
    }
    // What both cover: without width or height when that is nothing.
    Rect Cut(const Rect& other) const {
        const glm::vec2 min{std::max(X, other.X), std::max(Y, other.Y)};
        const glm::vec2 max{std::min(XMax(), other.XMax()), std::min(YMax(), other.YMax())};
        // Raising max to at least min keeps the size from going negative: X from 0 to 2 cut with 5
        // to 6 gives min 5 and max 2, hence X 5 and width 0.
        return Between(min, {std::max(min.x, max.x), std::max(min.y, max.y)});
    }

    friend bool operator==(const Rect&, const Rect&) = default;
};

}
