#pragma once

#include <optional>
#include <vector>

#include "world/mediators/Mediator.h"

// What engines and providers share in handing questions and answers on.
namespace World {

// An answerer that only passes the question on.
template <class... Args>
Delegate<void(Args...)> PassedTo(const Request<void(Args...)>& request) {
    return [&request](Args... args) { request(args...); };
}

// For an asker who hears of a failure but not of its code.
inline auto WithoutCode(LogicFailedResponse failed) {
    return [failed](auto) { failed(); };
}

// A copy of what is pointed to.
template <class Pointer>
auto IfAny(const Pointer& record) {
    return record ? std::optional(*record) : std::nullopt;
}

// A list that an HTTP answer has left out is empty.
template <class T>
const std::vector<T>& OrEmpty(const std::optional<std::vector<T>>& list) {
    static const std::vector<T> none;
    return list ? *list : none;
}

}
