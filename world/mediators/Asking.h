#pragma once

#include <optional>

#include "data/events/Notices.h"
#include "platform/core/Request.h"
#include "platform/core/Waits.h"

namespace World {

// How long a question to the servers waits before its asker goes on without them. Two in a row still end
// before a held touch block would end the game.
inline constexpr double AnswerSeconds = 10;
// The same where a window opens with the answer: touches are blocked until then.
inline constexpr double OpeningSeconds = 5;

// For what a screen shows. Where it does not come, the player reads that it could not be loaded; the screen
// then says nothing of its own, and asks anew when it is opened again.
//     const auto shops = co_await Loaded(Ask(_shops->RequestShopListHandler));
template <class Code, class... T>
auto Loaded(Platform::Inquiry<Code, T...> question) -> Platform::Routine<Platform::Answer<Code, T...>> {
    auto answer = co_await std::move(question).Within(AnswerSeconds);
    if (!answer) Tovanel::Events::NotifyNotLoaded();
    co_return answer;
}

// For caches, which answer inside the call once they are loaded. None where this one has not.
template <class Signature, class... Args>
auto AskNow(const Platform::Request<Signature>& request, Args&&... args) {
    auto answer = Platform::Ask(request, std::forward<Args>(args)...).Result();
    using Value = std::decay_t<decltype(answer.Value())>;
    return answer ? std::optional<Value>(std::move(answer.Value())) : std::nullopt;
}

// For what nobody would ask for again: some minutes of tries with longer and longer pauses.
//     auto rooms = co_await KeepAsking([this] { return Ask(_groups->RequestGroupTalkList); });
template <class Asker>
auto KeepAsking(Asker ask) -> Platform::Routine<decltype(ask().Result())> {
    constexpr double FirstPause = 2, LongestPause = 150;
    for (double pause = FirstPause;; pause *= 2) {
        auto answer = co_await ask().Within(AnswerSeconds);
        if (answer || pause > LongestPause) co_return answer;
        co_await Platform::RealSeconds(pause);
    }
}

}
