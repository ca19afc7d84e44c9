#pragma once

#include <optional>
#include <string>
#include <vector>

#include "account/sdk/purchase/LinkPurchase.h"
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "network/records/Shops.h"

// The game's side of the store: the balance of the premium currency, what is on offer, buying and restoring.
namespace App::PurchaseUtil {

ENUM(PurchaseUtilState, (Uninitialized, 0), (Available, 1), (Unavailable, 2));

struct TovanelBalance {
    explicit TovanelBalance(const QuelorLink::Balance& balance);
    int32_t TotalPoint() const { return QuelorLink::MixedPoints{HardPoint, SoftPoint}.TotalPoints(); }

    int32_t HardPoint = 0;  // paid
    int32_t SoftPoint = 0;  // free
};

struct BalanceResult {
    QuelorLink::LinkResult Result;
    std::optional<TovanelBalance> Balance;  // none after a failure
};

struct GetProductsResult {
    ENUM(ResultCode, (Success, 0), (LinkFailure, 1), (LinkUnauthorizedClient, 2), (FailedToGenerateId, 3),
         (InvalidRequestParameter, 4), (CharacterNotFound, 5), (ChatServerRequestFailed, 6));
    ResultCode Code{};
    std::vector<Types::Product> Products;
};

// The last known total, and everybody who follows it. Subscribing gives it too, once the servers have told
// it.
using BalanceListener = Foundation::EventBus::EventListener<Tovanel::Events::UpdateBalanceEvent>;
std::optional<int32_t> SubscribeUpdateBalance(const BalanceListener& eventListener, bool postImmediately);
void UnsubscribeUpdateBalance(const BalanceListener& eventListener);
void SetTotalPoint(int32_t value);
// Asks the server, and brings the total up to date whether or not anybody waits. Needs the link's session.
Platform::Later<BalanceResult> GetBalance();

// After each login. Asks the store once a run; a failure stays.
Platform::Routine<QuelorLink::LinkResult> Initialize();
PurchaseUtilState State();

// What the game offers this character and the store sells at the same price.
Platform::Routine<GetProductsResult> GetProducts();
Platform::Later<QuelorLink::PurchaseAvailableAnswer> CheckPurchaseAvailable();
Platform::Later<QuelorLink::AgeAnswer<QuelorLink::LinkResult>> InputAge(int32_t year, int32_t month);
// The total and the gifts follow these two, whether or not anybody still waits.
Platform::Later<QuelorLink::BuyProductAnswer> BuyProduct(const std::string& productId,
                                                         Types::PurchaseRoute route);
Platform::Later<QuelorLink::RestoreProductsAnswer> Restore();

// Called after every purchase and restore: a bonus comes as a gift.
extern Platform::Delegate<void()> GiftCheckCallBack;

}
