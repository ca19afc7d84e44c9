/*
 * Queues calls, sends them to the host, repeats failed ones and hands over the answers.
 * QueueRequest puts a call in line, StartWaiting takes a slot for it, Start sends it, OnAnswer
 * repeats or reads it, and Complete delivers it, frees the slot and starts the next. _requesting
 * counts taken slots and _awaited the calls that are not quiet. Session events fill and clear the
 * ids sent as headers.
 */
#include "network/http/WebApi.h"

#include "network/BuildInformation.h"
#include "network/SystemEvents.h"
#include "network/http/Response.h"
#include "network/tcp/ConnectAgent.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Workers.h"
#include "platform/system/Web.h"

namespace Network {

using namespace Platform;

namespace {

// Reading more than this would show in a frame.
constexpr size_t LongestReadAtOnce = 16 << 10;

}

WebApi::WebApi() : SivvoStoreType(std::to_string(int(App::BuildInformation::Load().GetStoreType()))) {
    Setup();
}

void WebApi::Setup() {
    auto& events = App::SystemEvents::Get();
    _connected = events.OnConnected.Add(Bind<&WebApi::OnConnected>(this));
    _disconnected = events.OnDisconnected.Add(Bind<&WebApi::OnDisconnected>(this));
    _loggedIn = events.OnLoggedIn.Add(Bind<&WebApi::OnLoggedIn>(this));
}

void WebApi::OnConnected() { SivvoSessionId = Need(ConnectAgent::Get()).SessionToken(); }
void WebApi::OnDisconnected() {
    SivvoSessionId.clear();
    SivvoId.clear();
}
void WebApi::OnLoggedIn(int64_t characterId) { SivvoId = std::to_string(characterId); }

void WebApi::SetHost(const Url& url) {
    Log::Info(Format("SetHost({0})", url.Text()));
    _baseUri = url;
}

void WebApi::SetHost(const std::string& scheme, const std::string& host, int32_t port,
                     const std::string& apiVersion) {
    Url url;
    url.Scheme = scheme;
    url.Host = host;
    url.Port = port;
    url.Path = "/" + apiVersion;
    SetHost(url);
}

uint64_t WebApi::QueueRequest(std::shared_ptr<WebAPIRequest> call) {
    const Request request{++_lastId, std::move(call)};
    if (!request.Call->IsQuiet) {
        // Raised before counting, so the last argument is true for the first awaited call only.
        OnWebApiRequestBegin.Raise(request.Id, *request.Call, _awaited == 0);
        ++_awaited;
    }
    _waiting.Enqueue(request);
    StartWaiting();
    return request.Id;
}

void WebApi::Start(const Request& request) {
    if (!_baseUri) {
        // Answered later, like everything else, so that nobody waits for ever.
        Log::Error("There is no host yet for " + request.Call->Uri);
        PostToMain(WhileAlive(*this, [this, request] { Complete(request, 0); }));
        return;
    }
    WebRequest web;
    // Resolved at each start, so waiting and repeated calls go to the host set last.
    web.Url = _baseUri->Resolve(request.Call->Uri).Text();
    if (request.Call->Method == HTTPMethod::Post) {
        web.IsPost = true;
        web.Body = request.Call->Body;
        web.Headers = {{"Accept", "application/x-msgpack"}, {"Content-Type", "application/x-msgpack"}};
        if (!SivvoId.empty()) web.Headers.emplace_back("X-Sivvo-Id", SivvoId);
        if (!SivvoSessionId.empty()) web.Headers.emplace_back("X-Sivvo-Session-Id", SivvoSessionId);
        web.Headers.emplace_back("X-Sivvo-Store-Type", SivvoStoreType);
    }
    Web::Send(std::move(web),
              WhileAlive(*this, [this, request](const WebCall& answer) { OnAnswer(request, answer); }));
}

void WebApi::OnAnswer(const Request& request, const WebCall& answer) {
    WebAPIRequest& call = *request.Call;
    const int64_t status = answer.Status();
    // With a TryCount of 2 a call is sent three times at most. A repeat keeps its id and slot and
    // raises no second begin.
    const bool mayRepeat = call.PermitRetry && !call.IsQuiet && call.TryCount >= 1;
    if (!IsGood(status) && mayRepeat && IsOfThisSession(request)) {
        Log::Warning(
            Format("retry RequestId:{0} TryCount:{1} {2}", int64_t(request.Id), call.TryCount, call.Uri));
        --call.TryCount;
        Start(request);
    } else if (answer.Bytes().size() > LongestReadAtOnce) {
        // From 16385 bytes on, a worker reads. The shared pointer is captured, not the reference,
        // to keep the call alive.
        Workers::Run([call = request.Call, answer] { call->Read(answer.Text()); },
                     WhileAlive(*this, [this, request, status](const WorkResult<void>&) {
                         Complete(request, status);
                     }));
    } else {
        // Read comes before Deliver, as it replaces the whole response and would wipe the id and
        // status set there.
        call.Read(answer.Text());
        Complete(request, status);
    }
}

void WebApi::Complete(const Request& request, int64_t status) {
    try {
        request.Call->Deliver(request.Id, status);
        if (!IsGood(status) && !request.Call->IsQuiet && IsOfThisSession(request))
            OnWebApiRequestFailed.Raise(status);
    } catch (...) {
        Log::Exception(std::current_exception(), "The answer of " + request.Call->Uri);
    }
    // Outside the try, so that a callback that throws still gives its slot back.
    --_requesting;
    StartWaiting();
    if (request.Call->IsQuiet) return;
    // Lowered only after Deliver: if the only awaited call queues another from its callback, that
    // begin and this end both pass false.
    --_awaited;
    OnWebApiRequestEnd.Raise(request.Id, *request.Call, status, _awaited == 0);
}

void WebApi::StartWaiting() {
    // A quiet call starts only when nothing is running. Only the head is looked at, so those
    // behind it wait too.
    while (_waiting.Count() > 0 && _requesting < (_waiting.Peek().Call->IsQuiet ? 1 : MaxRequest)) {
        ++_requesting;
        Start(_waiting.Dequeue());
    }
}

}
