#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct SkirmishCondition {
    enum Value {
        Create = 0,
        Delete = 1,
        Join = 2,
        Leave = 3,
        Change = 4,
    };
};

struct SkirmishEventInfo {
    static constexpr int64_t DefaultSkirmishId = -1;  // no skirmish

    int64_t PreviousSkirmishId = DefaultSkirmishId;
    int64_t CurrentSkirmishId = DefaultSkirmishId;
    int64_t UnitId = 0;
};

// Skirmishes come and go, and units join, leave or change them.
class SkirmishSequencer final : public Sequencer {
    void Setup() override;
};

}
