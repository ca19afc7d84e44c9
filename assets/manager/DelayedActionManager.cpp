#include "assets/manager/DelayedActionManager.h"

#include <map>
#include <utility>

#include "foundation/Reset.h"
#include "platform/core/Guarded.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"

namespace Foundation::DelayedActionManager {

using namespace Platform;

namespace {

// An action may ask for another at once: what is still due after so many rounds waits for the next frame.
constexpr int MaxUpdateIterationCount = 100;

std::multimap<double, Delegate<void()>> s_actions;  // by their time
const OnReset s_reset([] { s_actions.clear(); });

void RunDueActions() {
    const double now = Clock::UnscaledTime();
    for (int round = 0; round < MaxUpdateIterationCount; ++round) {
        std::multimap<double, Delegate<void()>> due;
        while (!s_actions.empty() && s_actions.begin()->first <= now)
            due.insert(due.end(), s_actions.extract(s_actions.begin()));
        if (due.empty()) return;
        for (const auto& [time, action] : due) Guarded("A delayed action", action);
    }
}

const Loop::Turn s_turn(Stage::LateUpdate, &RunDueActions);

}

void AddAction(Delegate<void()> action, double delay) {
    s_actions.emplace(delay > 0 ? Clock::UnscaledTime() + delay : 0, std::move(action));
}

}
