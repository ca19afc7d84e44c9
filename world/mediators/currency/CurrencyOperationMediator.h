/*
 * Declares the requests that spend currency on a gacha draw, a teleport to a friend or a shop
 * purchase, with the type of callback that answers each. The requests stand in a plain struct,
 * which the mediator inherits.
 */
#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Areas.h"
#include "network/records/Gachas.h"
#include "network/records/Quests.h"
#include "network/records/Shops.h"
#include "world/mediators/Mediator.h"

namespace World {

// Each says what is left of the currency that paid. An effect id of -1 is none.
using GachaDrawResponse = Delegate<void(const std::optional<Types::Gacha>&, Types::GachaResultCode,
                                        const std::optional<Types::GachaConsumedItem>&, int64_t effectId)>;
using FriendTeleportResponse =
    Delegate<void(Types::TeleportByFriendWarpResultCode, const std::optional<Types::AcceptingQuest>&,
                  const std::optional<Types::QuestAcceptanceResourceResult>&)>;
using ShopContentPurchaseResponse =
    Delegate<void(Types::ShopResultCode, const std::optional<Types::ShopConsumedResource>& resourceResult,
                  const Types::ShopContent&)>;

// What costs currency. A refusal comes through the same callback as a success.
struct CurrencyOperations {
    // In the answer both the gacha and the consumed item may be empty, so the callback must test
    // them before use.
    Request<void(int64_t gachaId, Types::GachaConsumedItemCategory,
                 std::optional<int64_t> consumedItemMasterId, int64_t consumedItemAmount, GachaDrawResponse)>
        RequestGachaDraw;
    // The quest id and the resource may be empty on the way out, as may the quest and the resource
    // result on the way back.
    Request<void(int64_t targetCharacterId, Types::TeleportByFriendWarpPattern,
                 std::optional<int64_t> masterQuestId, const std::optional<Types::QuestAcceptanceResource>&,
                 FriendTeleportResponse)>
        RequestFriendTeleport;
    // The answer carries the shop content whatever the code, but the resource result may be empty.
    Request<void(int64_t masterShopContentId, const Types::ShopConsumedResource&,
                 ShopContentPurchaseResponse)>
        RequestShopContentPurchase;
};

struct CurrencyOperationMediator : NetworkMediator, CurrencyOperations {};

}
