#pragma once

#include "world/ecs/components/HarvestObtainedItemInfo.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerHarvestCondition {
    enum Value {
        EndHarvest = 0,
        ObtainedHarvestItem = 1,
        RequestBeginHarvest = 2,
        RequestBeginHarvestFailed = 3,
        RequestBeginHarvestSuccess = 4,
        RequestEndHarvest = 5,
        RequestEndHarvestFailed = 6,
        RequestEndHarvestSuccess = 7,
        UpdateHarvestGauge = 8,
    };
};

// The player asks to begin or end harvesting, is answered, and obtains something.
// It carries PlayerHarvestCommand and HarvestObtainedItemInfo.
class PlayerHarvestSequencer final : public Sequencer {
    void Setup() override;
};

}
