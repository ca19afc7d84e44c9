#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Delegate.h"

namespace Platform {

// Lets so many requests out at once. The others wait in their order, and for no frame.
struct WebQueue {
    explicit WebQueue(int atOnce) : AtOnce(atOnce) {}

    const int AtOnce;
    // What has not gone out by then never does, and calls nobody.
    std::atomic<bool> Closed = false;

    int Running = 0;  // for the transfers alone
};

struct WebRequest {
    bool IsPost = false;
    std::string Url;  // http, https or file
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;
    // For the whole call, in seconds. At 0 it may take as long as it likes, but ends after 10 s without a
    // connection or 30 s without a byte.
    double Timeout = 0;
    int Redirects = 0;  // at most so many; at 0 the usual 10
    // Where the answer goes instead of memory, whole or not at all. An error's text is still read from
    // memory.
    std::string File;
    int64_t Longest = 0;              // bytes; a longer answer is not taken. At 0 a file may be of any length
    std::shared_ptr<WebQueue> Queue;  // none: it goes out at once
};

// A request under way and its answer. Dropping it does not end it. A routine can await it.
class WebCall {
  public:
    WebCall() = default;

    bool Done() const;
    bool Ready() const { return Done(); }
    // How much of the answer is there, 0 to 1, where the server tells its length.
    float Progress() const;
    int64_t Received() const;

    // 0 without a whole answer.
    int Status() const;
    // Empty exactly when a whole answer came with a status below 400.
    const std::string& Error() const;
    // No connection, or lost on the way: not when a server refused.
    bool IsNetworkError() const;
    // What the server sent, also with an error status.
    std::string_view Text() const;
    std::span<const uint8_t> Bytes() const;

    const std::string& Url() const;

    // Ends it at once, with an error, and calls nobody.
    void Cancel();

    explicit operator bool() const { return _state != nullptr; }

    struct State;
    explicit WebCall(std::shared_ptr<State> state) : _state(std::move(state)) {}

  private:
    const State& Get() const;

    std::shared_ptr<State> _state;
};

// Any number of calls at once. They finish early in a frame, in the order in which their answers came, and
// never in the frame that sent them.
namespace Web {

WebCall Send(WebRequest request, Delegate<void(const WebCall&)> whenDone = {});

// Ends all calls, calling nobody.
void ResetForTests();

}

}
