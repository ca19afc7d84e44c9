#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "account/sdk/LinkAuth.h"
#include "account/sdk/purchase/LinkPurchaseBridge.h"
#include "platform/core/Routine.h"

namespace QuelorLink {

// Where the server could not be asked, the player counts as a child.
struct PurchaseAvailableAnswer {
    LinkPurchaseAvailableResult Result;
    bool IsChild = false;
    std::optional<PurchaseRestriction> Restriction;
};

template <class ResultType>
struct AgeAnswer {
    ResultType Result;
    bool IsChild = true;
};

struct BirthDateAnswer {
    LinkResult Result;
    int32_t Year = -1, Month = -1;
};

struct BalanceAnswer {
    LinkResult Result;
    std::optional<QuelorLink::Balance> Balance;
};

struct BuyProductAnswer {
    LinkPurchaseResult Result;
    std::string ProductId, GameInfo, WorldName;
    int32_t PurchasedPoints = 0;
    std::optional<QuelorLink::Balance> Balance;
    bool IsAlreadyDelivered = false;
    std::optional<PurchaseRestriction> Restrictions;  // when the limit was exceeded
};

// By product id.
struct RestoreProductsAnswer {
    LinkPurchaseResult Result;
    std::vector<std::string> SucceededPurchases, FailedPurchases;
    std::optional<QuelorLink::Balance> Balance;
    std::map<std::string, LinkPurchaseResult> RestoreDetails;
};

struct ForceConsumeAnswer {
    LinkPurchaseResult Result;
    std::vector<std::string> ProductIds;
};

// Sells through the device's store, and has the server check every receipt and deliver the points. A purchase
// is consumed only after that, so one that was cut off stays in the store until it is restored.
class LinkPurchase : public Platform::Alive {
  public:
    LinkPurchase(const LinkContext& context, std::shared_ptr<LinkAuth> auth);
    // Throws until the link is initialised.
    static LinkPurchase& Get() { return LinkWrapper::Get().Purchase(); }

    Platform::Later<LinkResult> PurchaseInitialize();
    // Nothing uses it yet.
    Platform::Later<LinkPurchaseSettingAvailableResult> CheckSettingAvailable();

    // These need a session.
    Platform::Later<PurchaseAvailableAnswer> CheckPurchaseAvailable();
    // Nothing uses it yet.
    Platform::Later<AgeAnswer<LinkPurchaseAgeAvailableResult>> CheckAgeAvailable();
    Platform::Later<AgeAnswer<LinkResult>> InputAge(int32_t year, int32_t month);
    // Nothing uses it yet.
    Platform::Later<BirthDateAnswer> RequestBirthDate();
    Platform::Later<BalanceAnswer> ShowBalance();

    // These need the store initialised. Of the last three one runs at a time; another is refused at once.
    Platform::Later<FetchProductsAnswer> FetchProducts(const std::vector<std::string>& productIds);
    // The two texts come back with the delivery.
    Platform::Later<BuyProductAnswer> BuyProduct(std::string productId, std::string gameInfo,
                                                 std::string worldName);
    Platform::Later<RestoreProductsAnswer> RestoreProducts();
    // For developers: what was paid is given up without any delivery.
    Platform::Later<ForceConsumeAnswer> ForceConsume();

  private:
    struct Delivered;
    struct Listed {
        LinkBridgeResult Result;
        std::vector<Delivery> Deliveries;
    };

    LinkAPI::Field Session() const { return {"link_session_token", _auth->GetLinkSessionToken()}; }
    void NeedInitialized() const;
    Platform::Later<BalanceAnswer> AskForBalance();
    Platform::Routine<LinkPurchaseSettingAvailableResult> AskForSetting();
    Platform::Routine<PurchaseAvailableAnswer> AskForAccountStatus();

    template <class Answer>
    static Platform::Later<Answer> Run(Platform::Routine<Answer> routine, bool* running = nullptr);
    template <class Answer>
    static Platform::Routine<> RunToEnd(Platform::Routine<Answer> routine, Platform::Later<Answer> later,
                                        bool* running);

    // PaymentProcesses.cpp
    Platform::Routine<BuyProductAnswer> BuyProcess(std::string productId, std::string gameInfo,
                                                   std::string worldName);
    Platform::Routine<RestoreProductsAnswer> RestoreProcess();
    // The next purchase does not wait for it.
    Platform::Routine<RestoreProductsAnswer> WithBalance(Platform::Later<RestoreProductsAnswer> restored);
    Platform::Routine<ForceConsumeAnswer> ForceConsumeProcess();
    Platform::Routine<Delivered> SendToLinkServer(Delivery delivery);
    Platform::Routine<Listed> ListUnfinished(const char* process);
    Platform::Routine<LinkBridgeResult> Consume(Delivery delivery);
    std::string UserToken() const;

    const LinkConfig _config;
    const std::shared_ptr<LinkAPI> _api;
    const std::shared_ptr<LinkPurchaseBridge> _bridge;
    const std::shared_ptr<LinkAuth> _auth;
    bool _isInitialized = false, _isProcessRunning = false;
};

// A call to the store whose device side may fail, as that step's failure.
template <class Call>
LinkPurchaseBridge::Answered AskStore(const Call& call) {
    try {
        return call();
    } catch (const LinkException& error) {
        return AtOnce(LinkBridgeResult(LinkBridgeErrorCode::UNKNOWN, error.what()));
    }
}

}
