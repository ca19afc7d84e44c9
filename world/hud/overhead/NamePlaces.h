#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/core/Rect.h"

namespace World {

// On the screen: a name, and that of a skill which stands above it for a moment.
struct NamePlace {
    Platform::Rect Name;
    std::optional<Platform::Rect> Skill;
};

// How far each of these has to rise so that it covers none before it, nor what is taken already. None for one
// whose name would rise further than the highest: there is no room for it.
std::vector<std::optional<float>> StepAside(std::span<const NamePlace> names, float highest,
                                            std::vector<Platform::Rect> taken = {});

}
