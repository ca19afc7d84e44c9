/*
 * Declares the wardrobe traffic with the servers: two events for granted pieces, three queries and
 * two requests that change something. The queries name a character, so they can be asked for
 * others than the player; the two changes take no character id. A grant is announced as a whole
 * list, not piece by piece.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

using AccessoryBagResponse = Delegate<void(const std::vector<Types::Accessory>& accessoryBag)>;
using ArmorBagResponse = Delegate<void(const std::vector<Types::Armor>& armorBag)>;
using AvatarSetResponse =
    Delegate<void(int64_t currentSetId, const std::vector<CharacterAvatarInformation>& avatars)>;

// What the character can wear, and its saved outfits, on the servers.
struct AvatarBagMediator : NetworkMediator {
    // Carries the obtained records as granted, not bare accessories as the bag query does.
    Event<const std::vector<Types::ObtainedAccessory>&> NotifyPlayerGetNewAccessories;
    Event<const std::vector<Types::ObtainedArmor>&> NotifyPlayerGetNewArmors;
    // With the relics.
    Query<void(int64_t characterId, AccessoryBagResponse, FailedResponse)> RequestAccessoryBag;
    Query<void(int64_t characterId, ArmorBagResponse, FailedResponse)> RequestArmorBag;
    Query<void(int64_t characterId, AvatarSetResponse, FailedResponse)> RequestAvatarSet;
    Request<void(int64_t setId, SuccessResponse, FailedResponse)> RequestAvatarSetChange;
    Request<void(const CharacterAvatarInformation&, SuccessResponse, FailedResponse)>
        RequestPlayerUpdateAvatar;
};

}
