/*
 * Tells that harvesting begins or ends. The beginning names the character and the harvested unit,
 * the end only the character.
 */
#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct HarvestCondition {
    enum Value { BeginHarvest = 0, EndHarvest = 1 };
};

struct BeginHarvestInfo {
    int64_t CharacterUnitId = 0;
    int64_t HarvestUnitId = 0;
};

struct EndHarvestInfo {
    int64_t CharacterUnitId = 0;
};

// Any character begins or ends harvesting.
class HarvestSequencer final : public Sequencer {
    void Setup() override;
};

}
