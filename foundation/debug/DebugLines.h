#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "platform/core/Color.h"

// Lines in the world that last for one frame, for whatever tool wants to show them. No player sees one.
namespace Foundation::DebugLines {

struct Line {
    glm::vec3 From, To;
    Platform::Color Tint;
};

void Draw(const glm::vec3& from, const glm::vec3& to, const Platform::Color& color);
const std::vector<Line>& OfThisFrame();

}
