/*
 * Tells which job the player now has, with its level and experience. IsLoginEvent lets a receiver
 * treat login apart, and two smaller records serve debug gains.
 */
#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct JobChangeInfo {
    int64_t CurrentExp = 0;
    int32_t CurrentLevel = 0;
    int32_t MasterJobId = 0;
    bool IsLoginEvent = false;
    int64_t UnitId = 0;
};

struct DebugPlayerJobLevelUpInfo {
    int32_t ToLevel = 0;
    int32_t FromLevel = 0;
    int32_t MasterJobId = 0;
};

struct DebugPlayerJobExpGainInfo {
    int64_t Exp = 0;
};

// The player's job has been set.
class JobChangeSequencer final : public Sequencer {
    void Setup() override;
};

}
