#pragma once

#include <cstdint>

#include "world/ecs/components/SkillResult.h"
#include "world/mediators/Mediator.h"

namespace World {

// Every caster's skills.
struct SkillMediator : NetworkMediator {
    // A cast of the kind Charge: its end time is the charge's, and it names the targets to be hit.
    Event<const SkillExecuteTaskInfo&> NotifyBeginChargeSkill;
    Event<int64_t /*casterUnitId*/> NotifyCancelChargeSkill;
    // A cast of the kind Action, with the results of the caster and of each target.
    Event<const SkillExecuteTaskInfo&> NotifySkillExecuteResult;
};

}
