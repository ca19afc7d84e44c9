#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// The notice that the player's overall power has changed.
struct OverallPowerStatusNotificationMediator : UIMediator {
    Event<int64_t /*before*/, int64_t /*after*/> NotifyOverallPowerStatusUpdated;
    Event<> NotifyShowOverallPowerStatusUpdate, NotifyClearViewInstances;
};

}
