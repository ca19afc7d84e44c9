#pragma once

#include "platform/core/Routine.h"

namespace Tovanel::UI {

// Brings what was paid and has not arrived, because the line was bad or the game has ended. The player hears
// of it only if there was something; what fails is for the next time.
Platform::Routine<> RestorePurchases();

}
