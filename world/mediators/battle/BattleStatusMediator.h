#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

#include "data/masterdata/Weapons.h"
#include "world/ecs/components/BattleValues.h"
#include "world/mediators/Mediator.h"

namespace World {

// Every unit's HP, MP and anima, its death and its revival.
struct BattleStatusMediator : NetworkMediator {
    Event<const CharacterBattleStatusUpdateInfo&> NotifyCharacterBattleStatusUpdate,
        NotifyDebugCharacterBattleStatusUpdate;
    Event<const CreatureBattleStatusUpdateInfo&> NotifyCreatureBattleStatusUpdate,
        NotifyDebugCreatureBattleStatusUpdate;
    Event<int64_t /*unitId*/, const std::vector<Data::Anima>&> NotifyAnimaStatusUpdate;
    Event<int64_t /*unitId*/> NotifyDead;
    Event<int64_t /*unitId*/, const glm::vec3& /*position*/> NotifyRevive;
    Event<int64_t /*unitId*/, bool /*isInvincible*/> NotifyInvincibleStatusUpdate;
};

}
