/*
 * Casts rays and rolling balls against a fixed set of triangles through a Bullet mesh shape. The
 * constructor finds the box around the points and builds a search tree over them, which reads
 * points and indices in place. A query cuts its ray down to the stretch near the box, casts only
 * that, lets a callback keep the nearest result, and turns Bullet's fraction back into a distance
 * along the whole ray.
 */
#include "platform/physics/TriangleShape.h"

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletCollisionCommon.h>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numeric>

namespace Platform {

namespace {

btVector3 ToBullet(const glm::vec3& v) { return {v.x, v.y, v.z}; }

// The part of a ray that runs past a box: Bullet gives places as fractions, which are coarse on a long ray.
struct Stretch {
    float start, length;
    glm::vec3 from, to;
};
std::optional<Stretch> NearBox(const Bounds3& box, const Ray& ray, float length) {
    const std::optional<float> entry = box.EntryOf(ray);
    if (!entry || !(*entry <= length)) return std::nullopt;
    Stretch stretch;
    // Starts one unit ahead of the box, or where the ray itself starts. So a ball that touches at
    // fraction 0 does so at the ray's true start, never at a cut.
    stretch.start = std::max(0.0f, *entry - 1);
    // No line inside the box is longer than its diagonal, so two more units leave one to spare
    // behind it. Size (2, 3, 6), entry 100 and length 1000 give a stretch from 99 that is 7 + 2 =
    // 9 long.
    stretch.length = std::min(length - stretch.start, glm::length(box.Size()) + 2);
    stretch.from = ray.At(stretch.start);
    stretch.to = ray.At(stretch.start + stretch.length);
    return stretch;
}

struct FirstHit : btTriangleRaycastCallback {
    explicit FirstHit(const Stretch& stretch)
        : btTriangleRaycastCallback(ToBullet(stretch.from), ToBullet(stretch.to), kF_FilterBackfaces) {}
    // Bullet stores the returned fraction and reports only nearer triangles after that, so the
    // last report is the nearest.
    btScalar reportHit(const btVector3&, btScalar fraction, int, int) override {
        found = true;
        return fraction;
    }
    bool found = false;
};

struct FirstTouch : btTriangleConvexcastCallback {
    FirstTouch(const btSphereShape& ball, const Stretch& stretch)
        : btTriangleConvexcastCallback(&ball, At(stretch.from), At(stretch.to), btTransform::getIdentity(),
                                       0) {}
    static btTransform At(const glm::vec3& place) {
        return btTransform(btQuaternion::getIdentity(), ToBullet(place));
    }
    btScalar reportHit(const btVector3&, const btVector3& where, btScalar fraction, int, int) override {
        // What it touches from the start is not in its way.
        if (fraction <= 0) return m_hitFraction;
        found = true;
        point = {where.x(), where.y(), where.z()};
        // Unlike the ray callback, Bullet's convex cast ignores the returned value: the fraction
        // must be stored here, or farther triangles would replace nearer ones.
        return m_hitFraction = fraction;
    }
    bool found = false;
    glm::vec3 point{0};
};

}

// The order matters: members go in reverse, so the shape goes before the triangles it points to,
// and those before their indices.
struct TriangleShape::Insides {
    std::vector<int> indices;
    btTriangleIndexVertexArray triangles;
    std::unique_ptr<btBvhTriangleMeshShape> shape;  // none without triangles
};

TriangleShape::TriangleShape(std::vector<glm::vec3> points)
    : _points(std::move(points)), _insides(std::make_unique<Insides>()) {
    const int count = static_cast<int>(_points.size() / 3);
    // Both queries look for the shape first, so this box is not used by them.
    if (!count) {
        _box.Extents = glm::vec3(-1);
        return;
    }
    glm::vec3 low = _points[0], high = _points[0];
    for (const glm::vec3& point : _points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    _box = Bounds3((low + high) * 0.5f, high - low);

    std::vector<int>& indices = _insides->indices;
    indices.resize(count * 3);
    // No point is shared: triangle n has the indices 3n to 3n + 2.
    std::iota(indices.begin(), indices.end(), 0);
    btIndexedMesh mesh;
    mesh.m_numTriangles = count;
    mesh.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(indices.data());
    mesh.m_triangleIndexStride = 3 * sizeof(int);
    mesh.m_numVertices = count * 3;
    mesh.m_vertexBase = reinterpret_cast<const unsigned char*>(_points.data());
    mesh.m_vertexStride = sizeof(glm::vec3);
    _insides->triangles.addIndexedMesh(mesh);
    _insides->shape = std::make_unique<btBvhTriangleMeshShape>(&_insides->triangles, true);
}

TriangleShape::~TriangleShape() = default;

std::optional<float> TriangleShape::HitBy(const Ray& ray, float length) const {
    if (!_insides->shape) return std::nullopt;
    const std::optional<Stretch> stretch = NearBox(_box, ray, length);
    if (!stretch) return std::nullopt;
    FirstHit hit(*stretch);
    _insides->shape->performRaycast(&hit, ToBullet(stretch->from), ToBullet(stretch->to));
    if (!hit.found) return std::nullopt;
    return stretch->start + hit.m_hitFraction * stretch->length;
}

std::optional<TriangleShape::Touch> TriangleShape::TouchedBy(float radius, const Ray& ray,
                                                             float length) const {
    if (!_insides->shape) return std::nullopt;
    // The ball's middle is still a radius away when it touches, so the box grows by that much on
    // each side.
    const std::optional<Stretch> stretch =
        NearBox(Bounds3(_box.Center, _box.Size() + radius * 2), ray, length);
    if (!stretch) return std::nullopt;
    const btSphereShape ball(radius);
    FirstTouch touch(ball, *stretch);
    const btVector3 reach(radius, radius, radius);
    _insides->shape->performConvexcast(&touch, ToBullet(stretch->from), ToBullet(stretch->to), -reach, reach);
    if (!touch.found) return std::nullopt;
    return Touch{stretch->start + touch.m_hitFraction * stretch->length, touch.point};
}

}
