#pragma once

#include <string>
#include <vector>

#include "account/sdk/purchase/LinkPurchaseBridge.h"
#include "platform/core/Routine.h"

namespace QuelorLink {

// The store of this machine, in which no money is charged. It has its prices from the account server, and
// keeps what was bought on disk until it is consumed. Until then it does not sell the same again.
class LocalStore final : public LinkPurchaseBridge, public Platform::Alive {
  public:
    Answered Initialize(const LinkConfig& config) override;
    std::string GetStoreType() const override { return "local"; }
    Answered CheckStoreAvailable() override;
    Platform::Later<FetchProductsAnswer> FetchProducts(const std::vector<std::string>& productIds) override;
    Answered StorePurchase(const std::string& linkOrderId, const std::string& productId,
                           const std::string& userToken) override;
    Answered StoreRestore() override;
    Answered StoreConsume(const Delivery& delivery) override;

    // What the server takes as proof of a payment.
    static std::string ReceiptOf(const std::string& linkOrderId, const std::string& productId);

  private:
    Platform::Routine<> Sell(Delivery delivery, Answered answer);
    Platform::Routine<LinkBridgeResult> AskAndCharge(Delivery delivery);
    // Through the link's queue, so that a purchase is told before the answer that follows it.
    void Report(const Delivery& delivery);

    std::string _url;
    bool _isSelling = false;
};

}
