#pragma once

#include <vector>

#include "platform/core/Result.h"
#include "server/content/Rows.h"

namespace Server {

using ContentRow = Data::ShopContentTable::ContentRecord;

// What a shop hands over for it.
std::vector<Item> GoodsOf(const ContentRow& row);

// Fails where the master rows promise what there is not: as a reward, in a shop or by a recipe. Only the
// build asks.
Platform::Result<> CheckRewards();

}
