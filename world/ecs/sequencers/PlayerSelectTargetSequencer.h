#pragma once

#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerSelectTargetCondition {
    enum Value { SelectHarvestTarget = 0, SelectSkillTarget = 1, CancelSelectTarget = 2 };
};

// The player takes a target or drops it.
// It carries PlayerSelectTargetCommand.
class PlayerSelectTargetSequencer final : public Sequencer {
    void Setup() override;
};

}
