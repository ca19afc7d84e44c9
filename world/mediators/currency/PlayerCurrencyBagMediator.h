#pragma once

#include <cstdint>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"

namespace World {

// Only guild coins expire: for all others the last two are -1.
using PlayerCurrencyItemResponse = Delegate<void(int64_t num, int64_t nextRevokingNum, int64_t nextExpireAt)>;

// How much the player holds of any currency. One that has no master id goes by -1.
struct PlayerCurrencyBagMediator : UIMediator {
    Event<Types::ItemCategory, int32_t /*masterId*/, int64_t /*num*/, int64_t /*nextRevokingNum*/,
          int64_t /*nextExpireAt*/>
        NotifyCurrencyItemHandler;
    Query<void(Types::ItemCategory, int32_t masterId, PlayerCurrencyItemResponse, FailedResponse)>
        RequestPlayerCurrencyItem;
    // A screen tells that the time of expiry has come.
    Request<void(Types::ItemCategory)> NotifyPlayerCurrencyExpire;
};

}
