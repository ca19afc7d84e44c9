#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace World {

// How a thing stands at a bone or an attachment point.
struct Placement {
    glm::vec3 Offset{0};
    glm::quat Rotation{1, 0, 0, 0};
    glm::vec3 Scale{1};
};

}
