/*
 * Plays a store out of one JSON file: a purchase is appended to it and stays until it is consumed.
 * A sale runs from StorePurchase through Sell to AskAndCharge, which gets the price, asks the
 * player and saves; only then is the purchase reported and the answer given. Each change reads the
 * whole list, alters it and writes it back. Reports and answers go through the link's action queue
 * and keep their order there; only FetchProducts answers straight from its web call.
 */
#include "account/sdk/purchase/LocalStore.h"

#include <algorithm>

#include "data/events/DialogEvents.h"
#include "platform/system/Folders.h"
#include "platform/system/Json.h"
#include "platform/system/KeptFile.h"
#include "platform/system/Web.h"

namespace QuelorLink {

using namespace Platform;

namespace {

constexpr int32_t QuestionDialogId = 180050000, BuyButtonId = 210010000;

using Deliveries = std::vector<Delivery>;

std::string PurchasesFile() { return Folders::Data() + "/store/purchases.json"; }

Result<Deliveries> ReadPurchases() {
    Deliveries purchases;
    // The first versions of the game have kept the bare list.
    if (FromJson(KeptFile::Remains(PurchasesFile()), purchases)) return purchases;
    const auto kept = KeptFile::Read(PurchasesFile());
    if (!kept) return Failure{kept.Error()};
    // A missing file is an empty store. One that exists but gives nothing, or does not parse, is a
    // failure, and ChangePurchases then writes nothing over it.
    if (*kept ? FromJson(**kept, purchases) : !KeptFile::Exists(PurchasesFile())) return purchases;
    return Failure{"This file is damaged: " + PurchasesFile()};
}

// An unreadable file counts as nothing unconsumed here; the sale then fails at saving, after the
// player was asked.
bool IsUnconsumed(const std::string& productId) {
    const auto purchases = ReadPurchases();
    return purchases && std::ranges::find(*purchases, productId, &Delivery::ProductId) != purchases->end();
}

template <class Change>
Result<> ChangePurchases(const Change& change) {
    auto purchases = ReadPurchases();
    if (!purchases) return Failure{purchases.Error()};
    change(*purchases);
    return KeptFile::Write(PurchasesFile(), ToJson(*purchases));
}

// Each call makes a new Later unless one is handed in, as Sell does. It finishes from the queue,
// so after the reports posted before it.
LocalStore::Answered Soon(LinkBridgeResult result, LocalStore::Answered answer = {}) {
    LinkSystem::PostAction([answer, result] { answer.Finish(result); });
    return answer;
}

}

std::string LocalStore::ReceiptOf(const std::string& linkOrderId, const std::string& productId) {
    return linkOrderId + ":" + productId;
}

LocalStore::Answered LocalStore::Initialize(const LinkConfig& config) {
    // The address doubles as the mark of being initialised.
    if (!_url.empty()) throw LinkException("LINK Purchase is already initialized.");
    _url = config.LinkBaseUrl + "/store/products";
    return Soon(LinkBridgeResult::Success());
}

LocalStore::Answered LocalStore::CheckStoreAvailable() {
    const auto purchases = ReadPurchases();
    return Soon(purchases
                    ? LinkBridgeResult::Success()
                    : LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_IAB_SETUP_FAILED, purchases.Error()));
}

Later<FetchProductsAnswer> LocalStore::FetchProducts(const std::vector<std::string>& productIds) {
    const Later<FetchProductsAnswer> answer;
    Web::Send({.Url = _url}, [answer, productIds](const WebCall& call) {
        std::vector<ProductInfo> products;
        if (!call.Error().empty() || !FromJson(call.Text(), products)) {
            const LinkBridgeResult failure(LinkBridgeErrorCode::GOOGLE_PLAY_FETCH_STORE_PRODUCTS_FAILED,
                                           call.Error());
            return answer.Finish({failure.ToLinkResult(), {}});
        }
        // The server's list is cut down to the ids asked for. An unknown id is just missing from a
        // successful answer.
        std::erase_if(products, [&](const ProductInfo& product) {
            return std::ranges::find(productIds, product.ProductId) == productIds.end();
        });
        answer.Finish({LinkResult::Success(), std::move(products)});
    });
    return answer;
}

// An unconsumed product is refused before the flag is touched. Otherwise the exchange claims it,
// and a second sale meanwhile is refused and leaves it set until Sell clears it.
LocalStore::Answered LocalStore::StorePurchase(const std::string& linkOrderId, const std::string& productId,
                                               const std::string&) {
    // The server counts a purchase against its limits only once it is delivered.
    if (IsUnconsumed(productId) || std::exchange(_isSelling, true))
        return Soon(LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_MULTIPLE_BUY_REQUEST_REFUSED));
    const Answered answer;
    Tasks::Start(Sell({.LinkOrderId = linkOrderId,
                       .ProductId = productId,
                       .StoreType = GetStoreType(),
                       .Receipt = ReceiptOf(linkOrderId, productId)},
                      answer));
    return answer;
}

Routine<> LocalStore::Sell(Delivery delivery, Answered answer) {
    const LinkBridgeResult result = co_await AskAndCharge(delivery);
    // Cleared before the answer is queued, so whoever hears it can start the next sale.
    _isSelling = false;
    if (result.IsSuccess()) Report(delivery);
    Soon(result, answer);
}

Routine<LinkBridgeResult> LocalStore::AskAndCharge(Delivery delivery) {
    using namespace Tovanel::Events;
    const FetchProductsAnswer offer = co_await FetchProducts({delivery.ProductId});
    // A failed fetch gives no products either, so both cases end here.
    if (offer.Products.empty())
        co_return LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_PURCHASE_FAILED, "No such product");
    const ProductInfo& product = offer.Products.front();
    const int32_t button =
        co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::System,
                                         .MasterDialogNotificationId = QuestionDialogId,
                                         .CommentFormatParameter = {product.Title, product.LocalizedPrice},
                                         .MasterButtonIds = {CommonButton::Cancel, BuyButtonId},
                                         .DefaultButton = CommonButton::Cancel});
    if (button != BuyButtonId)
        co_return LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_PURCHASE_USER_CANCELED);
    // Saved before success is told: a cut-off after this leaves the purchase in the file for a
    // restore, and a failed write means neither a sale nor a report.
    const Result<> saved = ChangePurchases([&](Deliveries& purchases) { purchases.push_back(delivery); });
    co_return saved ? LinkBridgeResult::Success()
                    : LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_PURCHASE_FAILED, saved.Error());
}

// The delivery is copied into the action, since the list that StoreRestore reads is gone by the
// time it runs.
void LocalStore::Report(const Delivery& delivery) {
    LinkSystem::PostAction(WhileAlive(*this, [this, delivery] { OnResumeDelivery.Raise(delivery); }));
}

LocalStore::Answered LocalStore::StoreRestore() {
    const auto purchases = ReadPurchases();
    if (!purchases)
        return Soon(LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_RESTORE_FAILED, purchases.Error()));
    for (const Delivery& purchase : *purchases) Report(purchase);
    return Soon(LinkBridgeResult::Success());
}

// Purchases are matched by order id alone. If none matches, the list is written back unchanged and
// the answer is still a success, so consuming again succeeds too.
LocalStore::Answered LocalStore::StoreConsume(const Delivery& delivery) {
    const Result<> saved = ChangePurchases([&](Deliveries& purchases) {
        std::erase_if(purchases,
                      [&](const Delivery& kept) { return kept.LinkOrderId == delivery.LinkOrderId; });
    });
    return Soon(saved ? LinkBridgeResult::Success()
                      : LinkBridgeResult(LinkBridgeErrorCode::GOOGLE_PLAY_CONSUME_FAILED, saved.Error()));
}

}
