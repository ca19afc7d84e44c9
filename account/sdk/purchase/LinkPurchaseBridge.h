#pragma once

#include <string>
#include <vector>

#include "account/sdk/LinkBridges.h"
#include "account/sdk/LinkWrapper.h"
#include "account/sdk/purchase/PurchaseRecords.h"

namespace QuelorLink {

struct FetchProductsAnswer {
    LinkResult Result;
    std::vector<ProductInfo> Products;
};

// The device's store. This one is that of a device without any: it refuses everything at once.
class LinkPurchaseBridge {
  public:
    using Answered = Platform::Later<LinkBridgeResult>;

    virtual ~LinkPurchaseBridge() = default;
    virtual Answered Initialize(const LinkConfig&) { return Refused(); }
    virtual std::string GetStoreType() const { return "dummy"; }
    virtual Answered CheckStoreAvailable() { return Refused(); }
    virtual Platform::Later<FetchProductsAnswer> FetchProducts(
        const std::vector<std::string>& /*productIds*/) {
        return AtOnce(FetchProductsAnswer{LinkBridgeResult::NotImplemented().ToLinkResult(), {}});
    }

    // These two report the purchase, or all that are paid and not consumed, before they answer.
    virtual Answered StorePurchase(const std::string& /*linkOrderId*/, const std::string& /*productId*/,
                                   const std::string& /*userToken*/) {
        return Refused();
    }
    virtual Answered StoreRestore() { return Refused(); }
    Platform::Event<const Delivery&> OnResumeDelivery;

    // The store forgets the purchase.
    virtual Answered StoreConsume(const Delivery&) { return Refused(); }

  private:
    static Answered Refused() { return AtOnce(LinkBridgeResult::NotImplemented()); }
};

}
