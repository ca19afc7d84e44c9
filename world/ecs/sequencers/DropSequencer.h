#pragma once

#include "data/events/GameEvents.h"
#include "network/records/Drops.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

using Tovanel::Events::ConsumeDropItemCompleteEvent;
using Types::GmclDropExperience;

struct DropCondition {
    enum Value { DropExp = 0, DropTreasure = 1, PreDropExp = 2 };
};

struct PreDropExperienceInfo {
    int64_t UnitId = 0;
};

// Experience and treasure fall, and reach the player.
// It also carries GmclDropExperience and ConsumeDropItemCompleteEvent.
class DropSequencer final : public Sequencer {
    void Setup() override;
};

}
