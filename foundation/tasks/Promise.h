#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/Log.h"

namespace Foundation::inline Promises {

using namespace Platform;

template <class T>
struct PromiseHandler {
    using Type = Delegate<void(T)>;
};
template <>
struct PromiseHandler<void> {
    using Type = Delegate<void()>;
};

struct SelfResolutionException : Error {
    SelfResolutionException() : Error("A promise can't be resolved with itself") {}
};

template <class T = void>
class Promise;

template <class T>
constexpr bool IsPromise = false;
template <class T>
constexpr bool IsPromise<Promise<T>> = true;

// The result of something that ends later: fulfilled or rejected with an exception, once. Copies are the
// same promise; whoever can still settle it keeps it alive. For the main thread.
template <class T>
class Promise {
  public:
    using Fulfilled = typename PromiseHandler<T>::Type;
    using Rejected = Delegate<void(std::exception_ptr)>;

    Promise() : _state(std::make_shared<State>()) {}

    // Calls executor(resolve, reject) at once; what it throws rejects the promise.
    template <class Executor>
        requires std::is_invocable_v<Executor&, Fulfilled, Rejected>
    explicit Promise(Executor executor) : Promise() {
        const Promise self = *this;
        try {
            executor(Fulfilled([self](auto... value) { self.Resolve(std::move(value)...); }),
                     Rejected([self](std::exception_ptr reason) { self.Reject(std::move(reason)); }));
        } catch (...) {
            Reject(std::current_exception());
        }
    }

    // A routine waits with co_await until the promise has settled.
    bool Ready() const { return !IsPending(); }
    bool IsPending() const { return _state->outcome.index() == 0; }
    bool IsFulfilled() const { return _state->outcome.index() == 1; }
    bool IsRejected() const { return _state->outcome.index() == 2; }

    // Only the first of these calls counts.
    template <class... Value>
        requires(sizeof...(Value) == !std::is_void_v<T> && !(IsPromise<std::remove_cvref_t<Value>> || ...))
    void Resolve(Value&&... value) const {
        Settle<1>(std::forward<Value>(value)...);
    }
    // Ends as the other one does; with its value, where that is of the same type.
    template <class Other>
    void Resolve(const Promise<Other>& other) const {
        if (static_cast<void*>(other._state.get()) == _state.get())
            return Reject(std::make_exception_ptr(SelfResolutionException()));
        other.React([self = *this](const typename Promise<Other>::Outcome& outcome) {
            if (outcome.index() == 2) return self.Reject(std::get<2>(outcome));
            if constexpr (std::is_same_v<Other, T>) {
                self.template Settle<1>(std::get<1>(outcome));
            } else {
                self.template Settle<1>();
            }
        });
    }
    void Reject(std::exception_ptr reason) const { Settle<2>(std::move(reason)); }

    // Calls one of the two when the promise settles, or now when it has. The promise that this returns is
    // fulfilled after that call, also when it was the one for a rejection or when there was none to make;
    // only a handler that throws rejects it.
    Promise<> Then(Fulfilled onFulfilled, Rejected onRejected = nullptr) const {
        return Chain<void>(std::move(onFulfilled), std::move(onRejected));
    }
    // The same, and the next promise has what onFulfilled gives; a plain Next() where that was not called.
    template <class Next>
        requires std::is_void_v<T>
    Promise<Next> Then(std::type_identity_t<Delegate<Next()>> onFulfilled,
                       Rejected onRejected = nullptr) const {
        return Chain<Next>(std::move(onFulfilled), std::move(onRejected));
    }

  private:
    template <class>
    friend class Promise;
    using Outcome = std::variant<std::monostate, std::conditional_t<std::is_void_v<T>, std::monostate, T>,
                                 std::exception_ptr>;
    struct State {
        Outcome outcome;
        std::vector<std::function<void(const Outcome&)>> reactions;
    };

    void React(std::function<void(const Outcome&)> reaction) const {
        if (IsPending()) return _state->reactions.push_back(std::move(reaction));
        const std::shared_ptr<State> state = _state;
        reaction(state->outcome);
    }

    template <class Next, class Handler>
    Promise<Next> Chain(Handler onFulfilled, Rejected onRejected) const {
        const Promise<Next> then;
        React([onFulfilled, onRejected, then](const Outcome& outcome) {
            try {
                if (outcome.index() == 2) {
                    onRejected(std::get<2>(outcome));
                } else if constexpr (!std::is_void_v<Next>) {
                    return then.Resolve(onFulfilled());
                } else if constexpr (std::is_void_v<T>) {
                    onFulfilled();
                } else {
                    onFulfilled(std::get<1>(outcome));
                }
            } catch (...) {
                Log::Exception(std::current_exception(), "A promise's handler");
                return then.Reject(std::current_exception());
            }
            then.template Settle<1>();
        });
        return then;
    }

    template <size_t Index, class... Value>
    void Settle(Value&&... value) const {
        if (!IsPending()) return;
        // A handler may let go of the last copy of this promise.
        const std::shared_ptr<State> state = _state;
        state->outcome.template emplace<Index>(std::forward<Value>(value)...);
        for (const auto& reaction : std::exchange(state->reactions, {})) reaction(state->outcome);
    }

    std::shared_ptr<State> _state;
};

}
