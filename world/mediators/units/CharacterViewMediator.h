#pragma once

#include <cstdint>

#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

using CharacterAvatarInformationResponse =
    Delegate<void(int64_t characterUnitId, const CharacterAvatarInformation&)>;

// How the characters in the field look.
struct CharacterViewMediator : NetworkMediator {
    // Tells of everybody who appears. The units bring their looks along, so no engine needs to hear it.
    Event<int64_t /*unitId*/, const CharacterAvatarInformation&> NotifyCharacterAvatarInformation;
    Event<int64_t /*unitId*/, const CharacterAvatarInformation&> NotifyCharacterAvatarUpdate;
    // The player's goes first in the queue of calls.
    Query<void(int64_t characterUnitId, CharacterAvatarInformationResponse, FailedResponse)>
        RequestPlayerAvatarInformation, RequestCharacterAvatarInformation;
};

}
