#pragma once

#include <cstdint>

#include "network/records/Battle.h"
#include "world/mediators/Mediator.h"

namespace World {

using JoinSkirmishFailedResponse = Failed<Types::BattleGroupJoinRequestResult>;
using LeaveSkirmishFailedResponse = Failed<Types::BattleGroupLeaveRequestResult>;

// The player joins and leaves fights. Being in it already, or out of it, counts as success.
struct PlayerSkirmishMediator : NetworkMediator {
    Request<void(int64_t targetUnitId, SuccessResponse, JoinSkirmishFailedResponse)> RequestJoinSkirmish;
    Request<void(SuccessResponse, LeaveSkirmishFailedResponse)> RequestLeaveSkirmish;
};

}
