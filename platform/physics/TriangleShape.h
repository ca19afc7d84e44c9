#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/core/Bounds.h"

namespace Platform {

// Triangles that rays and balls run into. They are met from the side on which they run clockwise.
class TriangleShape {
  public:
    // Three points a triangle.
    explicit TriangleShape(std::vector<glm::vec3> points);
    ~TriangleShape();

    const std::vector<glm::vec3>& Points() const { return _points; }
    const Bounds3& Box() const { return _box; }

    // How far along the ray, whose direction is one long, the first triangle is met.
    std::optional<float> HitBy(const Ray& ray, float length) const;

    struct Touch {
        float Distance;
        glm::vec3 Point;
    };
    // Where a ball that rolls along the ray first touches one.
    std::optional<Touch> TouchedBy(float radius, const Ray& ray, float length) const;

  private:
    struct Insides;
    const std::vector<glm::vec3> _points;
    std::unique_ptr<Insides> _insides;
    Bounds3 _box;
};

}
