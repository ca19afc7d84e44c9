#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerMpGaugeUpdateInfo {
    int32_t CurrentMp = 0;
};

// The player's MP gauge has changed.
class PlayerMpGaugeSequencer final : public Sequencer {
    void Setup() override;
};

}
