#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct UnitMoveCondition {
    enum Value { StartJump = 0, StartMove = 1, StopMove = 2 };
};

struct UnitMoveInfo {
    bool IsJumping = false;
    bool IsMoving = false;
    int64_t UnitId = 0;
};

// A unit starts to walk, stops or jumps.
class UnitMoveSequencer final : public Sequencer {
    void Setup() override;
};

}
