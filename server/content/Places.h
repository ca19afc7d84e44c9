#pragma once

#include "server/content/World.h"

namespace Server {

// Where a way out's button hangs.
glm::vec3 SignOf(const WorldPlan::Warp& warp);
// Where one of those that a spawn has, counted from 0, is at home.
glm::vec3 HomeOf(const WorldPlan::Spawn& spawn, int32_t index);

}
