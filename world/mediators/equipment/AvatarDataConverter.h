#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Characters.h"
#include "world/ecs/components/CharacterAvatarInformation.h"

namespace World {

// From the ids that the servers keep of a look to the parts that show it. What master data lacks is logged
// and left empty.
struct AvatarDataConverter {
    static CharacterAvatarInformation BuildCharacterViewInformation(const Types::Avatar& avatar);
    // Without digest and weapon.
    static CharacterAvatarInformation BuildCharacterViewInformation(const Types::AvatarSet& avatarSet);
    static Types::Avatar ToAvatar(const CharacterAvatarInformation& info);
    static Types::AvatarSet ToAvatarSet(const CharacterAvatarInformation& info);

    // The later of two pieces for one slot is worn.
    static void SetupArmorInfo(CharacterAvatarInformation& info, const std::vector<int64_t>& armorIds);
    static void SetupAccessoryInfo(CharacterAvatarInformation& info,
                                   const std::vector<int64_t>& accessoryIds);
};

}
