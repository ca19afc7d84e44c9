#pragma once

#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerSkirmishCondition {
    enum Value {
        RequestJoinSkirmish = 0,
        RequestJoinSkirmishFailed = 1,
        RequestJoinSkirmishSuccess = 2,
        RequestLeaveSkirmish = 10,
        RequestLeaveSkirmishFailed = 11,
        RequestLeaveSkirmishSuccess = 12,
        RequestWithdrawWeapon = 20,
    };
};

// The player asks to join or leave a skirmish, and is answered.
// It carries PlayerJoinSkirmishCommand, PlayerLeaveSkirmishCommand and PlayerWithdrawWeaponCommand.
class PlayerSkirmishSequencer final : public Sequencer {
    void Setup() override;
};

}
