/*
 * Converts between quaternions and angles in degrees, and builds a rotation from a direction.
 * ToEuler reads its angles from the matrix entries that the order of turns in FromEuler produces,
 * so the two must change together.
 */
#include "platform/scene/Rotation.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/mat3x3.hpp>
#include <glm/trigonometric.hpp>

#include "platform/core/VectorRules.h"

namespace Platform {

glm::quat FromEuler(const glm::vec3& degrees) {
    const glm::vec3 angle = glm::radians(degrees);
    return glm::angleAxis(angle.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angle.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(angle.z, glm::vec3(0, 0, 1));
}

glm::vec3 ToEuler(const glm::quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    // Rounding can push this entry just past 1, where asin would give NaN.
    const float sinX = std::clamp(-m[2][1], -1.f, 1.f);
    glm::vec3 angle(std::asin(sinX), 0, 0);
    if (std::abs(sinX) < 0.99999f) {
        angle.y = std::atan2(m[2][0], m[2][2]);
        angle.z = std::atan2(m[0][1], m[1][1]);
    } else {
        // Looking straight up or down, y and z turn about the same axis.
        angle.y = std::atan2(-m[0][2], m[0][0]);
    }
    glm::vec3 degrees = glm::degrees(angle);
    for (int i = 0; i < 3; ++i) {
        if (degrees[i] < 0) degrees[i] += 360;
        // A tiny negative angle plus 360 rounds to 360 itself, which is out of range.
        if (degrees[i] >= 360) degrees[i] = 0;
    }
    return degrees;
}

glm::quat LookRotation(const glm::vec3& forward, const glm::vec3& up) {
    const glm::vec3 z = Normalize(forward);
    if (z == glm::vec3(0)) return {1, 0, 0, 0};
    // This is zero when up runs along z. The replacement then depends on z.y: looking straight up,
    // y = 1, takes (0, 0, -1).
    glm::vec3 x = Normalize(glm::cross(up, z));
    if (x == glm::vec3(0))
        x = Normalize(glm::cross(std::abs(z.y) > 0.9f ? glm::vec3(0, 0, -z.y) : glm::vec3(0, 1, 0), z));
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

}
