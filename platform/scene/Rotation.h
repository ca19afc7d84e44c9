#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace Platform {

// Degrees that turn about z, then x, then y: a positive x looks down, a positive y to the right.
glm::quat FromEuler(const glm::vec3& degrees);
// Each from 0 to below 360.
glm::vec3 ToEuler(const glm::quat& rotation);

// Looks along `forward`. No rotation for a zero vector.
glm::quat LookRotation(const glm::vec3& forward, const glm::vec3& up = {0, 1, 0});

}
