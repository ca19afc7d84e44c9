/*
 * Keeps actions sorted by the time they are due, runs those whose time has come, and tells how
 * long it is until the next.
 */
#include "server/Timers.h"

#include <algorithm>
#include <utility>

#include "platform/core/Guarded.h"
#include "platform/frame/Clock.h"

namespace Server {

using Platform::Clock::RealTime;

void Timers::After(double seconds, std::weak_ptr<const void> owner, std::function<void()> action) {
    _actions.emplace(RealTime() + seconds, Action{std::move(owner), std::move(action)});
}

void Timers::Pass() {
    const double now = RealTime();
    while (!_actions.empty() && _actions.begin()->first <= now) {
        // Taken out before it runs, so an action may itself add timers. The locked owner lives at
        // least until the action is done.
        const Action action = std::move(_actions.extract(_actions.begin()).mapped());
        const auto owner = action.Owner.lock();
        if (!owner) continue;
        Platform::Guarded("What the servers do later", action.Do);
    }
}

double Timers::Left(double longest) const {
    return _actions.empty() ? longest : std::clamp(_actions.begin()->first - RealTime(), 0.0, longest);
}

}
