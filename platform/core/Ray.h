/*
 * A ray whose At measures distance in multiples of Direction's length.
 */
#pragma once

#include <glm/vec3.hpp>

namespace Platform {

struct Ray {
    glm::vec3 Origin{0};
    glm::vec3 Direction{0, 0, 1};

    constexpr glm::vec3 At(float distance) const { return Origin + Direction * distance; }
};

}
