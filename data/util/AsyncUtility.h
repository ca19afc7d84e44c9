#pragma once

#include <utility>
#include <vector>

#include "platform/core/HeldRoutine.h"
#include "platform/core/Waits.h"

// Routines made of others: co_await WaitForAny(Fade(), Tap()). Nothing uses it yet.
namespace Data::AsyncUtility {

using namespace Platform;

using Routines = std::vector<Routine<>>;

Routine<> Sequence(Routines routines);
Routine<> WaitForAll(Routines routines);
// Ends with the first of them, and stops the others.
Routine<> WaitForAny(Routines routines);

template <class... More>
Routines Together(Routine<> first, More... more) {
    Routines all;
    all.push_back(std::move(first));
    (all.push_back(std::move(more)), ...);
    return all;
}
template <class... More>
Routine<> Sequence(Routine<> first, More... more) {
    return Sequence(Together(std::move(first), std::move(more)...));
}
template <class... More>
Routine<> WaitForAll(Routine<> first, More... more) {
    return WaitForAll(Together(std::move(first), std::move(more)...));
}
template <class... More>
Routine<> WaitForAny(Routine<> first, More... more) {
    return WaitForAny(Together(std::move(first), std::move(more)...));
}

template <class Action>
Routine<> Do(Action action) {
    action();
    co_return;
}

// One routine for each item, so many at a time; each takes a step a frame.
template <class Items, class Make>
Routine<> Parallel(int parallelCount, Items payload, Make make) {
    Routines working(size_t(parallelCount > 1 ? parallelCount : 1));
    auto item = payload.begin();
    for (bool anyWorked = true; anyWorked || item != payload.end();) {
        anyWorked = false;
        for (Routine<>& routine : working) {
            if (!routine && item != payload.end()) routine = make(*item++);
            if (!routine) continue;
            anyWorked = true;
            if (!StepHeld(routine)) routine = {};
        }
        co_await NextFrame();
    }
}

}
