#pragma once

#include <glm/vec4.hpp>
#include <string>

namespace Platform {

// Red, green, blue and alpha from 0 to 1. Nothing converts between colour spaces: a colour written is the
// colour read.
using Color = glm::vec4;

// Red, green, blue and alpha in eight digits, as texts name a colour.
std::string Hex(const Color& color);

}
