#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

using GuildCoinBagResponse = Delegate<void(int64_t num, int64_t nextRevokingNum, int64_t nextExpireAt)>;

// The player's guild coins, from the servers.
struct GuildCoinBagMediator : NetworkMediator {
    Event<int64_t /*balance*/> NotifyObtainGuildCoin;
    Query<void(GuildCoinBagResponse, FailedResponse)> RequestGuildCoinBag;
};

}
