#pragma once

#include <optional>

#include "world/ecs/core/Sequencer.h"

namespace World {

struct CreatureViewBuildCondition {
    enum Value { BuildComplete = 0, BuildView = 1 };
};

struct CreatureViewBuildInfo {
    int32_t CreatureVisualKitId = 0;
    bool DoSpawnAnimation = false;
    std::optional<int32_t> MasterCreatureId;
    int64_t UnitId = 0;
};

// A creature's or a summon's view is to be built, or has been.
class CreatureViewBuildSequencer final : public Sequencer {
    void Setup() override;
};

}
