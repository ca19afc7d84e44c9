#pragma once

#include <optional>
#include <string>

#include "account/sdk/LinkResults.h"
#include "account/sdk/LinkSystem.h"

// What the link needs of the device. Each base is the bridge of a device that has no such thing.
namespace QuelorLink {

ENUM(LinkBridgeErrorCode, (SUCCESS, 0), (NOT_IMPLEMENTED, 1), (APP_STORE_STOREKIT_UNAVAILABLE, 2),
     (APP_STORE_INPUT_AGE_USER_CANCELED, 3), (APP_STORE_PURCHASE_USER_CANCELED, 4),
     (APP_STORE_ITEM_FETCH_FAILED, 5), (APP_STORE_BUY_TRANSACTION_DEFERRED, 6),
     (APP_STORE_RECEIPT_REFRESH_FAILED, 7), (APP_STORE_RECEIPT_NOT_FOUND, 8), (APP_STORE_PURCHASE_FAILED, 9),
     (APP_STORE_RESTORE_FAILED, 10), (APP_STORE_MULTIPLE_BUY_REQUEST_REFUSED, 11),
     (APP_STORE_ORDER_ID_WRITE_FAILED, 12), (GOOGLE_PLAY_INCORRECT_PURCHASE_CONFIG, 13),
     (GOOGLE_PLAY_IAB_SETUP_FAILED, 14), (GOOGLE_PLAY_IAB_DISPOSED, 15),
     (GOOGLE_PLAY_PURCHASE_RESTRICTED, 16), (GOOGLE_PLAY_PURCHASE_FAILED, 17),
     (GOOGLE_PLAY_PURCHASE_USER_CANCELED, 18), (GOOGLE_PLAY_PURCHASE_FLOW_CONFLICTED, 19),
     (GOOGLE_PLAY_MULTIPLE_BUY_REQUEST_REFUSED, 20), (GOOGLE_PLAY_RESTORE_FAILED, 21),
     (GOOGLE_PLAY_CONSUME_FAILED, 22), (GOOGLE_PLAY_FETCH_STORE_PRODUCTS_FAILED, 23), (UNKNOWN, 24));

class LinkBridgeResult final : public LinkResultOf<LinkBridgeResult, LinkBridgeErrorCode> {
  public:
    LinkBridgeResult(LinkBridgeErrorCode code = LinkBridgeErrorCode::UNKNOWN, std::string detail = {})
        : LinkResultOf(code), _detail(std::move(detail)) {}
    static LinkBridgeResult NotImplemented();
    // By the device's name for an error; none is a success.
    static LinkBridgeResult Build(const std::optional<std::string>& name, std::string detail);

    std::string Detail() const override { return _detail; }
    std::string ToString() const override;
    LinkResult ToLinkResult() const;

  private:
    std::string _detail;
};

// Keeps the device token, which opens the account; this one only in memory. Empty is none.
class LinkAuthBridge {
  public:
    virtual ~LinkAuthBridge() = default;
    virtual void Initialize(const LinkConfig&) {}
    virtual std::string GetIdfv() { return ""; }
    virtual std::string GetLinkDeviceToken() { return _linkDeviceToken; }
    virtual void SetLinkDeviceToken(const std::string& token) { _linkDeviceToken = token; }

  private:
    std::string _linkDeviceToken;
};

// Keeps it twice among the player's things, for his eyes only. Throws where it can't.
class LinkAuthDeviceBridge final : public LinkAuthBridge {
  public:
    std::string GetIdfv() override;
    std::string GetLinkDeviceToken() override;
    void SetLinkDeviceToken(const std::string& token) override;
};

// Hands over the URLs that open the game.
class LinkDeepLinkBridge {
  public:
    using AcceptDeepLinkCallback = Platform::Delegate<void(const std::string& url)>;

    virtual ~LinkDeepLinkBridge() = default;
    // Without a callback it stops.
    virtual void AcceptDeepLink(AcceptDeepLinkCallback = {}) {}
};

class LinkDeepLinkDeviceBridge final : public LinkDeepLinkBridge {
  public:
    // The game is opened with this link, as by `./run --link URL`. It is held until somebody listens.
    static void Open(std::string url);
    void AcceptDeepLink(AcceptDeepLinkCallback callback) override;
};

// Tokens from whoever launched the game; empty is none.
class LinkEnvironmentBridge {
  public:
    virtual ~LinkEnvironmentBridge() = default;
    virtual std::string LinkLoginToken() const { return ""; }
    virtual std::string LinkRestoreToken() const { return ""; }
};

// The device's own log.
class LinkLoggerBridge {
  public:
    virtual ~LinkLoggerBridge() = default;
    virtual void NativeLog(const std::string&) {}
    // Whether the link's log listeners hear it too.
    bool NativeLogListenerEnabled = false;
};

class LinkLoggerDeviceBridge final : public LinkLoggerBridge {
  public:
    void NativeLog(const std::string& message) override;
};

}
