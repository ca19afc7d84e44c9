/*
 * Builds the link's parts from a context and carries the queue through which work from any thread
 * reaches the one that calls DequeueActions. Log lines take that way too: a line is written at
 * once, but its listeners hear it only when the queue is next run. LinkSystem is a static front
 * for the one LinkWrapper, which holds the settings, the parts and the queue.
 */
#include "account/sdk/LinkSystem.h"

#include "account/sdk/LinkAuth.h"
#include "account/sdk/LinkDeepLink.h"
#include "account/sdk/LinkWrapper.h"
#include "account/sdk/purchase/LinkPurchase.h"
#include "account/sdk/purchase/LocalStore.h"
#include "platform/core/Log.h"
#include "platform/system/Device.h"

namespace QuelorLink {

using namespace Platform;

namespace {

constexpr const char* EmptyText = "\"\"";

Event<const std::string&> s_logListeners;
// For other threads, which may not look at the event.
std::atomic<bool> s_hasHadListeners = false;
// One for each thread: while listeners run here, lines written by other threads are still posted.
thread_local bool s_listenersRun = false;

// Dropping a subscription leaves s_hasHadListeners set; only this clears it.
const Foundation::OnReset s_resetLog([] {
    s_logListeners.Clear();
    s_hasHadListeners = false;
});

}

void LinkWrapper::Initialize(LinkContext context) {
    if (std::unique_lock lock(_lock); !_postActions.empty()) {
        // The exception writes a line as it is made, for which this lock is taken.
        lock.unlock();
        throw LinkException("QuelorLink is processing something. Can not initialize now.");
    }
    Config = context.Config;
    LinkSystemObject::Get(true);
    // The gaps are filled before the parts are made, as LinkAuth and LinkPurchase are built from
    // the context as it then stands. LinkPurchase also needs the finished LinkAuth.
    if (!context.API) context.API = std::make_shared<LinkWebAPI>(context.Config);
    if (!context.AuthBridge) context.AuthBridge = std::make_shared<LinkAuthDeviceBridge>();
    if (!context.PurchaseBridge) context.PurchaseBridge = std::make_shared<LocalStore>();
    if (!context.DeepLinkBridge) context.DeepLinkBridge = std::make_shared<LinkDeepLinkDeviceBridge>();
    if (!context.EnvBridge) context.EnvBridge = std::make_shared<LinkEnvironmentBridge>();
    _logger = context.LoggerBridge ? context.LoggerBridge : std::make_shared<LinkLoggerDeviceBridge>();
    _auth = std::make_shared<LinkAuth>(context);
    _purchase = std::make_shared<LinkPurchase>(context, _auth);
    _deepLink = std::make_shared<LinkDeepLink>(context.DeepLinkBridge);
    context.AuthBridge->Initialize(context.Config);
    // Asked for only with tracking on, and after the bridge's Initialize. The device bridge would
    // otherwise create and store an id that nobody wanted.
    if (context.Config.EnableDeviceTracking) context.API->Idfv = context.AuthBridge->GetIdfv();
}

void LinkWrapper::ThrowNotInitialized() { throw LinkException("QuelorLink is not initialized."); }

void LinkWrapper::PostAction(std::function<void()> action) {
    const std::scoped_lock lock(_lock);
    _postActions.push_back(std::move(action));
}

// Runs until the queue is empty, including what the actions post meanwhile. An action that throws
// is already off the queue; the rest wait for the next call.
void LinkWrapper::DequeueActions() {
    for (;;) {
        std::unique_lock lock(_lock);
        if (_postActions.empty()) return;
        const std::function<void()> action = std::move(_postActions.front());
        _postActions.pop_front();
        // Released before the action runs, as the action may post another, which takes the same
        // lock.
        lock.unlock();
        action();
    }
}

void LinkSystem::Initialize(LinkContext context) { LinkWrapper::Get().Initialize(std::move(context)); }
std::optional<LinkConfig> LinkSystem::Config() { return LinkWrapper::Get().Config; }
bool LinkSystem::DebugEnabled() { return LinkWrapper::Get().DebugEnabled; }
void LinkSystem::SetDebugEnabled(bool enabled) { LinkWrapper::Get().DebugEnabled = enabled; }
bool LinkSystem::LogAPIEnabled() { return LinkWrapper::Get().LogAPIEnabled; }
void LinkSystem::SetLogAPIEnabled(bool enabled) { LinkWrapper::Get().LogAPIEnabled = enabled; }
void LinkSystem::PostAction(std::function<void()> action) {
    LinkWrapper::Get().PostAction(std::move(action));
}

void LinkSystem::Log(const std::string& message) {
    // With debugging off the listeners get nothing either, and exceptions leave no line.
    if (!DebugEnabled()) return;
    Platform::Log::Info("[QuelorLink] " + message);
    InvokeLogListeners(message);
}

void LinkSystem::InvokeLogListeners(const std::string& message) {
    // A listener that makes the link write a line would hear itself for ever.
    if (!s_hasHadListeners || s_listenersRun) return;
    // The message is copied, as the action runs after the caller's text may be gone.
    PostAction([message] {
        s_listenersRun = true;
        // An exception that got past this call would leave the flag set and silence the listeners
        // for lines from this thread.
        s_logListeners.RaiseSafely(message);
        s_listenersRun = false;
    });
}

Subscription LinkSystem::AddLogListener(Delegate<void(const std::string&)> listener) {
    s_hasHadListeners = true;
    return s_logListeners.Add(std::move(listener));
}

void LinkActivityIndicator::Start() { Device::ShowActivityIndicator(true); }
void LinkActivityIndicator::Stop() { Device::ShowActivityIndicator(false); }

// Keeps null and empty apart in one text: null becomes "", an empty value becomes two quote
// characters, and abc stays abc. UnescapeNull turns each of them back.
std::string Mock::EscapeNull(const std::optional<std::string>& value) {
    if (!value) return "";
    return value->empty() ? EmptyText : *value;
}

std::optional<std::string> Mock::UnescapeNull(const std::string& text) {
    if (text.empty()) return std::nullopt;
    return text == EmptyText ? "" : text;
}

}
