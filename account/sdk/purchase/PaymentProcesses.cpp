/*
 * Takes a purchase through its stages: the server issues an order id, the store sells under it,
 * the server judges the receipt and delivers, and the store then consumes the purchase. The
 * store's answer says only whether it worked; the purchase itself arrives through
 * OnResumeDelivery, so buying and listing subscribe before they call the store. Restoring runs the
 * later stages for each purchase still unconsumed, and force consuming goes from the listing
 * straight to the store. Buying and restoring both go by Delivered when they decide whether to
 * consume.
 */
#include <algorithm>
#include <array>
#include <openssl/evp.h>
#include <openssl/sha.h>

#include "account/sdk/purchase/LinkPurchase.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

// Buying, restoring and giving up. Nothing is tried again inside one: what was cut off is for the next
// restore.
namespace QuelorLink {

using namespace Platform;
using enum LinkAPIErrorCode;
using Code = LinkPurchaseResultCode;

namespace {

struct IssuedOrder {
    std::string link_order_id;
    FIELDS(link_order_id);
};

// "CREATED" is a new delivery and "OK" one made before, as when a purchase was delivered but cut
// off before it was consumed, and a restore sends it again. Both count as success.
struct DeliverResult {
    std::string result, game_info, world_name;
    PointEntry point;
    std::vector<PointEntry> balance;
    FIELDS(result, game_info, world_name, point, balance);

    bool IsCreated() const { return CodeNameOf(result) == "CREATED"; }
    bool IsAlreadyDelivered() const { return CodeNameOf(result) == "OK"; }
};

void LogStep(const std::string& step, const LinkResultBase& result) {
    LinkSystem::Log(Format("{0} result: {1}", step, result.ToString()));
}

BuyProductAnswer FailedBuy(LinkPurchaseResult result, std::optional<PurchaseRestriction> restrictions = {}) {
    LogStep("BuyProcess failed.", result);
    return {.Result = std::move(result), .Restrictions = std::move(restrictions)};
}

// The codes of both stores are folded into one reason each, and the rest become a failed launch.
// BuyProcess keeps the store's own result beside the reason.
Code OfStoreFailure(LinkBridgeErrorCode code) {
    using enum LinkBridgeErrorCode;
    if (code == APP_STORE_PURCHASE_USER_CANCELED || code == GOOGLE_PLAY_PURCHASE_USER_CANCELED)
        return Code::UserCanceled;
    if (code == APP_STORE_MULTIPLE_BUY_REQUEST_REFUSED || code == GOOGLE_PLAY_MULTIPLE_BUY_REQUEST_REFUSED)
        return Code::MultipleBuyRequestRefused;
    return Code::LaunchStorePurchaseFailed;
}

// One equal id is enough, but an empty one proves nothing: two purchases without order ids and
// with transactions "T1" and "T2" are different, though their order ids are equal as texts.
bool IsSamePurchase(const Delivery& a, const Delivery& b) {
    return (!a.LinkOrderId.empty() && a.LinkOrderId == b.LinkOrderId) ||
           (!a.StoreTransactionId.empty() && a.StoreTransactionId == b.StoreTransactionId);
}

}

// There are three outcomes: success with Goods; DeliverFailed without Goods, which is settled and
// so consumed; and other failures, which leave the purchase in the store.
struct LinkPurchase::Delivered {
    LinkPurchaseResult Result;
    std::optional<DeliverResult> Goods;

    // The server has taken the receipt, even if it could not deliver.
    bool IsSettled() const { return Result.IsSuccess() || Result.Code() == Code::DeliverFailed; }
};

// What the store knows the player by.
std::string LinkPurchase::UserToken() const {
    const std::string text = _config.LinkAccessToken + "|" + _auth->Uid();
    std::array<uint8_t, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
    // Base64 turns the 32 bytes into 44 characters and EVP_EncodeBlock writes a zero behind them,
    // so 45 of the 64 bytes are used. It returns 44, which keeps the zero out of the token.
    std::array<uint8_t, 2 * SHA256_DIGEST_LENGTH> base64;
    return {base64.begin(), base64.begin() + EVP_EncodeBlock(base64.data(), digest.data(), digest.size())};
}

Routine<LinkPurchase::Delivered> LinkPurchase::SendToLinkServer(Delivery delivery) {
    auto [result, goods] =
        co_await _api->Call<DeliverResult>(LinkAPI::Post, "/purchase/orders",
                                           {Session(),
                                            {"link_order_id", delivery.LinkOrderId},
                                            {"store_type", delivery.StoreType},
                                            {"receipt", delivery.Receipt},
                                            {"store_transaction_id", delivery.StoreTransactionId},
                                            {"signature", delivery.Signature},
                                            {"link_order_id_stored_type", delivery.LinkOrderIdStoredType}});
    // A success with an unknown code must not pass for a delivery, or the purchase would be
    // consumed without goods. It is rebuilt as a result from that code and goes through the table
    // below.
    if (result.IsSuccess() && !goods.IsCreated() && !goods.IsAlreadyDelivered())
        result = LinkAPIResult::Build(goods.result, "Unknown successful response");
    LogStep("Process.SendToLinkServer", result);
    if (result.IsSuccess()) co_return Delivered{Code::Success, goods};
    // Of these codes only DeliverFailed is settled. A deferred or incorrect receipt is not
    // consumed, so the next restore can send it again.
    co_return Delivered{
        result.To<LinkPurchaseResult>({{PURCHASE_DISABLED, Code::PurchaseDeferred},
                                       {PURCHASE_DEFERRED, Code::PurchaseDeferred},
                                       {PURCHASE_INCORRECT, Code::IncorrectReceipt},
                                       {PURCHASE_EMPTY_IN_APP_RECEIPT, Code::IncorrectReceipt},
                                       {PURCHASE_ALREADY_JUDGED, Code::IncorrectReceipt},
                                       {PURCHASE_DELIVER_FAILED, Code::DeliverFailed}},
                                      Code::SendReceiptFailed),
        {}};
}

Routine<LinkBridgeResult> LinkPurchase::Consume(Delivery delivery) {
    co_return co_await AskStore([&] { return _bridge->StoreConsume(delivery); });
}

Routine<LinkPurchase::Listed> LinkPurchase::ListUnfinished(const char* process) {
    const std::string step = std::string(process) + ".LaunchStoreRestore";
    LinkSystem::Log(step);
    Listed listed;
    // Added before StoreRestore is called, since the purchases come before its answer. It writes
    // into listed and is declared after it, so it ends first. A purchase reported twice is kept
    // once, as first reported.
    const Subscription listening = _bridge->OnResumeDelivery.Add([&](const Delivery& delivery) {
        const auto isSame = [&](const Delivery& known) { return IsSamePurchase(known, delivery); };
        if (std::ranges::none_of(listed.Deliveries, isSame)) listed.Deliveries.push_back(delivery);
    });
    listed.Result = co_await AskStore([this] { return _bridge->StoreRestore(); });
    LogStep(step, listed.Result);
    co_return listed;
}

Routine<BuyProductAnswer> LinkPurchase::BuyProcess(std::string productId, std::string gameInfo,
                                                   std::string worldName) {
    LinkSystem::Log("BuyProcess.IssueLinkOrderId");
    const auto [issued, order] =
        co_await _api->Call<IssuedOrder>(LinkAPI::Post, "/purchase/orders/identifier",
                                         {Session(),
                                          {"game_info", gameInfo},
                                          {"product_id", productId},
                                          {"world_name", worldName},
                                          {"store_type", _bridge->GetStoreType()}});
    LogStep("BuyProcess.IssueLinkOrderId", issued);
    if (!issued.IsSuccess()) {
        co_return FailedBuy(
            issued.To<LinkPurchaseResult>({{NOT_FOUND, Code::NotFound},
                                           {RETRY_LIMIT_EXCEEDED, Code::IssueOrderFailed},
                                           {PURCHASE_LIMIT_EXCEEDED, Code::PurchaseLimitExceeded},
                                           {PURCHASE_BIRTH_DATE_NOT_REGISTERED, Code::BirthDateNotRegistered},
                                           {PURCHASE_DISABLED, Code::PurchaseDisabled},
                                           {PURCHASE_STORE_TYPE_DISABLED, Code::PurchaseStoreTypeDisabled},
                                           {PURCHASE_BANNED, Code::PurchaseBanned}}),
            issued.Code() == PURCHASE_LIMIT_EXCEEDED ? issued.Restrictions : std::nullopt);
    }
    // A success without an id is no order, and the store is not asked to sell under an empty one.
    if (order.link_order_id.empty()) co_return FailedBuy(Code::IssueOrderFailed);
    // These values stand until the store reports the purchase; the report replaces them whole and
    // brings the receipt.
    Delivery delivery{
        .LinkOrderId = order.link_order_id, .ProductId = productId, .StoreType = _bridge->GetStoreType()};
    LinkSystem::Log("link_order_id = " + delivery.LinkOrderId);

    LinkSystem::Log("BuyProcess.LaunchStorePurchase");
    Subscription listening =
        _bridge->OnResumeDelivery.Add([&](const Delivery& reported) { delivery = reported; });
    const LinkBridgeResult paid = co_await AskStore(
        [&] { return _bridge->StorePurchase(order.link_order_id, productId, UserToken()); });
    // Ended before the delivery is sent: a later report could otherwise replace it between sending
    // and consuming, and a purchase that the server has not seen would be consumed.
    listening.End();
    LogStep("BuyProcess.LaunchStorePurchase", paid);
    if (!paid.IsSuccess()) co_return FailedBuy({OfStoreFailure(paid.Code()), paid});

    LinkSystem::Log("BuyProcess.SendReceiptToLinkServer");
    const Delivered delivered = co_await SendToLinkServer(delivery);
    if (!delivered.IsSettled()) co_return FailedBuy(delivered.Result);

    LinkSystem::Log("BuyProcess.ConfirmTransactions");
    const LinkBridgeResult consumed = co_await Consume(delivery);
    LogStep("BuyProcess.ConfirmTransactions", consumed);

    LinkSystem::Log("BuyProcess.CleanupProcess");
    // A failed consume outranks the delivery's own result, but the goods are still handed over
    // below. So ConsumeFailed can come with points that were delivered.
    const auto result =
        consumed.IsSuccess() ? delivered.Result : LinkPurchaseResult(Code::ConsumeFailed, consumed);
    if (!delivered.Goods) co_return BuyProductAnswer{.Result = result, .ProductId = productId};
    const DeliverResult& goods = *delivered.Goods;
    co_return BuyProductAnswer{result,
                               productId,
                               goods.game_info,
                               goods.world_name,
                               goods.point.Points,
                               Balance{goods.balance},
                               goods.IsAlreadyDelivered(),
                               std::nullopt};
}

Routine<RestoreProductsAnswer> LinkPurchase::RestoreProcess() {
    LinkSystem::Log("RestoreProcess started.");
    RestoreProductsAnswer answer;
    const Listed listed = co_await ListUnfinished("RestoreProcess");
    if (!listed.Result.IsSuccess()) {
        answer.Result = {Code::LaunchStoreRestoreFailed, listed.Result};
        LogStep("RestoreProcess failed.", answer.Result);
        co_return answer;
    }

    // What is lost comes before what another restore may bring.
    Code failure = Code::ConsumeFailed;
    for (size_t left = listed.Deliveries.size(); const Delivery& delivery : listed.Deliveries) {
        LinkSystem::Log(Format("RestoreProcess.SendReceiptsToLinkServer receipts: {0}", left--));
        const Delivered delivered = co_await SendToLinkServer(delivery);
        // The deliveries are sent one after another, so the balance of the last one delivered is
        // the newest and stands.
        if (delivered.Goods) answer.Balance = Balance{delivered.Goods->balance};
        LinkPurchaseResult result = delivered.Result;
        if (delivered.IsSettled()) {
            if (!delivered.Goods)
                Log::Error("Paid, but the server could not deliver: " + delivery.ToString());
            LinkSystem::Log("RestoreProcess.ConfirmTransaction");
            const LinkBridgeResult consumed = co_await Consume(delivery);
            LogStep("RestoreProcess.ConfirmTransaction", consumed);
            if (!consumed.IsSuccess()) result = {Code::ConsumeFailed, consumed};
        }
        // Looked at after consuming: a purchase that could be neither delivered nor consumed is
        // ConsumeFailed by now, as the store still has it and another restore may bring it.
        if (result.Code() == Code::DeliverFailed) failure = Code::DeliverFailed;
        (result.IsSuccess() ? answer.SucceededPurchases : answer.FailedPurchases)
            .push_back(delivery.ProductId);
        // Keyed by product, so of two purchases of one product the later result stands, while the
        // lists above hold both.
        answer.RestoreDetails[delivery.ProductId] = result;
    }

    LinkSystem::Log("RestoreProcess.CleanupProcess");
    // With one success, one SendReceiptFailed and one DeliverFailed the whole is DeliverFailed;
    // without the last it is ConsumeFailed. The reason for each product is in RestoreDetails.
    answer.Result = answer.FailedPurchases.empty() ? Code::Success : failure;
    co_return answer;
}

Routine<RestoreProductsAnswer> LinkPurchase::WithBalance(Later<RestoreProductsAnswer> restored) {
    RestoreProductsAnswer answer = co_await restored;
    // A restore that delivered has its balance already, and after a failed store listing none is
    // asked for. A restore that found nothing still asks, and if that request fails Balance stays
    // empty and the result is unchanged.
    if (answer.Balance || answer.Result.Code() == Code::LaunchStoreRestoreFailed) co_return answer;
    LinkSystem::Log("RestoreProcess.EnsureBalance");
    answer.Balance = (co_await AskForBalance()).Balance;
    co_return answer;
}

Routine<ForceConsumeAnswer> LinkPurchase::ForceConsumeProcess() {
    LinkSystem::Log("ForceConsumeCallback started.");
    ForceConsumeAnswer answer{Code::Success, {}};
    const Listed listed = co_await ListUnfinished("ForceConsumeProcess");
    for (const Delivery& delivery : listed.Deliveries) {
        LinkSystem::Log("ForceConsumeProcess.ConfirmTransactions");
        const LinkBridgeResult consumed = co_await Consume(delivery);
        LinkSystem::Log("ForceConsumeProcess: force consumed delivery " + delivery.ToString());
        LogStep("ForceConsumeProcess.ConfirmTransactions", consumed);
        // A purchase whose consuming failed is left out, so the ids tell what was really given up.
        if (consumed.IsSuccess()) answer.ProductIds.push_back(delivery.ProductId);
    }
    LinkSystem::Log("ForceConsumeProcess.CleanupProcess");
    co_return answer;
}

}
