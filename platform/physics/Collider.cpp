/*
 * Turns boxes and meshes into world triangles and answers rays, moving spheres and bounds from
 * them. Subclasses supply triangles in the object's own space; Shape turns and scales them, caches
 * the result at the origin, and keeps the object's position apart in _place. Rays are therefore
 * shifted by minus _place on the way in, and points shifted back on the way out.
 */
#include "platform/physics/Collider.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/matrix.hpp>
#include <span>
#include <utility>

#include "platform/drawing/Mesh.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(BoxCollider);
COMPONENT(MeshCollider);

namespace {

std::vector<Collider*> s_colliders;

// What is no number would spoil all that is built from it.
bool IsPlace(const glm::vec3& point) { return std::isfinite(point.x + point.y + point.z); }

}

const std::vector<Collider*>& Colliders() { return s_colliders; }

void Collider::OnEnabled() { s_colliders.push_back(this); }
void Collider::OnDisabled() { std::erase(s_colliders, this); }

// Rebuilds only when it must. An equal change count returns at once; a changed one refreshes
// _place, and an equal matrix part still keeps the triangles, so a step from x = 1 to x = 3 costs
// no rebuild. ShapeChanged drops _shape, which fails both tests and forces one.
const TriangleShape& Collider::Shape() const {
    const uint32_t changes = Object().ChangeCount();
    if (_shape && changes == _seen) return *_shape;
    _seen = changes;
    const glm::mat4& matrix = Object().WorldMatrix();
    _place = glm::vec3(matrix[3]);
    const glm::mat3 turn(matrix);
    if (_shape && turn == _turn) return *_shape;
    _turn = turn;
    // A negative determinant, as from a scale of (-1, 1, 1), reverses the winding; swapping b and
    // c restores it, so that outside stays outside.
    const bool mirrored = glm::determinant(turn) < 0;
    const std::vector<glm::vec3> local = LocalTriangles();
    std::vector<glm::vec3> points;
    points.reserve(local.size());
    for (size_t i = 0; i + 2 < local.size(); i += 3) {
        const glm::vec3 a = turn * local[i], b = turn * local[i + 1], c = turn * local[i + 2];
        if (!IsPlace(a + b + c)) continue;
        points.insert(points.end(), {a, mirrored ? c : b, mirrored ? b : c});
    }
    _shape = std::make_unique<TriangleShape>(std::move(points));
    return *_shape;
}

Bounds3 Collider::Bounds() const {
    // Shape must run before _place is read, here and in the queries below, because it is what
    // brings _place up to date.
    Bounds3 box = Shape().Box();
    box.Center += _place;
    return box;
}

std::vector<glm::vec3> Collider::Triangles() const {
    std::vector<glm::vec3> points = Shape().Points();
    if (!IsPlace(_place)) return {};
    for (glm::vec3& point : points) point += _place;
    return points;
}

std::optional<float> Collider::HitBy(const Ray& ray, float length) const {
    const TriangleShape& shape = Shape();
    return shape.HitBy({ray.Origin - _place, ray.Direction}, length);
}

std::optional<TriangleShape::Touch> Collider::TouchedBy(float radius, const Ray& ray, float length) const {
    const TriangleShape& shape = Shape();
    auto touch = shape.TouchedBy(radius, {ray.Origin - _place, ray.Direction}, length);
    if (touch) touch->Point += _place;
    return touch;
}

void BoxCollider::SetCenter(const glm::vec3& center) {
    if (std::exchange(_center, center) != center) ShapeChanged();
}

void BoxCollider::SetSize(const glm::vec3& size) {
    if (std::exchange(_size, size) != size) ShapeChanged();
}

std::vector<glm::vec3> BoxCollider::LocalTriangles() const {
    const glm::vec3 half = glm::abs(_size) * 0.5f;
    std::vector<glm::vec3> points;
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.0f, 1.0f}) {
            glm::vec3 out{0}, u{0}, v{0};
            out[axis] = side * half[axis];
            u[(axis + 1) % 3] = half[(axis + 1) % 3];
            // The side's sign in v flips the winding together with the face: u cross v points
            // along +axis for side 1 and along -axis for side -1, so both face outward. Six faces
            // of two triangles give 36 points.
            v[(axis + 2) % 3] = side * half[(axis + 2) % 3];
            const glm::vec3 middle = _center + out;
            const glm::vec3 a = middle - u - v, b = middle + u - v, c = middle + u + v, d = middle - u + v;
            points.insert(points.end(), {a, b, c, a, c, d});
        }
    return points;
}

void MeshCollider::SetMesh(Asset<Mesh> mesh) {
    _mesh = std::move(mesh);
    // Dropped even for the same mesh, since its contents may have changed.
    ShapeChanged();
}

std::vector<glm::vec3> MeshCollider::LocalTriangles() const {
    std::vector<glm::vec3> points;
    if (!_mesh) return points;
    const std::vector<glm::vec3>& vertices = _mesh->Vertices;
    for (const std::vector<int32_t>& part : _mesh->SubMeshes)
        for (size_t i = 0; i + 2 < part.size(); i += 3) {
            const auto corners = std::span(part).subspan(i, 3);
            // Nobody has checked a mesh that was never uploaded.
            if (std::ranges::any_of(corners, [&](int32_t at) { return size_t(at) >= vertices.size(); }))
                continue;
            for (const int32_t at : corners) points.push_back(vertices[at]);
        }
    return points;
}

}
