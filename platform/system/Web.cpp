/*
 * Carries out web requests with libcurl and gives the answers to callbacks in the loop.
 * Web::Send() pairs a shared WebCall::State with a Transfer, which goes from _new to _waiting to
 * _running as its queue allows; its outcome lands in _finished. HandOver() then copies the outcome
 * into the state and calls back. Pass() does the libcurl work, on a thread of its own or, by hand,
 * in the loop's steps. _lock guards _new and _finished, which both sides touch; what else the
 * passes use is theirs until the thread is joined.
 */
#include "platform/system/Web.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <curl/curl.h>
#include <limits>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/NewFile.h"
#include "platform/system/Sockets.h"
#include "platform/system/Url.h"
#include "platform/system/WebByHand.h"

namespace Platform {

namespace {

// This limit and the next apply to requests that name no timeout of their own.
constexpr double SecondsToConnect = 10;
constexpr double SecondsWithoutAByte = 30;
constexpr int UsualRedirects = 10;
// A page may never end. What the game itself keeps in memory is far shorter.
constexpr int64_t LongestInMemory = 256 << 20;

// How a call came out.
struct Outcome {
    int status = 0;
    std::string error;
    // Set for failed connections and timeouts, not for HTTP errors or for answers this end
    // refused.
    bool isNetworkError = false;
    std::string body;
};

}

// Shared by the callers and the transfer, which alone writes the counters and reads only them and the mark.
struct WebCall::State {
    std::string url;
    int64_t sentInFrame = 0;
    Delegate<void(const WebCall&)> whenDone;

    // Not atomic: HandOver() and Cancel() write it and the outcome, so both belong on the loop's
    // thread.
    bool done = false;
    Outcome outcome;

    // expected stays 0 while the length is unknown.
    std::atomic<int64_t> received = 0, expected = 0;
    std::atomic<bool> cancelled = false;
};

namespace {

// One call as libcurl carries it out.
class Transfer {
  public:
    // Members are built in the order of their declaration, so queue is copied before _request
    // takes the request over.
    Transfer(WebRequest request, std::shared_ptr<WebCall::State> call)
        : call(std::move(call)), queue(request.Queue), _request(std::move(request)) {}
    // The handle goes first because it still refers to the headers. Both are null when the
    // transfer was never opened.
    ~Transfer() {
        curl_easy_cleanup(_handle);
        curl_slist_free_all(_headers);
    }
    // libcurl holds pointers to this object and to its error buffer, so it must stay where it is.
    Transfer(const Transfer&) = delete;

    // libcurl's handle for the request, or none when it cannot be sent.
    CURL* Open();
    bool IsTooLate(double now);
    Outcome End(CURLcode result);
    Outcome TimeOut() const { return Fail("The server did not answer in time"); }
    Outcome Refuse() const { return {.error = "A header holds a line break"}; }

    const std::shared_ptr<WebCall::State> call;
    const std::shared_ptr<WebQueue> queue;

  private:
    static Outcome Fail(std::string error) { return {.error = std::move(error), .isNetworkError = true}; }

    bool SetHeaders();
    bool Take(std::string_view bytes);
    // T must be the very type libcurl writes for this item, long or curl_off_t: the pointer passes
    // through a variadic call that checks nothing.
    template <class T>
    T Ask(CURLINFO what) const {
        T value = 0;
        curl_easy_getinfo(_handle, what, &value);
        return value;
    }

    // Must live as long as the handle, because libcurl reads the body of a POST from here without
    // copying it.
    const WebRequest _request;
    CURL* _handle = nullptr;
    curl_slist* _headers = nullptr;
    char _curlError[CURL_ERROR_SIZE] = "";

    std::string _body;
    std::optional<NewFile> _file;
    int64_t _longest = LongestInMemory;
    std::string _refusal;  // why this end takes no more

    double _startedAt = 0;
    double _movedAt = 0;
    int64_t _moved = 0;
};

bool IsOnThisMachine(const std::string& url) {
    const auto parts = Url::Parse(url);
    if (!parts) return false;
    const bool isLoopback =
        parts->Host.starts_with("127.") && parts->Host.find_first_not_of("0123456789.") == std::string::npos;
    return isLoopback || parts->Host == "localhost" || parts->Host == "[::1]";
}

CURL* Transfer::Open() {
    if (!SetHeaders()) return nullptr;
    // Time spent waiting in a queue does not count towards the timeout.
    _startedAt = _movedAt = Clock::RealTime();
    _handle = curl_easy_init();
    // The value goes through a variadic call, so its type must be exactly what the option expects;
    // hence 1L and the casts below.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_handle, option, value); };
    set(CURLOPT_URL, _request.Url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, long(_request.Redirects > 0 ? _request.Redirects : UsualRedirects));
    set(CURLOPT_HTTPHEADER, _headers);
    set(CURLOPT_NOSIGNAL, 1L);
    // A name server that does not answer must not hold up the other calls when this one ends.
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_ERRORBUFFER, _curlError);
    set(CURLOPT_BUFFERSIZE, 256L * 1024);
    set(CURLOPT_WRITEDATA, this);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t size, size_t count, void* self) -> size_t {
            // Returning 0 for bytes that were given makes libcurl break off with a write error.
            // End() then finds the real reason in _refusal.
            return static_cast<Transfer*>(self)->Take({bytes, size * count}) ? size * count : 0;
        });
    set(
        CURLOPT_SOCKOPTFUNCTION, +[](void*, curl_socket_t socket, curlsocktype) -> int {
            Sockets::SendAtOnce(socket);
            return CURL_SOCKOPT_OK;
        });
    if (_request.IsPost) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(_request.Body.size()));
        set(CURLOPT_POSTFIELDS, _request.Body.data());
    }
    if (IsOnThisMachine(_request.Url)) set(CURLOPT_PROXY, "");
    return _handle;
}

bool Transfer::SetHeaders() {
    // In one piece, without asking first whether it is welcome, and of no kind that nobody named.
    _headers = curl_slist_append(_headers, "Expect:");
    if (_request.IsPost) _headers = curl_slist_append(_headers, "Content-Type:");
    for (const auto& [name, value] : _request.Headers) {
        // A line break would start another header, and a NUL would cut this one short at c_str().
        // The explicit length of 3 keeps the NUL among the characters sought.
        if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) return false;
        // libcurl sends "Name;" as a header without a value, whereas "Name:" would remove the
        // header.
        _headers = curl_slist_append(_headers, (value.empty() ? name + ';' : name + ": " + value).c_str());
    }
    return true;
}

bool Transfer::Take(std::string_view bytes) {
    if (call->cancelled) return false;
    // At the first bytes the status and length are known, so here it is settled whether the answer
    // goes to the file or into memory. The page of an HTTP error goes into memory and leaves the
    // file alone.
    if (call->received == 0 && !_file) {
        // The length is what a stranger says: only so much room is made at once, more as it comes.
        const auto expected = Ask<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
        // libcurl says -1 for an unknown length.
        call->expected = std::max<curl_off_t>(expected, 0);
        const bool isError = Ask<long>(CURLINFO_RESPONSE_CODE) >= 400;
        // A file lifts the limit for memory, then the request's own limit narrows it again: a file
        // with Longest 1000 may have 1000 bytes.
        if (!_request.File.empty() && !isError) _longest = std::numeric_limits<int64_t>::max();
        if (_request.Longest > 0 && !isError) _longest = std::min(_longest, _request.Longest);
        if (!_request.File.empty() && !isError) {
            if (auto file = NewFile::Make(_request.File)) {
                _file.emplace(std::move(*file)).Reserve(std::min<curl_off_t>(expected, 256 << 20));
            } else {
                _refusal = file.Error();
                return false;
            }
        } else {
            // An announced 100 MiB makes room for 16 at first, an unknown length for none.
            _body.reserve(std::clamp<curl_off_t>(expected, 0, 16 << 20));
        }
    }
    call->received += int64_t(bytes.size());
    // The announced length counts too, so an answer that is too long ends at its first bytes.
    if (std::max(call->expected.load(), call->received.load()) > _longest) {
        _refusal = "The answer is too long";
        return false;
    }
    if (!_file) {
        _body += bytes;
        return true;
    }
    const auto written = _file->Write(bytes);
    _refusal = written.Error();
    return bool(written);
}

// A timeout in the request covers the whole time since Open(). Without one, what counts is the
// time since a byte last moved either way: if the last moved at second 100 on an open connection,
// it is too late at 130.
bool Transfer::IsTooLate(double now) {
    if (_request.Timeout > 0) return now - _startedAt >= _request.Timeout;
    const int64_t moved = Ask<curl_off_t>(CURLINFO_SIZE_UPLOAD_T) +
                          Ask<curl_off_t>(CURLINFO_SIZE_DOWNLOAD_T) + Ask<long>(CURLINFO_HEADER_SIZE) +
                          Ask<long>(CURLINFO_REQUEST_SIZE);
    if (std::exchange(_moved, moved) != moved) _movedAt = now;
    // This time stays 0 until the connection is ready for the request.
    const bool isConnected = Ask<curl_off_t>(CURLINFO_PRETRANSFER_TIME_T) > 0;
    return now - _movedAt >= (isConnected ? SecondsWithoutAByte : SecondsToConnect);
}

Outcome Transfer::End(CURLcode result) {
    // Comes first, because libcurl would report no more than a failed write.
    if (!_refusal.empty()) return {.error = _refusal};
    if (result != CURLE_OK) return Fail(_curlError[0] ? _curlError : curl_easy_strerror(result));
    // Files have no status of their own.
    const long answered = Ask<long>(CURLINFO_RESPONSE_CODE);
    const int status = answered == 0 ? 200 : int(answered);
    if (status >= 400)
        return {.status = status, .error = "HTTP error " + std::to_string(status), .body = std::move(_body)};
    if (!_request.File.empty()) {
        // An empty answer never reached Take(), so the file is made now, with nothing in it.
        if (!_file) Take({});
        if (_file) _refusal = _file->Finish().Error();
        if (!_refusal.empty()) return {.error = _refusal};
    }
    return {.status = status, .body = std::move(_body)};
}

// Runs the transfers, on a thread of its own or, in a loop stepped by hand, within the steps.
class Transfers {
  public:
    static Transfers& Get() {
        // Never destroyed: its thread is joined when the loop ends, and a program may end without.
        static Transfers& all = *new Transfers;
        return all;
    }

    void Start(std::unique_ptr<Transfer> transfer) {
        {
            const std::lock_guard hold(_lock);
            _new.push_back(std::move(transfer));
        }
        // After the transfer is in _new, because UseThread() starts no thread when there is
        // nothing to do.
        UseThread();
        Wake();
    }

    // The multi call that libcurl allows from another thread while a poll is under way.
    void Wake() { curl_multi_wakeup(_multi); }

    // Whether a connection is new or kept, and in how many pieces bytes come, costs no frame.
    bool Carry() {
        int ready = 0;
        do {
            // Passes repeat, without waiting, until no socket is ready. A transfer opened during a
            // pass earns another round even if its socket has nothing yet.
            const int64_t opened = _opened;
            Pass();
            if (_running.empty()) return false;
            curl_multi_wait(_multi, nullptr, 0, 0, &ready);
            ready += _opened != opened;
        } while (ready > 0);
        return true;
    }

    void Pass() {
        Begin();
        if (_running.empty()) return;
        int left;
        curl_multi_perform(_multi, &left);
        while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // Both are copied because the message is no longer valid once Finish() has removed the
            // handle.
            CURL* const handle = message->easy_handle;
            const CURLcode result = message->data.result;
            Finish(handle, _running.at(handle)->End(result));
            // The place that was freed in a queue is filled in this same pass.
            Begin();
        }
        EndLateOnes();
    }

    void HandOver() {
        UseThread();
        // Collected under the lock but called without it: a callback may send again, and Start()
        // takes the same lock.
        std::vector<Finished> finished;
        {
            // None ends in the frame that sent it, so that the caller has stored it by then.
            const std::lock_guard hold(_lock);
            for (Finished& f : _finished) {
                if (f.call->sentInFrame < Clock::Frame()) finished.push_back(std::move(f));
            }
            // Those moved out just now have left an empty call behind.
            std::erase_if(_finished, [](const Finished& f) { return !f.call; });
        }
        for (Finished& f : finished) {
            // Its callback never comes, and may hold the call.
            if (f.isUnsent) f.call->whenDone = {};
            // A cancelled call is already done and keeps the outcome Cancel() gave it.
            if (f.call->done || f.isUnsent) continue;
            f.call->done = true;
            f.call->outcome = std::move(f.outcome);
            // Taken out of the state, so that a callback holding its own call does not keep it
            // alive for good. done and the outcome are set before, for the callback to read.
            const auto whenDone = TakeOut(f.call->whenDone);
            try {
                whenDone(WebCall(f.call));
            } catch (...) {
                // The query may hold a token.
                const std::string page = f.call->url.substr(0, f.call->url.find('?'));
                Log::Exception(std::current_exception(), "Taking the answer of " + page);
            }
        }
    }

    void Stop() {
        _ending = true;
        Wake();
        // Once the thread is joined, _waiting and _running can be touched here. Clearing _ending
        // lets a later Start() begin a new thread.
        if (_thread.joinable()) _thread.join();
        _ending = false;
        // A callback that never comes may hold its own call. They go once the lock is free.
        std::vector<Delegate<void(const WebCall&)>> unanswered;
        const auto forget = [&](WebCall::State& call) { unanswered.push_back(TakeOut(call.whenDone)); };
        // Declared after unanswered, and so released before the callbacks in it are destroyed.
        const std::lock_guard hold(_lock);
        for (const auto& transfer : _new) forget(*transfer->call);
        for (const auto& transfer : _waiting) forget(*transfer->call);
        for (const auto& [handle, transfer] : _running) forget(*transfer->call);
        for (const Finished& finished : _finished) forget(*finished.call);
        _new.clear();
        _waiting.clear();
        while (!_running.empty()) Drop(_running.begin()->first);
        _finished.clear();
        _lastLook = 0;
    }

  private:
    struct Finished {
        std::shared_ptr<WebCall::State> call;
        Outcome outcome;
        bool isUnsent = false;
    };

    Transfers() {
        curl_global_init(CURL_GLOBAL_ALL);
        _multi = curl_multi_init();
    }

    // Also for what was sent before the loop began to run.
    void UseThread() {
        if (Loop::ByHand() || _thread.joinable()) return;
        const std::lock_guard hold(_lock);
        // _running may be read here because no thread is at work yet.
        if (!_new.empty() || !_running.empty()) _thread = std::thread([this] { Live(); });
    }

    void Live() {
        while (!_ending) {
            Pass();
            // With transfers running it returns at least four times a second, so that
            // EndLateOnes() gets its look. Otherwise it sleeps until Wake() or for a minute.
            curl_multi_poll(_multi, nullptr, 0, _running.empty() ? 60'000 : 250, nullptr);
        }
    }

    void Begin() {
        {
            const std::lock_guard hold(_lock);
            // Appended behind those still waiting, which keeps the order of sending within a
            // queue.
            std::ranges::move(_new, std::back_inserter(_waiting));
            _new.clear();
        }
        std::vector<std::unique_ptr<Transfer>> waiting;
        for (auto& transfer : _waiting) {
            WebQueue* const queue = transfer->queue.get();
            // Needs no entry in _finished, since Cancel() has already completed the call.
            if (transfer->call->cancelled) continue;
            if (queue && queue->Closed) {
                const std::lock_guard hold(_lock);
                _finished.push_back({.call = transfer->call, .isUnsent = true});
            } else if (queue && queue->Running >= queue->AtOnce) {
                // With AtOnce at 2, a third transfer stays here until Drop() lowers Running.
                // Transfers of other queues go past it.
                waiting.push_back(std::move(transfer));
            } else if (CURL* const handle = transfer->Open()) {
                if (queue) ++queue->Running;
                curl_multi_add_handle(_multi, handle);
                ++_opened;
                _running.emplace(handle, std::move(transfer));
            } else {
                const std::lock_guard hold(_lock);
                _finished.push_back({transfer->call, transfer->Refuse()});
            }
        }
        _waiting = std::move(waiting);
    }

    void EndLateOnes() {
        const double now = Clock::RealTime();
        // The absolute value also lets a look happen when the clock stands well before the last
        // one.
        if (std::abs(now - _lastLook) < 0.25) return;
        _lastLook = now;
        // Gathered first, because Finish() erases from the map being walked.
        std::vector<CURL*> late;
        for (const auto& [handle, transfer] : _running) {
            if (transfer->call->cancelled || transfer->IsTooLate(now)) late.push_back(handle);
        }
        // Cancelled ones get this outcome as well, but HandOver() passes over it.
        for (CURL* const handle : late) Finish(handle, _running.at(handle)->TimeOut());
    }

    void Finish(CURL* handle, Outcome outcome) {
        // Drop() destroys the transfer, so the call is held here first.
        std::shared_ptr<WebCall::State> call = _running.at(handle)->call;
        Drop(handle);
        const std::lock_guard hold(_lock);
        _finished.push_back({std::move(call), std::move(outcome)});
    }

    void Drop(CURL* handle) {
        // libcurl wants the handle out of the multi handle before it is cleaned up, which erase()
        // does through the destructor.
        curl_multi_remove_handle(_multi, handle);
        if (const auto& queue = _running.at(handle)->queue) --queue->Running;
        _running.erase(handle);
    }

    CURLM* _multi;
    std::vector<std::unique_ptr<Transfer>> _waiting;
    std::map<CURL*, std::unique_ptr<Transfer>> _running;
    int64_t _opened = 0;
    double _lastLook = 0;

    std::thread _thread;
    std::atomic<bool> _ending = false;

    std::mutex _lock;
    std::vector<std::unique_ptr<Transfer>> _new;
    std::vector<Finished> _finished;
};

const Loop::Turn s_pass(Stage::ByHand, [] { Web::Carry(); });
const Loop::Turn s_handOver(Stage::Finished, [] { Transfers::Get().HandOver(); });
const Loop::Turn s_stop(Stage::Join, [] { Transfers::Get().Stop(); });

}

const WebCall::State& WebCall::Get() const { return Need(_state); }

bool WebCall::Done() const { return Get().done; }
int64_t WebCall::Received() const { return Get().received; }
int WebCall::Status() const { return Get().outcome.status; }
const std::string& WebCall::Error() const { return Get().outcome.error; }
bool WebCall::IsNetworkError() const { return Get().outcome.isNetworkError; }
// The view points into the shared state, so it lasts no longer than the last WebCall that holds
// it.
std::string_view WebCall::Text() const { return Get().outcome.body; }
const std::string& WebCall::Url() const { return Get().url; }

std::span<const uint8_t> WebCall::Bytes() const {
    const std::string& body = Get().outcome.body;
    return {reinterpret_cast<const uint8_t*>(body.data()), body.size()};
}

float WebCall::Progress() const {
    if (Done()) return 1;
    const int64_t expected = Get().expected;
    // 50 of 200 bytes give 0.25. With an unknown length it stays at 0 until the call is done.
    return expected > 0 ? float(double(Get().received) / double(expected)) : 0;
}

// The call is done at once and its callback is dropped. The transfer itself ends later, when
// Take(), Begin() or EndLateOnes() sees the mark.
void WebCall::Cancel() {
    if (Done()) return;
    _state->cancelled = true;
    _state->done = true;
    _state->outcome.error = "Cancelled";
    _state->whenDone = {};
    Transfers::Get().Wake();
}

WebCall Web::Send(WebRequest request, Delegate<void(const WebCall&)> whenDone) {
    auto call = std::make_shared<WebCall::State>();
    call->url = request.Url;
    call->sentInFrame = Clock::Frame();
    call->whenDone = std::move(whenDone);
    // The state is filled before this, because from here on the thread may be using it.
    Transfers::Get().Start(std::make_unique<Transfer>(std::move(request), call));
    return WebCall(std::move(call));
}

bool Web::Carry() { return Transfers::Get().Carry(); }

void Web::ResetForTests() { Transfers::Get().Stop(); }

}
