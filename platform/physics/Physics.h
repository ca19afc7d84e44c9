#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/core/Ray.h"

namespace Platform {

class Collider;
class SceneObject;

struct RayHit {
    glm::vec3 Point;
    float Distance;
    Platform::Collider* Collider;
    SceneObject* Object;
};

// Queries see every place, size and switch as it stands at this moment. A mask has a bit for each layer.
// What a ray starts in, it does not hit.
namespace Physics {

// Every collider on the ray, the nearest first.
std::vector<RayHit> RayAll(const Platform::Ray& ray, float length, uint32_t mask);
std::optional<RayHit> Ray(const Platform::Ray& ray, float length, uint32_t mask);
// The first one that a ball touches on its way along the ray. The distance is that of its middle.
std::optional<RayHit> Sphere(float radius, const Platform::Ray& ray, float length, uint32_t mask);

}

}
