#pragma once

#include <vector>

#include "network/records/Shops.h"
#include "world/mediators/Mediator.h"

namespace World {

using GiftCheckResponse = Delegate<void(bool exist)>;
using GiftHistoryResponse = Delegate<void(const std::vector<Types::GiftReceipt>&)>;
using GiftReceiveResponse = Delegate<void(bool exist)>;

// Gifts that wait, and those received. A failure without a code is the smallest number.
struct GiftMediator : UIMediator {
    Query<void(GiftCheckResponse, FailedResponse)> RequestGiftCheck;
    Query<void(GiftHistoryResponse, FailedResponse)> RequestGiftHistory;
    Request<void(GiftReceiveResponse, FailedResponse)> RequestGiftReceive;
};

}
