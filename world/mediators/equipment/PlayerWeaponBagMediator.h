/*
 * Declares a single query, which takes no character id and answers with shared WeaponInfo objects
 * instead of server records.
 */
#pragma once

#include <memory>
#include <vector>

#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

using PlayerWeaponBagResponse = Delegate<void(const std::vector<std::shared_ptr<WeaponInfo>>& weaponBag)>;

// The player's weapons, for the menus.
struct PlayerWeaponBagMediator : UIMediator {
    Query<void(PlayerWeaponBagResponse, LogicFailedResponse)> RequestPlayerWeaponBag;
};

}
