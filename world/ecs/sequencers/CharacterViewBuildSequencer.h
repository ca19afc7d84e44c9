#pragma once

#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct CharacterViewBuildCondition {
    enum Value { BuildComplete = 0, BuildView = 1, ViewActivate = 3 };
};

struct CharacterViewBuildInfo {
    CharacterAvatarInformation AvatarInformation{};
    bool UseCurrentInfo = false;
    int64_t UnitId = 0;
};

// A character's view is to be built, has been, or is shown again.
class CharacterViewBuildSequencer final : public Sequencer {
    void Setup() override;
};

}
