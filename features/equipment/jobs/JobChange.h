#pragma once

#include "platform/core/Routine.h"
#include "world/mediators/equipment/JobWindowMediator.h"

namespace Tovanel::UI {

// Asks for another job behind the busy overlay, and tells the player what came of it: true where it is his.
Platform::Routine<bool> RequestJobChange(World::Receiver<World::JobWindowMediator>& jobs,
                                         int32_t masterJobId);

}
