#pragma once

#include <cstdint>

#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

class LegacyCharacter;

// Character models for the menus. Every screen hears of every model and picks its own by the id.
struct CaptureStudioCharacterViewMediator : UIMediator {
    Event<bool /*isSuccess*/, int64_t /*characterId*/, LegacyCharacter*, const CharacterAvatarInformation&>
        NotifyCharacterViewBuildComplete;
    Request<void()> RequestBuildPlayerView;
    Request<void(int64_t characterId, const CharacterAvatarInformation&, bool attachWeapon)>
        RequestBuildCharacterView;
    Request<void(int64_t characterId)> RequestRemoveCharacterView;
};

}
