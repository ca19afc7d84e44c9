/*
 * Begins and ends the player's harvest by request. The yield comes apart from those answers, by
 * event, since their success carries no items.
 */
#pragma once

#include <cstdint>

#include "world/ecs/components/HarvestObtainedItemInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

// The player's harvesting, and what it yields.
struct PlayerHarvestMediator : NetworkMediator {
    Event<const HarvestObtainedItemInfo&> NotifyHarvestResult;
    Request<void(int64_t harvestUnitId, SuccessResponse, FailedResponse)> RequestBeginHarvest;
    Request<void(SuccessResponse, FailedResponse)> RequestEndHarvest;
};

}
