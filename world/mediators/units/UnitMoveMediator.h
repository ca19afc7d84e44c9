#pragma once

#include <cstdint>
#include <glm/vec3.hpp>

#include "world/mediators/Mediator.h"

namespace World {

// Every unit's walks, the player's own too.
struct UnitMoveMediator : NetworkMediator {
    Event<int64_t /*unitId*/, float /*speed*/, const glm::vec3& /*start*/, const glm::vec3& /*end*/>
        NotifyUnitMove;
};

}
