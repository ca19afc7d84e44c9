#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct ChatSubstance;

// Somebody in the field has said something.
// It carries ChatSubstance.
class TalkSequencer final : public Sequencer {
    void Setup() override;
};

}
