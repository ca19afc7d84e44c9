#pragma once

#include <memory>
#include <string>

#include "account/sdk/LinkBridges.h"

namespace QuelorLink {

// The URLs that open the game. The device delivers them only while somebody listens here.
class LinkDeepLink : public Platform::Alive {
  public:
    enum class TokenKind { RestoreToken };
    using AcceptUrlCallback = Platform::Delegate<void(const std::string& url)>;
    using AcceptLinkTokenCallback = Platform::Delegate<void(TokenKind kind, const std::string& token)>;

    explicit LinkDeepLink(std::shared_ptr<LinkDeepLinkBridge> bridge) : _bridge(std::move(bridge)) {}
    // Throws until the link is initialised.
    static LinkDeepLink& Get();

    // Each takes the place of the former listener; none ends the listening. A restore link goes to the
    // second, where there is one.
    void AcceptUrl(AcceptUrlCallback callback = {});
    // Nothing uses it yet.
    void AcceptLinkToken(AcceptLinkTokenCallback callback = {});

  private:
    void RefreshRegistration();
    void OnAcceptDeepLink(const std::string& url);

    const std::shared_ptr<LinkDeepLinkBridge> _bridge;
    bool _callbackEnabled = false;
    AcceptUrlCallback _onAcceptUrl;
    AcceptLinkTokenCallback _onAcceptLinkToken;
};

}
