#pragma once

#include <glm/vec3.hpp>

#include "world/ecs/components/UnitKind.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct UnitReviveInfo {
    glm::vec3 RevivePosition{0};
    int64_t UnitId = 0;
};

// A unit lives again. The condition is its UnitKind.
class UnitReviveSequencer final : public Sequencer {
    void Setup() override;
};

}
