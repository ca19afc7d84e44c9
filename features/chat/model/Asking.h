#pragma once

#include <optional>

#include "platform/core/Request.h"

namespace World {

// How long the talk waits for the servers before it goes on without them.
inline constexpr double AnswerSeconds = 10;

// For caches, which answer inside the call once they are loaded. None where this one has not.
template <class Signature, class... Args>
auto AskNow(const Platform::Request<Signature>& request, Args&&... args) {
    auto answer = Platform::Ask(request, std::forward<Args>(args)...).Result();
    using Value = std::decay_t<decltype(answer.Value())>;
    return answer ? std::optional<Value>(std::move(answer.Value())) : std::nullopt;
}

}
