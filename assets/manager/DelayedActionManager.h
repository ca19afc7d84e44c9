#pragma once

#include "platform/core/Delegate.h"

namespace Foundation::DelayedActionManager {

// Called late in the frame once so many unscaled seconds have passed, at 0 in this frame's turn. Those that
// are due together are called in the order in which they were added.
void AddAction(Platform::Delegate<void()> action, double delay = 0);

}
