/*
 * Keeps routines in a deque and passes them to the starter while fewer than maxActive run. Each is
 * wrapped in RunOne, which counts itself in, waits for the routine, counts itself out and starts
 * the next. The state is shared because a running RunOne may outlive the queue.
 */
#include "data/util/RoutineQueue.h"

#include <deque>

#include "platform/core/GiveBack.h"

namespace Data {

using namespace Platform;

struct RoutineQueue::State {
    const uint32_t maxActive;
    RoutineStarter start;
    std::deque<Routine<>> waiting;
    uint32_t active = 0;

    static void StartNext(const std::shared_ptr<State>& state) {
        while (state->active < state->maxActive && !state->waiting.empty()) {
            Routine<> next = std::move(state->waiting.front());
            state->waiting.pop_front();
            state->start(RunOne(state, std::move(next)));
        }
    }
};

RoutineQueue::RoutineQueue(uint32_t maxActive, RoutineStarter routineStarter)
    : _state(std::make_shared<State>(maxActive, std::move(routineStarter))) {
    if (maxActive == 0) throw ArgumentError("Must be at least one", "maxActive");
}

// Otherwise a routine that still runs would start the waiting ones from the shared state after the
// queue is gone.
RoutineQueue::~RoutineQueue() { _state->waiting.clear(); }

void RoutineQueue::Run(Routine<> routine) {
    _state->waiting.push_back(std::move(routine));
    State::StartNext(_state);
}

Routine<> RoutineQueue::RunOne(std::shared_ptr<State> state, Routine<> routine) {
    ++state->active;
    GiveBack leave([&] { --state->active; });
    try {
        co_await std::move(routine);
    } catch (...) {
        Log::Exception(std::current_exception(), "A routine of a queue");
    }
    // Has to come before StartNext, which would find the place still taken and, with maxActive at
    // 1, start nothing.
    leave.Now();
    State::StartNext(state);
}

}
