#pragma once

#include <memory>
#include <vector>

#include "platform/core/Bounds.h"
#include "platform/core/Fields.h"
#include "platform/physics/TriangleShape.h"
#include "platform/scene/Asset.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

class Mesh;

// What rays run into. It stands where its object stands, on the object's layer, and never moves by itself.
class Collider : public Component {
  public:
    // The box along the world's axes that holds it now.
    Bounds3 Bounds() const;

    // Three points a triangle, in the world, clockwise as seen from outside.
    std::vector<glm::vec3> Triangles() const;

    // How far along the ray, whose direction is one long.
    std::optional<float> HitBy(const Ray& ray, float length) const;
    std::optional<TriangleShape::Touch> TouchedBy(float radius, const Ray& ray, float length) const;

    void OnEnabled() override;
    void OnDisabled() override;

  protected:
    // In the object's own space.
    virtual std::vector<glm::vec3> LocalTriangles() const = 0;
    void ShapeChanged() { _shape.reset(); }

  private:
    // Brought up to what the object is now.
    const TriangleShape& Shape() const;

    // As large and turned as the object, but standing at the origin: a step does not build it anew.
    mutable std::unique_ptr<TriangleShape> _shape;
    mutable glm::mat3 _turn{1};
    mutable glm::vec3 _place{0};
    mutable uint32_t _seen = 0;
};

class BoxCollider : public Collider {
  public:
    const glm::vec3& Center() const { return _center; }
    const glm::vec3& Size() const { return _size; }
    void SetCenter(const glm::vec3& center);
    void SetSize(const glm::vec3& size);

    FIELDS(_center, _size);

  private:
    std::vector<glm::vec3> LocalTriangles() const override;

    glm::vec3 _center{0}, _size{1};
};

// Nothing uses it yet.
class MeshCollider : public Collider {
  public:
    const Asset<Mesh>& GetMesh() const { return _mesh; }
    // As it is at this moment: call it again after changes.
    void SetMesh(Asset<Mesh> mesh);

    FIELDS(_mesh);

  private:
    std::vector<glm::vec3> LocalTriangles() const override;

    Asset<Mesh> _mesh;
};

// Those that are switched on, the longest first.
const std::vector<Collider*>& Colliders();

}
