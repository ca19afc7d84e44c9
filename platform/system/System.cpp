/*
 * Holds the paused flag and passes what the system reports on to the handlers of three events.
 */
#include "platform/system/System.h"

namespace Platform::System {

Event<> OnLowMemory;
Event<bool> OnPause;
Event<QuitWish&> OnQuitWish;

namespace {

bool s_paused = false;

}

void RaiseLowMemory() { OnLowMemory.RaiseSafely(); }

void SetPaused(bool paused) {
    // The flag changes before the handlers run, so IsPaused() already tells them the new state.
    if (std::exchange(s_paused, paused) != paused) OnPause.RaiseSafely(paused);
}

bool IsPaused() { return s_paused; }

bool MayQuit() {
    QuitWish wish;
    OnQuitWish.RaiseSafely(wish);
    return !wish.Refused;
}

void ResetForTests() {
    OnLowMemory.Clear();
    OnPause.Clear();
    OnQuitWish.Clear();
    s_paused = false;
}

}
