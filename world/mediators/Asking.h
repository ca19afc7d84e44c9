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

// Waits until something is so, for no more than these real seconds, and tells whether it is.
//     if (!co_await HappensInTime([&] { return _hasArrived; }, LongestWay)) GoBack();
inline Platform::Routine<bool> HappensInTime(Platform::Delegate<bool()> condition, double seconds) {
    const double until = Platform::Clock::RealTime() + seconds;
    co_await Platform::Until([&] { return condition() || Platform::Clock::RealTime() >= until; });
    co_return condition();
}

// The same for the end of a question or a routine, which has as long as a player would wait. One that is late
// can be awaited on.
template <class Wait>
Platform::Routine<bool> EndsInTime(Wait& wait, double seconds = AnswerSeconds) {
    return HappensInTime([&wait] { return wait.Ready(); }, seconds);
}

// For what a screen shows. Where it does not come, the player reads that it could not be loaded; the screen
// then says nothing of its own, and asks anew when it is opened again.
//     const auto shops = co_await Loaded(Ask(_shops->RequestShopListHandler));
template <class Code, class... T>
auto Loaded(Platform::Inquiry<Code, T...> question) -> Platform::Routine<Platform::Answer<Code, T...>> {
    auto answer = co_await std::move(question).Within(AnswerSeconds);
    if (!answer) Tovanel::Events::NotifyNotLoaded();
    co_return answer;
}

// The same for a screen that stands and says so itself, also while the answer is only late: it is still
// taken.
//     const auto shops = co_await Loaded(Ask(_shops->RequestShopListHandler), [&] { ShowFailure(); });
template <class Code, class... T, class Tell>
auto Loaded(Platform::Inquiry<Code, T...> question, Tell tell)
    -> Platform::Routine<Platform::Answer<Code, T...>> {
    const bool isInTime = co_await EndsInTime(question);
    if (!isInTime) tell();
    auto answer = co_await std::move(question);
    if (!answer && isInTime) tell();
    co_return answer;
}

// For a screen that stays, with its answers or without them. Its parts ask and show, each for itself. What is
// late is told as not loaded, and shows itself when it comes.
//     const Busy busy;
//     co_await InTime(Start(LoadNames()));
inline Platform::Routine<> InTime(Platform::RoutineHandle parts) {
    if (!co_await EndsInTime(parts)) Tovanel::Events::NotifyNotLoaded();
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
