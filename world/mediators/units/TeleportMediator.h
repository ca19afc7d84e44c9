#pragma once

#include <cstdint>

#include "world/ecs/components/TeleportInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

// The way from one area to another. The notifications stand in the order in which they come.
struct TeleportMediator : NetworkMediator {
    Event<int64_t /*teleportId*/, int32_t /*masterAreaId*/> NotifyTeleport;
    Event<const TeleportInformation&> NotifyBeginTeleport;
    Event<int64_t /*teleportId*/> NotifyEndTeleport, NotifyEndAppear;
    Request<void(int64_t teleportId, SuccessResponse, FailedResponse)> RequestLoadEnd;
    Request<void(int32_t masterAreaId, SuccessResponse, FailedResponse)> RequestTeleportToArea;
};

}
