#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/records/CharacterStatus.h"
#include "world/ecs/components/JobInfo.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/equipment/JobMediator.h"

namespace World {

// The limit is the highest of any job: what a full gauge stands for.
using JobInformationResponse =
    Delegate<void(int32_t currentMasterJobId, const std::vector<std::shared_ptr<JobInfo>>& jobs,
                  const CharacterStatus& limit)>;

// The player's jobs, for the menus.
struct JobWindowMediator : UIMediator {
    Query<void(JobInformationResponse, LogicFailedResponse)> RequestPlayerJobInformation;
    Request<void(int32_t masterJobId, JobChangeResponse, FailedResponse)> RequestPlayerChangeJob;
};

}
