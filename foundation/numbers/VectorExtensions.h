#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "platform/frame/Random.h"

// Products, quotients and limits by component are glm's own operators.
namespace Foundation::inline Extensions {

// The place on the ground.
inline glm::vec2 XZ(const glm::vec3& v) { return {v.x, v.z}; }
inline glm::vec2 XY(const glm::vec4& v) { return {v.x, v.y}; }
inline glm::vec2 ZW(const glm::vec4& v) { return {v.z, v.w}; }
inline glm::vec3 WithX(const glm::vec3& v, float x) { return {x, v.y, v.z}; }

// Moves all three axes by the same chance amount, at most `jitter`.
inline glm::vec3 ApplyJitter(const glm::vec3& v, const glm::vec3& jitter) {
    return v + jitter * float(2 * Platform::Random::Uniform() - 1);
}

}
