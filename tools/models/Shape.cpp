/*
 * Builds skinned meshes from tubes, balls and boxes, and paints pictures from a colour function.
 * Refined first puts smooth rings between those of a Tube; Add then makes a row of vertices of
 * every ring, takes the normals from the finished rows and joins the rows with triangles. AddBall
 * only makes a Tube and hands it to Add. Shapes are appended, with indices counted from the
 * vertices already there, so several can share a mesh. Turn and Keep work on whatever the mesh
 * holds at that moment, so their place among the calls matters.
 */
#include "tools/models/Shape.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

#include "platform/scene/Rotation.h"

namespace Models {

using namespace Platform;

namespace {

// Through all points, without corners.
template <class T>
T Smooth(const T& before, const T& from, const T& to, const T& after, float part) {
    // The slope at a point is half the way between its two neighbours, so stretches that meet
    // there share it. Part 0 gives from; at 1 the terms add up to from + way, which is to.
    const T a = (to - before) * 0.5f, b = (after - from) * 0.5f, way = to - from;
    return from + (a + (way * 3.0f - a * 2.0f - b + (a + b - way * 2.0f) * part) * part) * part;
}

std::vector<Ring> Refined(const Tube& tube) {
    // At the ends the missing neighbour is the end ring itself. Three rings with Between at 1
    // become five: two for each stretch, and the last, which the loops leave out.
    std::vector<Ring> rings;
    const int count = int(tube.Rings.size());
    const auto at = [&](int i) -> const Ring& { return tube.Rings[size_t(std::clamp(i, 0, count - 1))]; };
    for (int i = 0; i + 1 < count; ++i)
        for (int j = 0; j <= tube.Between; ++j) {
            const float part = float(j) / float(tube.Between + 1);
            const Ring &from = at(i), &to = at(i + 1);
            // Bone numbers cannot be blended, so they come whole from the nearer ring.
            Ring ring = part < 0.5f ? from : to;
            ring.Center = Smooth(at(i - 1).Center, from.Center, to.Center, at(i + 2).Center, part);
            // Next to a tip the curve can swing below zero, which would turn the ring inside out.
            ring.Radius =
                glm::max(Smooth(at(i - 1).Radius, from.Radius, to.Radius, at(i + 2).Radius, part), 0.0f);
            // Between two of the same bones the movement passes over evenly.
            if (from.Bone == to.Bone && from.Other == to.Other)
                ring.Share = from.Share + (to.Share - from.Share) * part;
            rings.push_back(ring);
        }
    rings.push_back(at(count - 1));
    return rings;
}

}

void Add(Mesh& mesh, const Tube& tube) {
    const std::vector<Ring> rings = Refined(tube);
    // The last column of a whole tube stands where the first does, but needs its own vertices, as
    // u is 1 there and not 0. At least two rings are needed, because v is divided by rows - 1.
    const int rows = int(rings.size()), columns = tube.Corners + 1, first = int(mesh.Vertices.size());
    const auto row = [&](int i) -> const Ring& { return rings[size_t(std::clamp(i, 0, rows - 1))]; };
    for (int i = 0; i < rows; ++i) {
        glm::vec3 down = row(i + 1).Center - row(i - 1).Center;
        down = glm::length(down) > 1e-5f ? glm::normalize(down) : glm::vec3(0, -1, 0);
        // A tube along z cannot take z as its front too, since the cross product would shrink to
        // nothing. For one that runs straight down, side is +x and front is -z.
        const glm::vec3 toFront = std::abs(down.z) < 0.9f ? glm::vec3(0, 0, -1) : glm::vec3(0, 1, 0);
        const glm::vec3 side = glm::normalize(glm::cross(down, toFront)), front = glm::cross(side, down);
        for (int j = 0; j < columns; ++j) {
            const float part = float(j) / float(tube.Corners),
                        around = tube.From + (tube.To - tube.From) * part;
            const float angle = around * glm::two_pi<float>();
            const Ring& ring = rings[size_t(i)];
            // Around 0 is at the back, 0.25 towards -x and 0.5 at the front.
            mesh.Vertices.push_back(ring.Center - side * (std::sin(angle) * ring.Radius.x) -
                                    front * (std::cos(angle) * ring.Radius.y));
            mesh.TexCoords.push_back(
                {around, tube.Top + (tube.Bottom - tube.Top) * float(i) / float(rows - 1)});
            mesh.BoneWeights.push_back({{ring.Bone, ring.Other, 0, 0}, {1 - ring.Share, ring.Share, 0, 0}});
        }
    }
    // Whole tubes are round at their seam as well.
    const bool whole = tube.From == 0 && tube.To == 1;
    const auto vertex = [&](int i, int j) {
        return mesh.Vertices[size_t(first + std::clamp(i, 0, rows - 1) * columns + j)];
    };
    for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j) {
            // On a whole tube the neighbour across the seam is one column further in, as the
            // outermost ones share a place. An open tube takes the vertex itself there.
            const int left = j > 0   ? j - 1
                             : whole ? columns - 2
                                     : 0,
                      right = j + 1 < columns ? j + 1
                              : whole         ? 1
                                              : j;
            // At a tip the ring next to it tells the way around.
            const int ring = i == 0 ? 1 : i == rows - 1 ? rows - 2 : i;
            // Across times down points outwards: at the front, +x and -y give -z.
            const glm::vec3 normal =
                glm::cross(vertex(ring, right) - vertex(ring, left), vertex(i + 1, j) - vertex(i - 1, j));
            mesh.Normals.push_back(glm::length(normal) > 0 ? glm::normalize(normal) : glm::vec3(0, 1, 0));
        }
    // A new mesh gets its first sub-mesh here; a mesh with more would lose the others.
    mesh.SubMeshes.resize(1);
    for (int i = 0; i + 1 < rows; ++i)
        for (int j = 0; j + 1 < columns; ++j) {
            // Row b lies below row a, and both triangles run clockwise seen from outside.
            const int a = first + i * columns + j, b = a + columns;
            for (const int corner : {a, b + 1, b, a, a + 1, b + 1}) mesh.SubMeshes[0].push_back(corner);
        }
}

void AddBall(Mesh& mesh, const glm::vec3& center, const glm::vec3& radius, int bone, int corners) {
    Tube tube{.Corners = corners, .Between = 0};
    // With 16 corners this makes nine rings, 22.5 degrees apart. The number has to be even for the
    // last to reach the bottom.
    for (int i = 0; i <= corners / 2; ++i) {
        const float angle = glm::two_pi<float>() * float(i) / float(corners);
        // In floats the sine of half a turn can fall just below zero.
        tube.Rings.push_back({center + glm::vec3(0, std::cos(angle) * radius.y, 0),
                              glm::vec2(radius.x, radius.z) * std::max(std::sin(angle), 0.0f), bone});
    }
    Add(mesh, tube);
}

void AddBox(Mesh& mesh, const glm::vec3& foot, const glm::vec3& size, float turn) {
    const glm::quat rotation = FromEuler({0, turn, 0});
    mesh.SubMeshes.resize(1);
    for (int side = 0; side < 6; ++side) {
        const int axis = side / 2;
        const float sign = side % 2 ? 1.0f : -1.0f;
        glm::vec3 out(0), u(0), v(0);
        out[axis] = sign;
        u[(axis + 1) % 3] = 1;
        // The sign in v turns the corners' order around with the side, so one list of indices
        // faces outwards on all six. Each side has four vertices of its own, which keeps the edges
        // hard.
        v[(axis + 2) % 3] = sign;
        const int first = int(mesh.Vertices.size());
        for (const glm::vec2& corner :
             {glm::vec2(-1, -1), glm::vec2(1, -1), glm::vec2(1, 1), glm::vec2(-1, 1)}) {
            const glm::vec3 at = (out + u * corner.x + v * corner.y) * 0.5f + glm::vec3(0, 0.5f, 0);
            mesh.Vertices.push_back(foot + rotation * (at * size));
            mesh.Normals.push_back(rotation * out);
            mesh.TexCoords.push_back((corner + 1.0f) * 0.5f);
            mesh.BoneWeights.push_back({{0, 0, 0, 0}, {1, 0, 0, 0}});
        }
        for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.SubMeshes[0].push_back(first + corner);
    }
}

// Turns about the origin of the mesh, not the middle of a shape.
void Turn(Mesh& mesh, float degrees) {
    const glm::quat turn = FromEuler({0, degrees, 0});
    for (glm::vec3& vertex : mesh.Vertices) vertex = turn * vertex;
    for (glm::vec3& normal : mesh.Normals) normal = turn * normal;
}

void Keep(Mesh& mesh, const std::function<bool(const glm::vec3& middle)>& wanted) {
    // First -1 for every vertex, then 0 for those in use, then their new numbers. If of five
    // vertices only 1, 3 and 4 stay, now ends as -1, 0, -1, 1, 2. Just the first sub-mesh is
    // renumbered, so there must be no others.
    std::vector<int32_t> triangles, now(mesh.Vertices.size(), -1);
    int32_t count = 0;
    const std::vector<int32_t> all = std::move(mesh.SubMeshes[0]);
    for (size_t i = 0; i < all.size(); i += 3) {
        const auto corner = [&](size_t j) { return size_t(all[i + j]); };
        if (!wanted((mesh.Vertices[corner(0)] + mesh.Vertices[corner(1)] + mesh.Vertices[corner(2)]) / 3.0f))
            continue;
        for (size_t j = 0; j < 3; ++j) triangles.push_back(int32_t(corner(j)));
    }
    for (const int32_t vertex : triangles) now[size_t(vertex)] = 0;
    for (int32_t& vertex : now) vertex = vertex == 0 ? count++ : -1;
    for (int32_t& vertex : triangles) vertex = now[size_t(vertex)];
    // The running i pairs each element with its entry in now, so all four lists must be as long as
    // Vertices was.
    const auto drop = [&](auto& list) {
        size_t i = 0;
        std::erase_if(list, [&](const auto&) { return now[i++] < 0; });
    };
    drop(mesh.Vertices);
    drop(mesh.Normals);
    drop(mesh.TexCoords);
    drop(mesh.BoneWeights);
    mesh.SubMeshes[0] = triangles;
}

Picture Paint(int width, int height, const std::function<Color(glm::vec2)>& color) {
    constexpr int fine = 3;
    Picture picture{.Width = width, .Height = height};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Color sum(0);
            // Nine samples, at 1/6, 1/2 and 5/6 of the pixel each way, smooth the edges.
            for (int i = 0; i < fine * fine; ++i)
                sum += color({(float(x) + (float(i % fine) + 0.5f) / fine) / float(width),
                              (float(y) + (float(i / fine) + 0.5f) / fine) / float(height)});
            sum = glm::clamp(sum / float(fine * fine), 0.0f, 1.0f);
            for (int c = 0; c < 4; ++c) picture.Bytes.push_back(uint8_t(std::lround(sum[c] * 255)));
        }
    return picture;
}

// The edge itself gives 0.5; with soft at 0.02 the fade runs from -0.01 to 0.01. Soft must not be
// 0.
float Inside(float distance, float soft) { return std::clamp(0.5f - distance / soft, 0.0f, 1.0f); }

// Negative inside and 0 on the edge, but short along the longer radius: with radii 2 and 1, the
// point 4, 0 gives 1, though it is 2 away.
float Ellipse(const glm::vec2& at, const glm::vec2& center, const glm::vec2& radius) {
    return (glm::length((at - center) / radius) - 1) * std::min(radius.x, radius.y);
}

float Bow(const glm::vec2& at, const glm::vec2& from, const glm::vec2& to, float bend) {
    float nearest = 10;
    for (int i = 0; i <= 24; ++i) {
        const float part = float(i) / 24;
        // 4 * part * (1 - part) is 1 in the middle, so the bow hangs by just bend there.
        const glm::vec2 point = from + (to - from) * part - glm::vec2(0, bend * 4 * part * (1 - part));
        nearest = std::min(nearest, glm::length(at - point));
    }
    return nearest;
}

Color Over(const Color& below, const Color& above, float part) { return below + (above - below) * part; }

float Noise(const glm::vec2& at) {
    const auto value = [](glm::vec2 cell) {
        return glm::fract(std::sin(glm::dot(cell, glm::vec2(127.1f, 311.7f))) * 43758.5453f);
    };
    // The curve s is flat at both ends of a cell, so no creases show where cells meet.
    const glm::vec2 cell = glm::floor(at), in = at - cell, s = in * in * (3.0f - 2.0f * in);
    const auto mix = [](float a, float b, float part) { return a + (b - a) * part; };
    return mix(mix(value(cell), value(cell + glm::vec2(1, 0)), s.x),
               mix(value(cell + glm::vec2(0, 1)), value(cell + 1.0f), s.x), s.y);
}

}
