#pragma once

#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerMoveCondition {
    enum Value {
        ReserveMoveDestination = 0,
        MoveToDestination = 1,
        StopMove = 2,
        CancelReserveMoveDestination = 3,
        ForceMoveToDestination = 4,
        ChangeDestination = 5,
        MoveFailed = 6,
        PathPartial = 7,
    };
};

// The player's moves, and what becomes of them.
// It carries PlayerMoveToDestinationCommand, PlayerStopMoveCommand and PlayerForceMoveToDestinationCommand.
class PlayerMoveSequencer final : public Sequencer {
    void Setup() override;
};

}
