#pragma once

#include "world/mediators/Mediator.h"
#include "world/mediators/currency/GuildCoinBagMediator.h"

namespace World {

// The player's guild coins, for the menus.
struct PlayerGuildCoinBagMediator : UIMediator {
    Query<void(GuildCoinBagResponse, FailedResponse)> RequestGuildCoinBag;
};

}
