/*
 * Lists animation clips under fixed numbers and turns the names that skills use into the clips
 * that a kit can have. A cast name goes through the switch at the end, and a clip name comes out.
 */
#pragma once

#include "platform/core/Enum.h"

namespace Data {

// The clips that a kit of animations can have.
ENUM(AnimationName, (None, 0), (Idle0, 1), (Idle1, 2), (Idle2, 3), (Idle3, 4), (Dead, 5), (Walk, 6),
     (StunLoop, 7), (StunEnd, 8), (JumpStart, 9), (JumpEnd, 10), (RaiseWeapon, 11), (DamagedNormal, 12),
     (DamagedBig, 13), (ProfessionGather, 14), (ProfessionFishing, 15), (Spawn, 16), (Despawn, 17),
     (DrawWeapon, 18), (SheatheWeapon, 19), (CombatIdle0, 20), (CombatIdle1, 21), (CombatIdle2, 22),
     (CombatIdle3, 23), (CombatWalk, 24), (CombatJumpStart, 25), (CombatJumpEnd, 26), (Attack, 27),
     (Channel, 28), (Cast, 29), (Done, 30), (Skill0, 31), (Skill1, 32), (Skill2, 33), (Skill3, 34),
     (EmoteStart, 35), (EmoteLoop, 36), (Default, 37), (Roar, 38), (Extra1, 39), (Extra2, 40), (Extra3, 41),
     (Extra4, 42), (Extra5, 43), (Extra6, 44), (Extra7, 45), (Idle4, 46), (Idle5, 47), (Idle6, 48),
     (Idle7, 49), (CombatIdle4, 50), (CombatIdle5, 51), (CombatIdle6, 52), (CombatIdle7, 53));

// What skills ask for.
ENUM(CastAnimationName, (None, -1), (Attack, 0), (Cast, 1), (SpecialAttack, 2), (SpecialAttack1, 3),
     (SpecialAttack2, 4), (SpecialAttack3, 5), (Roar, 6));
ENUM(DamageAnimationName, (None, 0), (DamageNormal, 1), (DamageBig, 2));

// Goes name by name because the two lists number the same clips differently: Cast is 1 for skills
// but 29 among the clips, where 1 is Idle0, so converting the bare number would give the wrong
// clip.
constexpr AnimationName ToActionAnimationName(CastAnimationName name) {
    switch (name) {
        case CastAnimationName::Attack:
            return AnimationName::Attack;
        case CastAnimationName::Cast:
            return AnimationName::Cast;
        // The name without a number takes Skill0, so the others keep theirs: SpecialAttack3
        // becomes Skill3.
        case CastAnimationName::SpecialAttack:
            return AnimationName::Skill0;
        case CastAnimationName::SpecialAttack1:
            return AnimationName::Skill1;
        case CastAnimationName::SpecialAttack2:
            return AnimationName::Skill2;
        case CastAnimationName::SpecialAttack3:
            return AnimationName::Skill3;
        case CastAnimationName::Roar:
            return AnimationName::Roar;
        // CastAnimationName::None, which is -1, and numbers outside the list end here as clip 0.
        default:
            return AnimationName::None;
    }
}

}
