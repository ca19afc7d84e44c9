/*
 * Joins the game to the store: it remembers the last known point total, announces its changes, and
 * wraps the calls for products, purchases and restores. Until Initialize has succeeded,
 * GetProducts, CheckPurchaseAvailable, BuyProduct and Restore answer that the client is
 * unauthorized, without asking the store. Balances in the store's answers pass through TakeAnswer,
 * and totals told by the game through SetTotalPoint; both write by way of s_news and end in Post.
 * A reset clears the total, the news, the stored result and the gift callback.
 */
#include "account/PurchaseUtil.h"

#include <algorithm>

#include "data/savedata/SaveData.h"
#include "foundation/Chronicle.h"
#include "foundation/Reset.h"
#include "network/BuildInformation.h"
#include "network/http/AccountEndpoints.h"
#include "platform/core/Log.h"
#include "platform/core/Request.h"

namespace App::PurchaseUtil {

using namespace Foundation;
using namespace Platform;
using namespace QuelorLink;
using Tovanel::Events::UpdateBalanceEvent;

Delegate<void()> GiftCheckCallBack;

namespace {

// Travels with the order and comes back with the delivery.
struct GameInfo {
    std::string os_name, item_id, character_id;
    int64_t route = 0;
    FIELDS(os_name, item_id, character_id, route);
};

// None until the servers have told it of the account in play.
std::optional<int32_t> s_totalPoint;
Chronicle s_news;
std::optional<LinkResult> s_initializeResult;

const OnReset s_reset([] {
    s_totalPoint.reset();
    s_news = {};
    s_initializeResult.reset();
    GiftCheckCallBack = {};
});

// Takes the total as it was before the change. From none to 500 posts 500, from 500 to 500 posts
// nothing, and an unknown total is never posted.
void Post(std::optional<int32_t> former) {
    if (s_totalPoint && s_totalPoint != former) EventBus::Post(UpdateBalanceEvent{*s_totalPoint});
}

// The game's servers tell the total too, and may have done so since this was asked for.
void TakeAnswer(const Chronicle::Question& asked, const Balance& balance) {
    // Read before the answer is offered, so that Post stays silent if the total has not moved.
    const auto former = s_totalPoint;
    s_news.Answer(asked, [total = TovanelBalance(balance).TotalPoint()] { s_totalPoint = total; });
    Post(former);
}

bool IsAvailable() { return State() == PurchaseUtilState::Available; }
// Without a current character this is -1, and that value goes into the product request and the
// order.
int64_t CharacterId() { return Data::SaveData::CurrentCharacterId().value_or(-1); }

// Returns a second Later in place of the payment's own. The work hangs on the payment itself: it
// passes the answer on, takes the balance if there is one, then calls for the gift check, which
// also happens after a failed payment.
template <class Answer>
Later<Answer> FollowedUp(const Later<Answer>& payment) {
    const Later<Answer> answered;
    // The question is noted when the payment starts, not when it ends, so that news told in
    // between counts as newer than this balance.
    payment.WhenDone([answered, asked = s_news.Ask()](const Answer& answer) {
        answered.Finish(answer);
        if (answer.Balance) TakeAnswer(asked, *answer.Balance);
        GiftCheckCallBack();
    });
    return answered;
}

GetProductsResult::ResultCode OfListError(std::optional<Network::PurchaseProductList::Error> error) {
    using Code = GetProductsResult::ResultCode;
    // These four errors have codes of their own name.
    const auto named = error ? FromName<Code>(NameOf(*error)) : std::nullopt;
    return named.value_or(Code::LinkFailure);
}

}

TovanelBalance::TovanelBalance(const Balance& balance) {
    const MixedPoints points = balance.GetPoints("RozizIvuvo", "tovanel_wallet");
    HardPoint = points.HardCurrency;
    SoftPoint = points.SoftCurrency;
}

std::optional<int32_t> SubscribeUpdateBalance(const BalanceListener& eventListener, bool postImmediately) {
    EventBus::Subscribe(eventListener);
    // Calls the new listener directly instead of posting, so that those already subscribed do not
    // hear the same total twice.
    if (s_totalPoint && postImmediately) {
        UpdateBalanceEvent current{*s_totalPoint};
        eventListener(current);
    }
    return s_totalPoint;
}

void UnsubscribeUpdateBalance(const BalanceListener& eventListener) { EventBus::Unsubscribe(eventListener); }

void SetTotalPoint(int32_t value) {
    const auto former = s_totalPoint;
    s_news.Tell([value] { s_totalPoint = value; });
    Post(former);
}

Later<BalanceResult> GetBalance() {
    const auto taken = [asked = s_news.Ask()](const BalanceAnswer& answer) -> BalanceResult {
        // An answer without a balance leaves the known total as it was.
        if (!answer.Balance) return {answer.Result, {}};
        TakeAnswer(asked, *answer.Balance);
        return {answer.Result, TovanelBalance(*answer.Balance)};
    };
    return Converted(LinkPurchase::Get().ShowBalance(), taken);
}

PurchaseUtilState State() {
    if (!s_initializeResult) return PurchaseUtilState::Uninitialized;
    return s_initializeResult->IsSuccess() ? PurchaseUtilState::Available : PurchaseUtilState::Unavailable;
}

Routine<LinkResult> Initialize() {
    // Another account may have logged in, and the former one's answers may still come.
    s_news.Tell([] { s_totalPoint.reset(); });
    // The stored result is returned after later logins too, though the total has been forgotten by
    // then. A failure therefore keeps State at Unavailable until a reset.
    if (s_initializeResult) co_return *s_initializeResult;
    s_initializeResult = co_await LinkPurchase::Get().PurchaseInitialize();
    Log::Info(s_initializeResult->ToString());
    co_return *s_initializeResult;
}

Routine<GetProductsResult> GetProducts() {
    using namespace Network;
    using Code = GetProductsResult::ResultCode;
    if (!IsAvailable()) co_return GetProductsResult{Code::LinkUnauthorizedClient, {}};

    // Carries the answer from the callback into this coroutine: the callback finishes its copy,
    // and the wait below ends.
    const Later<PurchaseProductListResponse> listed;
    PurchaseProductListRequest({CharacterId(), BuildInformation::Load().GetStoreType()})
        .Send([listed](const PurchaseProductListResponse& response) { listed.Finish(response); });
    const PurchaseProductListResponse response = co_await listed;
    if (response.ErrorCode() != PurchaseProductList::Error::None || !response.Data ||
        !response.Data->Products)
        co_return GetProductsResult{OfListError(response.ErrorCode()), {}};

    std::vector<Types::Product> products = *response.Data->Products;
    std::vector<std::string> ids;
    for (const Types::Product& product : products) ids.push_back(product.Id);
    // The store is asked only about the products that the game's server listed, so it can narrow
    // that list but not add to it.
    const FetchProductsAnswer store = co_await LinkPurchase::Get().FetchProducts(ids);
    if (!store.Result.IsSuccess()) {
        const bool isUnauthorized = store.Result.Code() == LinkResultCode::UnauthorizedClient;
        co_return GetProductsResult{isUnauthorized ? Code::LinkUnauthorizedClient : Code::LinkFailure, {}};
    }
    // A product priced 120 stays only if the store sells the same id at exactly 120 times
    // MicrosOfOne. At 120.5 times, the division would still give 120, so the remainder has to be
    // tested as well.
    std::erase_if(products, [&](const Types::Product& product) {
        return std::ranges::none_of(store.Products, [&](const ProductInfo& sold) {
            return sold.ProductId == product.Id && sold.PriceMicros % ProductInfo::MicrosOfOne == 0 &&
                   sold.PriceMicros / ProductInfo::MicrosOfOne == product.Price;
        });
    });
    co_return GetProductsResult{Code::Success, std::move(products)};
}

Later<PurchaseAvailableAnswer> CheckPurchaseAvailable() {
    if (!IsAvailable())
        return AtOnce(PurchaseAvailableAnswer{.Result = LinkPurchaseAvailableResultCode::UnauthorizedClient});
    return LinkPurchase::Get().CheckPurchaseAvailable();
}

Later<AgeAnswer<LinkResult>> InputAge(int32_t year, int32_t month) {
    return LinkPurchase::Get().InputAge(year, month);
}

Later<BuyProductAnswer> BuyProduct(const std::string& productId, Types::PurchaseRoute route) {
    // This early answer bypasses FollowedUp, so no gift check follows it.
    if (!IsAvailable()) return AtOnce(BuyProductAnswer{.Result = LinkPurchaseResultCode::UnauthorizedClient});
    const GameInfo info{LinkConfig::OSName, productId, std::to_string(CharacterId()), int64_t(route)};
    return FollowedUp(LinkPurchase::Get().BuyProduct(productId, ToJson(info), ""));
}

Later<RestoreProductsAnswer> Restore() {
    if (!IsAvailable())
        return AtOnce(RestoreProductsAnswer{.Result = LinkPurchaseResultCode::UnauthorizedClient});
    return FollowedUp(LinkPurchase::Get().RestoreProducts());
}

}
