#pragma once

#include <vector>

#include "network/records/Drops.h"
#include "world/mediators/Mediator.h"

namespace World {

// The player's harvesting tools: all of them, or the one just used.
struct HarvestToolBagMediator : NetworkMediator {
    Event<const std::vector<Types::GmclCollectTool>&> NotifyHarvestToolBag;
    Event<const Types::GmclCollectTool&> NotifyHarvestTool;
};

}
