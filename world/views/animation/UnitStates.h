#pragma once

#include <bitset>

#include "world/views/ViewTypes.h"
#include "world/views/animation/UnitControllerState.h"

// The rules by which the model of a unit goes from one animation state to the next: one table for all units.
namespace World::UnitStates {

// What the rules read and write of one unit.
struct Context {
    bool ShowWeapon = false, IsStunned = false, IsMoving = false, IsDead = false, InCombat = false,
         Despawned = false;
    std::bitset<Count<UnitControllerTrigger>()> Triggers;
    CastAnimationName ActionAnimation = CastAnimationName::Attack;
    DamageAnimationName DamageAnimation = DamageAnimationName::DamageNormal;
    UnitControllerState CurrentState{};

    // As they are at this step.
    bool HasWeapon = false, WeaponIsDrawn = false, IsCreature = false, ClipEnded = false,
         HasEmoteLoop = false;

    bool IsSet(UnitControllerTrigger trigger) const { return Triggers[size_t(trigger)]; }
    void Set(UnitControllerTrigger trigger, bool value) { Triggers[size_t(trigger)] = value; }
};

// The state to change to, which may be the current one anew, or None. Uses up the trigger that led there.
UnitControllerState Step(Context& context);

// For Idle the usual one.
AnimationName ClipOf(const Context& context);
AnimationName GetDamageAnimationName(DamageAnimationName damageAnimation);
// What a weapon or an accessory shows in a state when it joins the unit.
AnimationName PieceClipOf(UnitControllerState state);

// What happens to the unit with a change.
void OnEnter(UnitControllerState state, LegacyUnit& unit);
void OnExit(UnitControllerState state, UnitControllerState next, LegacyUnit& unit);

}
