#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "platform/core/Event.h"
#include "platform/frame/Clock.h"

namespace Platform {

template <class Signature>
class Request;

// A question with one answerer. Calling it gives an empty result, or false, when nobody is bound.
template <class R, class... Args>
class Request<R(Args...)> {
  public:
    using Handler = Delegate<R(Args...)>;

    Request() = default;
    Request(const Request&) = delete;
    Request& operator=(const Request&) = delete;
    ~Request() {
        if (!_bound) return;
        _bound->handler = {};
        _bound->LetGo();
    }

    // Replaces the former handler, whose subscription then ends nothing.
    Subscription Bind(Handler handler) {
        if (!_bound) _bound = new Bound;
        _bound->handler = std::move(handler);
        return Subscription(_bound, ++_bound->id);
    }

    explicit operator bool() const { return _bound && _bound->handler; }

    auto operator()(Args... args) const {
        if constexpr (std::is_void_v<R>) {
            if (!*this) return false;
            _bound->handler(std::forward<Args>(args)...);
            return true;
        } else {
            if (!*this) return std::optional<R>();
            return std::optional<R>(_bound->handler(std::forward<Args>(args)...));
        }
    }

  private:
    struct Bound final : Details::Subscribed {
        void End(uint32_t ended) override {
            if (ended == id) handler = {};
        }
        Handler handler;
        uint32_t id = 0;
    };

    Bound* _bound = nullptr;
};

// The values of a success callback, or the code of the failure.
template <class... T>
class Answer {
  public:
    static constexpr int64_t NoCode = -1;

    explicit Answer(int64_t errorCode) : _errorCode(errorCode) {}
    explicit Answer(std::tuple<T...> values) : _values(std::move(values)) {}

    explicit operator bool() const { return _values.has_value(); }
    int64_t ErrorCode() const { return _errorCode; }

    template <size_t I = 0>
    auto& Value() {
        if (!_values) throw InvalidOperation("A failed answer has no value");
        return std::get<I>(*_values);
    }

  private:
    std::optional<std::tuple<T...>> _values;
    int64_t _errorCode = 0;
};

namespace Details {

template <class Success>
struct AnswerOf;
template <class... T>
struct AnswerOf<Delegate<void(T...)>> {
    using Type = Answer<std::decay_t<T>...>;
    // Shared with both callbacks, so that a late answer touches nothing that has gone.
    using State = std::shared_ptr<std::optional<Type>>;

    static Delegate<void(T...)> Succeed(State state) {
        return [state](T... values) {
            if (!*state) state->emplace(std::tuple<std::decay_t<T>...>(std::forward<T>(values)...));
        };
    }
};

template <class Failure>
struct FailureOf;
template <class Code>
struct FailureOf<Delegate<void(Code)>> {
    template <class State>
    static Delegate<void(Code)> Fail(State state) {
        return [state](Code code) {
            if (!*state) state->emplace(static_cast<int64_t>(code));
        };
    }
};

template <class Success>
class AskWait {
  public:
    explicit AskWait(typename AnswerOf<Success>::State state) : _state(std::move(state)) {}

    // Fails with -1 when no answer has come in this real time.
    AskWait Within(double seconds) && {
        _deadline = Clock::RealTime() + seconds;
        return std::move(*this);
    }

    bool Ready() {
        if (!*_state && _deadline && Clock::RealTime() >= *_deadline) _state->emplace(int64_t(-1));
        return _state->has_value();
    }
    typename AnswerOf<Success>::Type Result() { return std::move(**_state); }

  private:
    typename AnswerOf<Success>::State _state;
    std::optional<double> _deadline;
};

}

// Asks with a success and a failure callback behind the arguments: auto answer = co_await Ask(request, id);
// Only the first answer counts; an unbound request fails at once with -1.
template <class R, class... P, class... Args>
auto Ask(const Request<R(P...)>& request, Args&&... args) {
    static_assert(sizeof...(P) == sizeof...(Args) + 2,
                  "A success and a failure callback follow the arguments");
    using Success = std::decay_t<std::tuple_element_t<sizeof...(P) - 2, std::tuple<P...>>>;
    using Failure = std::decay_t<std::tuple_element_t<sizeof...(P) - 1, std::tuple<P...>>>;
    const auto state = std::make_shared<std::optional<typename Details::AnswerOf<Success>::Type>>();
    if (request) {
        request(std::forward<Args>(args)..., Details::AnswerOf<Success>::Succeed(state),
                Details::FailureOf<Failure>::Fail(state));
    } else {
        state->emplace(int64_t(-1));
    }
    return Details::AskWait<Success>(state);
}

// Waits for a callback that somebody else was given:
//     Reply<int64_t, bool> reply;
//     gifts.SendReceiveRequest(ids, reply.Callback());
//     auto answer = co_await reply.Within(10);
template <class... T>
class Reply {
  public:
    Delegate<void(T...)> Callback() const { return Details::AnswerOf<Delegate<void(T...)>>::Succeed(_state); }
    auto Within(double seconds) const {
        return Details::AskWait<Delegate<void(T...)>>(_state).Within(seconds);
    }
    // What has come so far, or a failure with -1.
    Answer<std::decay_t<T>...> Taken() const {
        return *_state ? std::move(**_state) : Answer<std::decay_t<T>...>(int64_t(-1));
    }

  private:
    typename Details::AnswerOf<Delegate<void(T...)>>::State _state =
        std::make_shared<std::optional<typename Details::AnswerOf<Delegate<void(T...)>>::Type>>();
};

}
