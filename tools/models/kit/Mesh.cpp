/*
 * Builds and reshapes meshes held as a list of vertices and a list of corner indices into it. The
 * transforms copy the mesh, run a function over the copy's vertices and return it, so calls chain
 * and the source stays as it was. Whatever mirrors or adds triangles must also mind the corner
 * order, since that decides which side is the front. Simplifying collapses edges in rounds and at
 * the end drops the vertices that no triangle uses.
 */
#include "tools/models/kit/Mesh.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <tuple>

namespace Models {

namespace {

// Its length is twice the triangle's area, and it points to the side from which the corners run
// clockwise, as z goes into the screen.
vec3 FrontOf(vec3 a, vec3 b, vec3 c) { return cross(b - a, c - a); }

// What is lost when a vertex is given up for its neighbour.
float Loss(const Vertex& gone, const Vertex& kept) {
    const float far = distance(gone.Place, kept.Place);
    return far * (distance(gone.Normal, kept.Normal) + 5 * distance(gone.Color, kept.Color) + 3 * far);
}

// One round of Simplified: no two of the vertices that go are neighbours. False when none could go.
bool Thin(Mesh& mesh, size_t wanted) {
    std::vector<uint32_t>& corners = mesh.Corners;
    const std::vector<Vertex>& vertices = mesh.Vertices;
    // For each vertex the far edges of its triangles.
    std::vector<std::vector<std::pair<uint32_t, uint32_t>>> around(vertices.size());
    std::vector<std::tuple<float, uint32_t, uint32_t>> edges;
    for (size_t i = 0; i < corners.size(); ++i) {
        // Both stay within the triangle of corner i: for i = 5, next is 3 and last is 4.
        const uint32_t next = corners[i / 3 * 3 + (i + 1) % 3], last = corners[i / 3 * 3 + (i + 2) % 3];
        around[corners[i]].emplace_back(next, last);
        edges.emplace_back(Loss(vertices[corners[i]], vertices[next]), corners[i], next);
    }
    std::ranges::sort(edges);
    // Only the cheapest fifth is tried in a round, as the losses change once vertices have gone.
    // Fewer than five edges leave nothing to try, which ends the simplifying.
    edges.resize(edges.size() / 5);

    std::vector<uint32_t> becomes(vertices.size());
    std::iota(becomes.begin(), becomes.end(), 0);
    std::vector<bool> touched(vertices.size());
    size_t left = mesh.TriangleCount();
    for (const auto& [loss, gone, kept] : edges) {
        if (left <= wanted || touched[gone] || touched[kept]) continue;
        // Triangles that hold the kept vertex vanish, so they cannot fold. Another is refused when
        // its new front meets the three unit normals at an average cosine of .4 or less (1.2 / 3),
        // or when its area becomes zero.
        const auto folds = [&](const auto& edge) {
            if (edge.first == kept || edge.second == kept) return false;
            const Vertex &a = vertices[kept], &b = vertices[edge.first], &c = vertices[edge.second];
            const vec3 front = FrontOf(a.Place, b.Place, c.Place);
            return dot(front, a.Normal + b.Normal + c.Normal) <= 1.2f * length(front);
        };
        if (std::ranges::any_of(around[gone], folds)) continue;
        becomes[gone] = kept;
        touched[gone] = true;
        // On a closed surface each neighbour comes first in one of these edges, so this locks the
        // whole ring, and the triangles just tested keep their other corners for this round.
        for (const auto& edge : around[gone]) touched[edge.first] = true;
        // On a closed surface two triangles share the collapsed edge, and both disappear below
        // because two of their corners become equal.
        left -= 2;
    }
    const size_t before = corners.size();
    std::vector<uint32_t> rest;
    for (size_t i = 0; i < before; i += 3) {
        const uint32_t a = becomes[corners[i]], b = becomes[corners[i + 1]], c = becomes[corners[i + 2]];
        if (a != b && b != c && a != c) rest.insert(rest.end(), {a, b, c});
    }
    corners = std::move(rest);
    return corners.size() < before;
}

}

uint32_t Mesh::Add(const Vertex& vertex) {
    Vertices.push_back(vertex);
    return uint32_t(Vertices.size() - 1);
}

void Mesh::Join(uint32_t a, uint32_t b, uint32_t c, vec3 front) {
    const vec3 own = FrontOf(Vertices[a].Place, Vertices[b].Place, Vertices[c].Place);
    // At the poles of round things two corners are one.
    if (dot(own, own) < 1e-14f) return;
    if (dot(own, front) < 0) std::swap(b, c);
    Corners.insert(Corners.end(), {a, b, c});
}

Mesh& Mesh::operator+=(const Mesh& other) {
    // The indices must be shifted before the other vertices are added, while the size is still the
    // offset at which those will begin.
    for (const uint32_t corner : other.Corners) Corners.push_back(corner + uint32_t(Vertices.size()));
    Vertices.insert(Vertices.end(), other.Vertices.begin(), other.Vertices.end());
    return *this;
}

Mesh Mesh::Changed(const std::function<void(Vertex&)>& change) const {
    Mesh mesh = *this;
    for (Vertex& vertex : mesh.Vertices) change(vertex);
    return mesh;
}

Mesh Mesh::Moved(vec3 by) const {
    return Changed([&](Vertex& vertex) { vertex.Place += by; });
}

Mesh Mesh::Turned(quat turn) const {
    return Changed([&](Vertex& vertex) {
        vertex.Place = turn * vertex.Place;
        vertex.Normal = turn * vertex.Normal;
    });
}

Mesh Mesh::Scaled(vec3 by) const {
    Mesh mesh = Changed([&](Vertex& vertex) {
        vertex.Place *= by;
        // Dividing keeps normals upright on a stretched surface: with a size of {2, 1, 1} a
        // slope's normal (1, 1, 0) leans to (.5, 1, 0) before it is normalized. No size may be
        // zero.
        vertex.Normal = normalize(vertex.Normal / by);
    });
    // One or three negative sizes turn the triangles inside out, so two corners are swapped back;
    // two negative sizes are only a rotation.
    if (by.x * by.y * by.z < 0)
        for (size_t i = 0; i < Corners.size(); i += 3) std::swap(mesh.Corners[i], mesh.Corners[i + 1]);
    return mesh;
}

Mesh Mesh::Circled(int count) const {
    Mesh all;
    for (int i = 0; i < count; ++i) all += Turned({0, 360.f * i / count, 0});
    return all;
}

Mesh Mesh::On(int bone) const {
    return Changed([&](Vertex& vertex) {
        vertex.Bones = {bone, 0, 0, 0};
        vertex.Weights = {1, 0, 0, 0};
    });
}

Mesh Mesh::Shaded(const std::function<vec3(const Vertex&)>& color) const {
    return Changed([&](Vertex& vertex) { vertex.Color = {color(vertex), vertex.Color.a}; });
}

Mesh Mesh::TwoSided() const {
    Mesh mesh = *this;
    // Read backwards, a triangle a, b, c becomes c, b, a and faces the other way. Both sides use
    // the same vertices and thus the same normals.
    mesh.Corners.insert(mesh.Corners.end(), Corners.rbegin(), Corners.rend());
    return mesh;
}

Mesh Mesh::Smoothed() const {
    const auto placeOf = [](const Vertex& vertex) {
        const glm::ivec3 place = round(vertex.Place * 2000.f);
        return std::tuple(place.x, place.y, place.z);
    };
    std::map<std::tuple<int, int, int>, vec3> sums;
    for (const Vertex& vertex : Vertices) sums[placeOf(vertex)] += vertex.Normal;
    return Changed([&](Vertex& vertex) {
        const vec3 sum = sums[placeOf(vertex)];
        // Normals that cancel out, as on the two sides of a thin sheet, give no direction, so each
        // vertex keeps its own.
        if (length(sum) > .01f) vertex.Normal = normalize(sum);
    });
}

Mesh Mesh::Where(const std::function<bool(vec3)>& wanted) const {
    Mesh part;
    std::vector<int> becomes(Vertices.size(), -1);
    for (size_t i = 0; i < Corners.size(); i += 3) {
        const auto place = [&](size_t corner) { return Vertices[Corners[i + corner]].Place; };
        if (!wanted((place(0) + place(1) + place(2)) / 3.f)) continue;
        for (size_t corner = i; corner < i + 3; ++corner) {
            int& known = becomes[Corners[corner]];
            if (known < 0) known = int(part.Add(Vertices[Corners[corner]]));
            part.Corners.push_back(uint32_t(known));
        }
    }
    return part;
}

Mesh Mesh::Simplified(size_t triangles) const {
    Mesh mesh = *this;
    while (mesh.TriangleCount() > triangles && Thin(mesh, triangles)) {
    }
    // Keeps every triangle, but copies only the vertices still in use.
    return mesh.Where([](vec3) { return true; });
}

}
