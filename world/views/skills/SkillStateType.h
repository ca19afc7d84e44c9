#pragma once

#include "platform/core/Enum.h"

namespace World {

// Idle lasts while a skill is being charged.
ENUM(SkillStateType, (None, 0), (Idle, 1), (Action, 2), (Cancel, 3), (Start, 4), (Stop, 5), (RaiseWeapon, 6));

}
