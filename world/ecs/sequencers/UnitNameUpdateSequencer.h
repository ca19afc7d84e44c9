#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct UpdateUnitNameStep {
    int64_t UnitId = 0;
};

// The name over a unit is out of date.
class UnitNameUpdateSequencer final : public Sequencer {
    void Setup() override;
};

}
