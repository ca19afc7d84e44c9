#pragma once

#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct TeleportStep {
    enum Value {
        PrepareForLoadViewTeleport = 0,
        PrepareForTeleport = 1,
        ClearMemory = 2,
        StartTeleport = 3,
        LoadAreaCompleted = 4,
        AllUnitAppearCompleted = 5,
        LoadQuestSkit = 6,
        TeleportCompleted = 7,
        TeleportCancelled = 100,
    };
};

// How far a teleport has come. ClearMemory comes before StartTeleport, and LoadQuestSkit before
// AllUnitAppearCompleted. It carries TeleportInformation.
class TeleportSequencer final : public Sequencer {
    void Setup() override;
};

}
