#include "platform/core/Waits.h"

#include <algorithm>

#include "platform/core/HeldRoutine.h"

namespace Platform {

Details::Poll All::Step(size_t enough) {
    bool nextFrame = false, endOfFrame = false;
    _ended = size_t(std::ranges::count(_routines, false, &Routine<>::operator bool));
    for (Routine<>& routine : _routines) {
        if (!routine) continue;
        const Details::RoutineFrame* const waiting = Details::RoutineFrame::Stepping();
        if (waiting && waiting->IsStopped()) return Details::Poll::NextFrame;
        if (StepHeld(routine)) {
            const Details::Poll poll = routine.Frame()->NextPoll();
            nextFrame |= poll != Details::Poll::EndOfFrame;
            endOfFrame |= poll == Details::Poll::EndOfFrame || poll == Details::Poll::Both;
            continue;
        }
        // Now, since its object may be about to go.
        routine = {};
        if (++_ended == enough) break;
    }
    if (_ended >= std::min(enough, _routines.size())) {
        _routines.clear();
        return Details::Poll::Now;
    }
    if (!endOfFrame) return Details::Poll::NextFrame;
    return nextFrame ? Details::Poll::Both : Details::Poll::EndOfFrame;
}

}
