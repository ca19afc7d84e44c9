#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/core/Rect.h"

namespace World {

// How far each of these names has to rise on the screen so that it covers none before it, nor what is taken
// already. None for one that would rise further than the highest: there is no room for it.
std::vector<std::optional<float>> StepAside(std::span<const Platform::Rect> names, float highest,
                                            std::vector<Platform::Rect> taken = {});

}
