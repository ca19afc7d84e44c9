#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Obtained.h"
#include "network/records/Shops.h"
#include "world/mediators/Mediator.h"

namespace World {

using ShopListResponse = Delegate<void(const std::vector<Types::Shop>&)>;
using ShopContentListResponse = Delegate<void(const std::vector<Types::ShopContent>&)>;
using ShopHistoryResponse = Delegate<void(const std::vector<Types::ShopReceipt>&)>;

// The shops and what a purchase has brought; buying itself is a currency operation. A failure without a code
// is the smallest number.
struct ShopMediator : UIMediator {
    Event<const Types::ObtainedItemSet&> NotifyShopObtainedItem;
    Query<void(ShopListResponse, FailedResponse)> RequestShopListHandler;
    Query<void(int64_t shopId, ShopContentListResponse, FailedResponse)> RequestShopContentListHandler;
    Query<void(ShopHistoryResponse)> RequestShopHistoryHandler;
};

}
