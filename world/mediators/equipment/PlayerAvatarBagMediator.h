/*
 * Declares what a dressing menu can ask for: one query that brings outfits, weapon and bags
 * together, and two requests to save or switch an outfit. The weapon comes as a separate value,
 * since saved outfits hold none.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

using PlayerAvatarBagResponse =
    Delegate<void(int64_t currentSetId, const std::vector<CharacterAvatarInformation>& avatarSets,
                  AvatarPartId mainWeaponId, const std::vector<Types::Armor>& armorBag,
                  const std::vector<Types::Accessory>& accessoryBag)>;

// All that dressing needs.
struct PlayerAvatarBagMediator : UIMediator {
    // Answers once the character in the field has its looks.
    Query<void(PlayerAvatarBagResponse, LogicFailedResponse)> RequestPlayerAvatarBag;
    Request<void(const CharacterAvatarInformation&, SuccessResponse, FailedResponse)>
        RequestPlayerUpdateAvatar;
    // Its failure type differs from that of the update above.
    Request<void(int64_t setId, SuccessResponse, LogicFailedResponse)> RequestPlayerAvatarSetChange;
};

}
