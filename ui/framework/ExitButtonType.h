#pragma once

#include "platform/core/Enum.h"

namespace Tovanel::UI {

// The ways out that the corner of the screen can offer.
ENUM(ExitButtonType, (Close, 0), (ReturnToQuestBoard, 1), (Return, 2), (ReturnToPortTown, 3), (Invisible, 4));

}
