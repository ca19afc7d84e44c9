#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct PartyCondition {
    enum Value { Update = 0, Delete = 1 };
};

struct PartyEventInfo {
    int64_t PartyId = 0;
};

// A party has changed or ended.
class PartySequencer final : public Sequencer {
    void Setup() override;
};

}
