#pragma once

#include <cstdint>

#include "data/records/CharacterStatus.h"
#include "world/mediators/Mediator.h"

namespace World {

// The parameters of every character in the field.
struct StatusMediator : NetworkMediator {
    Event<int64_t /*characterUnitId*/, const CharacterStatus&> NotifyCharacterStatusUpdate;
};

}
