#pragma once

#include "data/records/CharacterStatus.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct CollectionStatusUpInfo {
    CharacterStatus After{};
    CharacterStatus Before{};
    int64_t UnitId = 0;
};

// What the collection adds to the player's parameters has changed.
class CollectionStatusUpSequencer final : public Sequencer {
    void Setup() override;
};

}
