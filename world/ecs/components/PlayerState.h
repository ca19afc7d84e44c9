/*
 * Numbers what the player's character is doing and how far its combat is automatic.
 */
#pragma once

#include "platform/core/Enum.h"

namespace World {

ENUM(PlayerState, (Idle, 0), (Dead, 1), (UsingSkill, 2), (Emoting, 3), (Harvesting, 4), (SystemInvincible, 5),
     (Teleporting, 6));

ENUM(PlayerAIType, (Manual, 0), (SemiAutoCombat, 1), (AutoCombat, 2));

}
