#pragma once

#include "network/records/Quests.h"
#include "world/mediators/Mediator.h"

namespace World {

using RequestQuestAcceptConditionResponse = Delegate<void(const Types::QuestAcceptanceCondition&)>;
using RequestQuestReleaseConditionResponse = Delegate<void(const Types::QuestReleaseCondition&)>;

}
