#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Event.h"

// The account link: it gives this installation an identity on the account server, backs it up, restores it,
// and sells the premium currency. Its operations give a Later, which is finished on the main thread; wrong
// use throws at once.
namespace QuelorLink {

struct LinkConfig {
    static constexpr const char* OSName = "android";

    std::string LinkAccessToken;
    std::string LinkBaseUrl;  // paths are put behind it as they are
    std::vector<std::string> LinkExportUrls;
    bool EnableDeviceTracking = false;
};

class LinkAPI;
class LinkAuthBridge;
class LinkDeepLinkBridge;
class LinkEnvironmentBridge;
class LinkLoggerBridge;
class LinkPurchaseBridge;

// What the link works through. What is left out is the web, or this device's own.
struct LinkContext {
    LinkConfig Config;
    std::shared_ptr<LinkAPI> API;
    std::shared_ptr<LinkAuthBridge> AuthBridge;
    std::shared_ptr<LinkPurchaseBridge> PurchaseBridge;
    std::shared_ptr<LinkDeepLinkBridge> DeepLinkBridge;
    std::shared_ptr<LinkEnvironmentBridge> EnvBridge;
    std::shared_ptr<LinkLoggerBridge> LoggerBridge;
};

namespace LinkSystem {

inline constexpr const char* LinkSDKVersion = "9.0.0-rc1";

// A second time it forgets the session; it refuses while actions wait for the main thread.
void Initialize(LinkContext context);
inline void Initialize(const LinkConfig& config) { Initialize(LinkContext{.Config = config}); }
std::optional<LinkConfig> Config();

// The link's own lines are written only while debugging, those of its requests only with both switches.
bool DebugEnabled();
void SetDebugEnabled(bool enabled);
bool LogAPIEnabled();
void SetLogAPIEnabled(bool enabled);

// From any thread. Listeners hear it on the main thread, within a frame.
void Log(const std::string& message);
void InvokeLogListeners(const std::string& message);
// Nothing uses it yet.
Platform::Subscription AddLogListener(Platform::Delegate<void(const std::string&)> listener);

// From any thread: the action runs on the main thread, in the order posted.
void PostAction(std::function<void()> action);

}

// Nothing uses it yet.
namespace LinkActivityIndicator {
void Start();
void Stop();
}

// Keeps "none" and the empty text apart in text fields that are edited by hand.
namespace Mock {
// Nothing uses these yet.
std::string EscapeNull(const std::optional<std::string>& value);
std::optional<std::string> UnescapeNull(const std::string& text);
}

}
