#pragma once

#include "world/ecs/components/UnitKind.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct UnitDeadInfo {
    int64_t UnitId = 0;
};

// A unit has died. The condition is its UnitKind.
class UnitDeadSequencer final : public Sequencer {
    void Setup() override;
};

}
