/*
 * Tells of changes to a character's level, job and parameters. Level and parameter changes carry
 * old and new values, while the information update carries only the present level and job.
 */
#pragma once

#include "data/records/CharacterStatus.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct CharacterStatusUpdateCondition {
    enum Value {
        CharacterInformationUpdated = 0,
        CharacterLevelUp = 1,
        PlayerLevelUp = 2,
        StatusUp = 3,
    };
};

struct CharacterStatusUpdateInfo {
    // The gain is After less Before, so fill both from the same character.
    CharacterStatus After{};
    CharacterStatus Before{};
    int64_t CharacterUnitId = 0;
};

struct CharacterJobLevelUpInfo {
    int32_t FromLevel = 0;
    int32_t MasterJobId = 0;
    int32_t ToLevel = 0;
    int64_t UnitId = 0;
};

struct CharacterInformationUpdateInfo {
    int64_t CharacterUnitId = 0;
    int32_t Level = 0;
    int32_t MasterJobId = 0;
};

// A character's level, job or parameters have changed.
class StatusUpdateSequencer final : public Sequencer {
    void Setup() override;
};

}
