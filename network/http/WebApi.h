#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/Singleton.h"
#include "foundation/collections/PriorityQueue.h"
#include "platform/core/Event.h"
#include "platform/system/Url.h"

namespace Platform {
class WebCall;
}

namespace Network {

enum class HTTPMethod { Get, Post };

// One call on its way through the queue.
struct WebAPIRequest {
    std::string Uri;  // begins with a slash
    HTTPMethod Method = HTTPMethod::Post;
    std::string Body;      // not sent with a Get
    int32_t Priority = 0;  // larger ones are served earlier
    bool PermitRetry = true;
    static constexpr int32_t UsualTryCount = 3;
    int32_t TryCount = UsualTryCount;  // how often a failed attempt may still be repeated
    // Nobody waits for it: it goes when no other is under way, is tried once, and fails for its caller alone.
    bool IsQuiet = false;

    virtual ~WebAPIRequest() = default;
    // Reads the body of the last attempt: on a worker where that takes long.
    virtual void Read(std::string_view bytes) = 0;
    // Hands the answer over, on the main thread.
    virtual void Deliver(uint64_t requestId, int64_t status) = 0;
};

// The one way to the HTTP API: at most three calls at once, the others wait by priority, and what fails is
// tried again at once.
class WebApi : public Foundation::Singleton<WebApi>, public Platform::Alive {
  public:
    static constexpr uint64_t MaxRequest = 3;

    // Where the service is: before the first call.
    void SetHost(const Platform::Url& url);
    void SetHost(const std::string& scheme, const std::string& host, int32_t port,
                 const std::string& apiVersion);
    const std::optional<Platform::Url>& BaseUri() const { return _baseUri; }

    // Follows who is connected and logged in; any number of calls listen once. To be repeated when the
    // system's events have been reset.
    void Setup();

    uint64_t QueueRequest(std::shared_ptr<WebAPIRequest> request);
    // The calls under way are not tried again, and their failure concerns only their callers.
    void EndSession() { _lastIdOfFormerSessions = _lastId; }

    // Who is calling; headers that are not set are not sent.
    std::string SivvoSessionId;
    std::string SivvoId;
    std::string SivvoStoreType;

    // None of these tells of a quiet call.
    Platform::Event<uint64_t, const WebAPIRequest&, bool> OnWebApiRequestBegin;  // the first of several
    Platform::Event<uint64_t, const WebAPIRequest&, int64_t, bool>
        OnWebApiRequestEnd;  // its status; the last
    Platform::Event<int64_t> OnWebApiRequestFailed;

  private:
    friend Singleton;
    WebApi();
    ~WebApi() = default;

    struct Request {
        uint64_t Id = 0;
        std::shared_ptr<WebAPIRequest> Call;
        bool operator<(const Request& other) const {
            if (Call->IsQuiet != other.Call->IsQuiet) return Call->IsQuiet;
            return Call->Priority < other.Call->Priority;
        }
    };

    void OnConnected();
    void OnDisconnected();
    void OnLoggedIn(int64_t characterId);

    bool IsOfThisSession(const Request& request) const { return request.Id > _lastIdOfFormerSessions; }
    void Start(const Request& request);
    void OnAnswer(const Request& request, const Platform::WebCall& answer);
    void Complete(const Request& request, int64_t status);
    void StartWaiting();

    Platform::Subscription _connected, _disconnected, _loggedIn;
    std::optional<Platform::Url> _baseUri;
    Foundation::PriorityQueue<Request> _waiting;
    uint64_t _lastId = 0, _lastIdOfFormerSessions = 0;
    uint64_t _awaited = 0;     // accepted, not quiet, and not ended
    uint64_t _requesting = 0;  // with an attempt under way
};

}
