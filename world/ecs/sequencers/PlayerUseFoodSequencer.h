#pragma once

#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerUseFoodCondition {
    enum Value {
        RequestUseFood = 1,
        RequestUseFoodFailed = 2,
        RequestUseFoodSuccess = 3,
        ReserveUseFood = 4,
        UseFoodCanceled = 5,
    };
};

// The player reserves a food, asks to eat it, and is answered.
// It carries PlayerUseFoodCommand.
class PlayerUseFoodSequencer final : public Sequencer {
    void Setup() override;
};

}
