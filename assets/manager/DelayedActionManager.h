#pragma once

#include "platform/core/Delegate.h"

// Nothing uses it yet.
namespace Foundation::DelayedActionManager {

// Called late in the frame once so many unscaled seconds have passed. Without a delay it is called in this
// frame, before all that has waited. Those with the same time are called in the order in which they were
// added.
void AddAction(Platform::Delegate<void()> action, double delay = 0);

}
