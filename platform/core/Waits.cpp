#include "platform/core/Waits.h"

namespace Platform {

Details::Poll All::Step(size_t enough) {
    if (_routines.empty()) return Details::Poll::Now;
    bool nextFrame = false, endOfFrame = false;
    for (Routine<>& routine : _routines) {
        if (!routine || routine.Frame()->HasEnded()) continue;
        routine.Frame()->outer = Details::RoutineFrame::Stepping();
        if (routine.Frame()->IsStopped()) return Details::Poll::NextFrame;
        if (routine.Step()) {
            const Details::Poll poll = routine.Frame()->NextPoll();
            nextFrame |= poll != Details::Poll::EndOfFrame;
            endOfFrame |= poll == Details::Poll::EndOfFrame || poll == Details::Poll::Both;
        } else if (++_ended == enough) {
            break;
        }
    }
    size_t empty = 0;
    for (const Routine<>& routine : _routines) empty += !routine;
    if (_ended + empty >= enough) {
        _routines.clear();
        return Details::Poll::Now;
    }
    if (!endOfFrame) return Details::Poll::NextFrame;
    return nextFrame ? Details::Poll::Both : Details::Poll::EndOfFrame;
}

}
