#include "data/util/AsyncUtility.h"

#include <algorithm>

namespace Data::AsyncUtility {

namespace {

std::vector<RoutineHandle> StartAll(Routines routines) {
    std::vector<RoutineHandle> running;
    for (Routine<>& routine : routines) running.push_back(Tasks::Start(std::move(routine)));
    return running;
}

}

Routine<> Sequence(Routines routines) {
    for (Routine<>& routine : routines) co_await std::move(routine);
}

Routine<> WaitForAll(Routines routines) {
    for (const RoutineHandle& routine : StartAll(std::move(routines))) co_await routine;
}

Routine<> WaitForAny(Routines routines) {
    const std::vector<RoutineHandle> running = StartAll(std::move(routines));
    co_await Until([&] { return std::ranges::any_of(running, &RoutineHandle::Ready); });
    for (const RoutineHandle& routine : running) routine.Stop();
}

}
