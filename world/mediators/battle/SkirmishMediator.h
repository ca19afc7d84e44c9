/*
 * Declares the events for a whole list of fights, for an update of a single one, and for the ids
 * of those deleted.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Battle.h"
#include "world/mediators/Mediator.h"

namespace World {

// The fights of the area.
struct SkirmishMediator : NetworkMediator {
    Event<const std::vector<Types::GmclSkirmishInfo>&> NotifySkirmishList;
    Event<const Types::GmclSkirmishInfo&> NotifySkirmishUpdate;
    Event<const std::vector<int64_t>& /*skirmishIds*/> NotifySkirmishDelete;
};

}
