#pragma once

#include <type_traits>
#include <utility>

#include "platform/core/Routine.h"

// Nothing uses it yet.
namespace Foundation::inline Thenables {

// What `next` gives to wait for; nothing where it gives nothing.
template <class Next, class... Arguments>
auto CallNext(Next& next, Arguments&&... arguments) {
    if constexpr (std::is_void_v<std::invoke_result_t<Next&, Arguments...>>) {
        next(std::forward<Arguments>(arguments)...);
        return Platform::Routine<>();
    } else {
        return next(std::forward<Arguments>(arguments)...);
    }
}

// Waits for a routine, an operation or anything else that a routine can wait for, then for `next`. A function
// is called first: with the operation or with what that has brought, if it takes either.
//     Task::Start(Then(Resources::LoadLater<Sprite>(path), [=](Asset<Sprite> sprite) { Show(sprite); }));
template <class Wait, class Next>
Platform::Routine<> Then(Wait wait, Next next) {
    if constexpr (std::is_invocable_v<Next&>) {
        co_await std::move(wait);
        co_await CallNext(next);
    } else if constexpr (std::is_invocable_v<Next&, Wait&>) {
        co_await wait;
        co_await CallNext(next, wait);
    } else if constexpr (requires { next(wait.Result()); }) {
        auto result = co_await std::move(wait);
        co_await CallNext(next, std::move(result));
    } else {
        co_await std::move(wait);
        co_await std::move(next);
    }
}

// The same for what need not be waited for: Then(Do([] { return 1; }), [](int one) { … }).
namespace FunctionExtensions {

template <class Function>
Function Do(Function function) {
    return function;
}

template <class Function, class Action>
void Then(Function function, Action action) {
    action(function());
}

}

}
