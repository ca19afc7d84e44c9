#pragma once

#include <functional>
#include <vector>

#include "tools/models/kit/Numbers.h"

namespace Models {

struct Vertex {
    vec3 Place, Normal = Up;
    vec4 Color{1};
    vec2 OnPicture;
    glm::u16vec4 Bones;
    vec4 Weights{1, 0, 0, 0};
};

// Triangles that are put together like words: hat += Ball(…).Scaled(…).Moved(…).On(Head).
struct Mesh {
    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Corners;  // three a triangle, clockwise as seen from its front

    uint32_t Add(const Vertex& vertex);
    uint32_t Add(vec3 place, vec3 normal, Tone color) { return Add({place, normal, color.Value}); }
    // Seen from the side that `front` points to, in whatever order the corners come.
    void Join(uint32_t a, uint32_t b, uint32_t c, vec3 front);
    Mesh& operator+=(const Mesh& other);
    friend Mesh operator+(Mesh one, const Mesh& other) { return std::move(one += other); }

    size_t TriangleCount() const { return Corners.size() / 3; }

    Mesh Changed(const std::function<void(Vertex&)>& change) const;
    Mesh Moved(vec3 by) const;
    Mesh Turned(quat turn) const;
    Mesh Turned(vec3 degrees) const { return Turned(Turn(degrees)); }
    // A negative size mirrors it.
    Mesh Scaled(vec3 by) const;
    Mesh Scaled(float by) const { return Scaled(vec3(by)); }
    Mesh WithMirrorImage() const { return *this + Scaled({-1, 1, 1}); }
    // So many copies around the vertical.
    Mesh Circled(int count) const;
    Mesh On(int bone) const;
    Mesh Shaded(const std::function<vec3(const Vertex&)>& color) const;
    // With a back as well, for what has no thickness.
    Mesh TwoSided() const;
    // Vertices in one place share their normal: an outline would tear open at a hard edge.
    Mesh Smoothed() const;
    // The triangles with such a middle.
    Mesh Where(const std::function<bool(vec3 middle)>& wanted) const;
    // A closed surface with about so many triangles, which go where neither shape nor colour changes.
    Mesh Simplified(size_t triangles) const;
};

}
