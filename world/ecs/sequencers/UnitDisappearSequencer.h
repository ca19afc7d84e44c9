#pragma once

#include "platform/core/Delegate.h"
#include "world/ecs/components/UnitKind.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

// The view calls these as its presentation begins and ends.
struct UnitDisappearActionInfo {
    int64_t UnitId = 0;
    Platform::Delegate<void()> StartDisappear;
    Platform::Delegate<void()> Disappeared;
};

struct UnitStartDisappearInfo {
    int64_t UnitId = 0;
};

struct UnitDisappearedInfo {
    int64_t UnitId = 0;
};

// A unit leaves: its view plays that, and then all let go of it. The condition is its UnitKind.
class UnitDisappearSequencer final : public Sequencer {
    void Setup() override;
};

}
