/*
 * Declares the one request by which the world code claims login bonuses and gets their receipts
 * back.
 */
#pragma once

#include <vector>

#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using LoginBonusResponse = Delegate<void(const std::vector<Types::LoginBonusReceipt>&)>;

// Collects the day's login bonuses.
struct LoginBonusMediator : UIMediator {
    Request<void(LoginBonusResponse)> RequestLoginBonusHandler;
};

}
