#pragma once

#include "platform/core/Event.h"

// What the system tells the game. Handlers are called in their order, each guarded.
namespace Platform::System {

struct QuitWish {
    bool Refused = false;
};

extern Event<> OnLowMemory;
extern Event<bool> OnPause;  // true: into the background, false: back
extern Event<QuitWish&> OnQuitWish;

void RaiseLowMemory();
// Told twice, the game hears it once.
void SetPaused(bool paused);
bool IsPaused();
// Asks everybody; true when nobody refuses.
bool MayQuit();

void ResetForTests();

}
