#pragma once

#include <cstdint>
#include <string>

#include "world/mediators/Mediator.h"

namespace World {

// Characters' levels, jobs and names as they change.
struct UnitInformationMediator : NetworkMediator {
    Event<int64_t /*unitId*/, int32_t /*level*/> NotifyCharacterLevelUp;
    Event<int64_t /*unitId*/, int32_t /*level*/, int32_t /*masterJobId*/> NotifyCharacterInformationUpdated;
    Event<int64_t /*unitId*/, const std::string&> NotifyCharacterNameUpdated;
};

}
