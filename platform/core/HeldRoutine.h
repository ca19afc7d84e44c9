#pragma once

#include "platform/core/Routine.h"

namespace Platform {

// For a routine that steps others itself: the next step of one that it holds. As if it were awaited, that one
// stops with its holder, and goes before the memory of its object does; its place is then empty. It has to
// stay where it is from its first step on.
bool StepHeld(Routine<>& held);

}
