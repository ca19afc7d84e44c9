#pragma once

#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct CaptureStudioCharacterViewBuildCondition {
    enum Value { BuildComplete = 0, BuildFailed = 1, BuildView = 2 };
};

struct CaptureStudioCharacterViewBuildInfo {
    bool AttachWeapon = true;
    CharacterAvatarInformation AvatarInformation{};
    int64_t UnitId = 0;
};

// A character's view for a portrait is to be built, has been, or could not be.
class CaptureStudioCharacterViewBuildSequencer final : public Sequencer {
    void Setup() override;
};

}
