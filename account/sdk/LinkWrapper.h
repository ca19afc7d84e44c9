#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>

#include "account/sdk/LinkSystem.h"
#include "foundation/Singleton.h"
#include "platform/core/Later.h"
#include "platform/scene/Singletons.h"

namespace QuelorLink {

class LinkAuth;
class LinkDeepLink;
class LinkPurchase;

// Holds the parts of the link, and the actions that other threads leave for the main one.
class LinkWrapper : public Foundation::Singleton<LinkWrapper> {
  public:
    void Initialize(LinkContext context);

    // These throw until it is initialised.
    LinkAuth& Auth() const { return Initialized(_auth); }
    LinkPurchase& Purchase() const { return Initialized(_purchase); }
    LinkDeepLink& DeepLink() const { return Initialized(_deepLink); }

    void PostAction(std::function<void()> action);
    // Runs what was posted, also meanwhile. One that throws leaves the rest for the next frame.
    void DequeueActions();

    std::optional<LinkConfig> Config;
    std::atomic<bool> DebugEnabled = false, LogAPIEnabled = false;

  private:
    friend Singleton;
    LinkWrapper() = default;
    ~LinkWrapper() = default;

    template <class Part>
    static Part& Initialized(const std::shared_ptr<Part>& part) {
        if (!part) ThrowNotInitialized();
        return *part;
    }
    [[noreturn]] static void ThrowNotInitialized();

    std::shared_ptr<LinkAuth> _auth;
    std::shared_ptr<LinkPurchase> _purchase;
    std::shared_ptr<LinkDeepLink> _deepLink;
    std::shared_ptr<LinkLoggerBridge> _logger;
    std::mutex _lock;
    std::deque<std::function<void()>> _postActions;
};

// The link's place in the frame: it runs the posted actions, and the payments run on it.
class LinkSystemObject : public Platform::SingletonComponent<LinkSystemObject> {
  public:
    static constexpr Platform::SingletonOptions Options{
        .Persistent = true, .CreateOnRequest = true, .Name = "QuelorLinkWrapper"};

    void OnUpdate() override { LinkWrapper::Get().DequeueActions(); }
};

// What `convert` makes of an operation's answer, once that has come.
template <class From, class Convert>
auto Converted(const Platform::Later<From>& operation, Convert convert) {
    const Platform::Later<std::invoke_result_t<Convert&, const From&>> converted;
    operation.WhenDone([converted, convert](const From& answer) { converted.Finish(convert(answer)); });
    return converted;
}

template <class T>
Platform::Later<T> AtOnce(T answer) {
    const Platform::Later<T> done;
    done.Finish(std::move(answer));
    return done;
}

}
