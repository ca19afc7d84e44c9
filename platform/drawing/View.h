#pragma once

#include <glm/mat4x4.hpp>

namespace Platform {

// From where something is drawn: places in the world to places in the target, whose sides are at -1 and 1.
struct View {
    glm::mat4 ViewProjection;
    glm::vec3 Eye;
    glm::vec3 Forward{0, 0, 1};

    // Units are pixels of the target, counted from its lower left corner, in front of all else.
    static View OfPixels(float width, float height);
};

}
