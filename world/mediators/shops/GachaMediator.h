#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Gachas.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using GachaListResponse = Delegate<void(const std::vector<Types::Gacha>&)>;
// A gacha outside its schedule may come without its record.
using GachaGetResponse =
    Delegate<void(const std::optional<Types::Gacha>&, const std::vector<Types::GachaPickup>&)>;
using GachaHistoryResponse = Delegate<void(const std::vector<Types::GachaReceipt>&)>;
using GachaProbabilityListResponse = Delegate<void(const std::vector<Types::GachaRarityProbability>&)>;

// The gachas and what a draw has brought; drawing itself is a currency operation. A failure without a code
// is the smallest number.
struct GachaMediator : UIMediator {
    // Null for what the draw did not bring.
    Event<const Types::ObtainedItemSet* /*byGacha*/, const Types::ObtainedItemSet* /*byOmake*/,
          const Types::ObtainedItemSet* /*byAppendix*/>
        NotifyGachaObtainedItem;
    Query<void(GachaListResponse, FailedResponse)> RequestGachaListHandler;
    Query<void(int64_t gachaId, GachaGetResponse, FailedResponse)> RequestGachaGetHandler;
    Query<void(int64_t gachaId, GachaProbabilityListResponse, FailedResponse)>
        RequestGachaProbabilityListHandler;
    Query<void(GachaHistoryResponse)> RequestGachaHistoryHandler;
};

}
