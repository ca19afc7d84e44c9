#pragma once

#include <cstddef>
#include <glm/mat4x4.hpp>

// Where the bones of all skinned meshes stand, sent to the device together.
namespace Platform::BoneMatrices {

// A row of a matrix after the other; the last is always 0, 0, 0, 1.
struct Rows {
    glm::vec4 X, Y, Z;
};

// Forgets those of the last drawing.
void Begin();
// Room for so many bones; good until the next call.
Rows* Add(size_t count, size_t& place);
// What the next skinned meshes read.
void Use(size_t place);

}
