#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// The player's use of weapon skills and foods, and the HP and MP that it leaves.
struct PlayerSkillMediator : NetworkMediator {
    Event<int64_t /*hp*/, int64_t /*maxHp*/, int32_t /*mp*/> NotifyPlayerSkillBeginChargeResult;
    Event<int64_t /*hp*/, int64_t /*maxHp*/, int32_t /*mp*/, int64_t /*mainTargetUnitId*/>
        NotifyPlayerSkillExecuteResult;
    Request<void(int64_t skillId, int64_t targetUnitId, SuccessResponse, FailedResponse)>
        RequestUseWeaponSkill, RequestUseFood;
};

}
