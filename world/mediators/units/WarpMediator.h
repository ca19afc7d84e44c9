#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// Leaving the area by one of its warp points.
struct WarpMediator : NetworkMediator {
    Request<void(int64_t warpPointId, SuccessResponse, FailedResponse)> RequestEntryWarpPoint;
};

}
