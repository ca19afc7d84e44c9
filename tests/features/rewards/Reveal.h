#pragma once

#include <glm/vec2.hpp>

#include "tools/fingers/Fingers.h"

// A condition to wait for, which meanwhile taps the reveal of a reward on.
inline auto RevealLeadsTo(const char* what) {
    return [what] {
        if (Fingers::Shows("RewardEffect")) Fingers::Tap(glm::vec2(540, 960));
        return Fingers::Shows(what);
    };
}
