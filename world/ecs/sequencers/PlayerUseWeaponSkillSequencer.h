#pragma once

#include "world/ecs/components/BattleValues.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerUseWeaponSkillCondition {
    enum Value {
        RequestStartUseWeaponSkill = 1,
        RequestStartUseWeaponSkillFailed = 2,
        RequestStartUseWeaponSkillSuccess = 3,
        ReserveUseWeaponSkill = 4,
        UseWeaponSkillCanceled = 5,
        ApplyBattleStatus = 100,
    };
};

// The player reserves a weapon's skill, asks to use it, and is answered.
// It carries PlayerUseWeaponSkillCommand and BattleStatusUpdateInfo.
class PlayerUseWeaponSkillSequencer final : public Sequencer {
    void Setup() override;
};

}
