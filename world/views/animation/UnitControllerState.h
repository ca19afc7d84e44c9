/*
 * The vocabulary shared by a unit's animation controller and the transition rules: states, lasting
 * conditions, triggers and integers. Trigger values index a bit set sized by their count, so they
 * must run from zero without gaps. As the rules' answer, the state None means no change.
 */
#pragma once

#include "platform/core/Enum.h"

namespace World {

ENUM(UnitControllerState, (None, 0), (Idle, 1), (Dead, 2), (Walk, 3), (StunLoop, 4), (StunEnd, 5),
     (JumpStart, 6), (JumpEnd, 7), (DrawWeapon, 8), (SheatheWeapon, 9), (RaiseWeapon, 10), (CombatIdle, 11),
     (CombatWalk, 12), (CombatJumpStart, 13), (CombatJumpEnd, 14), (CombatChannel, 15), (CombatAction, 16),
     (Damage, 17), (Spawn, 18), (Despawn, 19), (EmoteStart, 20), (EmoteLoop, 21), (Extra0, 22), (Extra1, 23),
     (Extra2, 24), (Extra3, 25));

ENUM(UnitControllerBool, (None, 0), (InCombat, 1), (IsRunning, 2), (IsStunned, 3), (IsDead, 4),
     (IsHarvesting, 5), (HasWeapon, 6), (ShowWeapon, 7), (Despawned, 8));

// A trigger stays raised until a change of state uses it up, or it is reset.
ENUM(UnitControllerTrigger, (None, 0), (Jump, 1), (Action, 2), (Channel, 3), (Cancel, 4), (Cast, 5),
     (Damage, 6), (Extra0, 7));

ENUM(UnitControllerInteger, (CastState, 0));

}
