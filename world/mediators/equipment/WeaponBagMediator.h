#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using WeaponBagResponse = Delegate<void(const std::vector<Types::Weapon>& weaponBag)>;

// The player's weapons, from the servers.
struct WeaponBagMediator : NetworkMediator {
    Event<const std::vector<Types::ObtainedWeapon>&> NotifyPlayerGetNewWeapons;
    // Those of the deck that the player carries.
    Event<const std::vector<Types::Weapon>&> NotifyPlayerSyncWeaponBag;
    Query<void(int64_t characterId, WeaponBagResponse, FailedResponse)> RequestWeaponBag;
};

}
