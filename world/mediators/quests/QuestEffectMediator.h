#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// The effects at a quest's start and end.
struct QuestEffectMediator : UIMediator {
    Event<int32_t /*condition*/, int32_t /*masterQuestId*/, const Delegate<void()>& /*onCompleted*/>
        NotifyShowQuestEffect;
};

}
