#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// Who is harvesting where.
struct HarvestMediator : NetworkMediator {
    Event<int64_t /*characterUnitId*/, int64_t /*harvestUnitId*/> NotifyBeginHarvest;
    Event<int64_t /*characterUnitId*/> NotifyEndHarvest;
};

}
