/*
 * Decides which animation state a unit goes to next, which clip belongs to it and what a change
 * does to the unit. Step reads the context and looks in three places in turn: the rows of the
 * current state, the rows open to all states, and what follows a clip that has ended. It uses up
 * triggers but leaves CurrentState alone, so the caller has to store the answer before ClipOf can
 * name the new clip. OnExit and OnEnter then carry the change to the unit, and several things one
 * of them switches on or off are put back by the other.
 */
#include "world/views/animation/UnitStates.h"

#include "world/views/EmotionKit.h"
#include "world/views/FaceAnimator.h"
#include "world/views/LegacyUnit.h"
#include "world/views/skills/Skill.h"
#include "world/views/skills/SkillExecutor.h"

namespace World::UnitStates {

namespace {

using State = UnitControllerState;
using Trigger = UnitControllerTrigger;
using enum UnitControllerState_::UnitControllerState;

// One rule of the tables. From is compared only for rows in s_transitions; in s_fromAnyState it is
// None and isn't read.
struct Transition {
    State From;
    State To;
    // A plain function pointer, so a condition can capture nothing and has to find all it needs in
    // the context.
    bool (*When)(const Context&);
    // Must be raised too, and is used up.
    Trigger Uses = Trigger::None;
    // Dropped if raised, but not required. When Cancel ends RaiseWeapon, an Action raised
    // meanwhile goes too; otherwise CombatIdle would start raising the weapon again at the next
    // step.
    Trigger AlsoClears = Trigger::None;
};

// The condition is a single macro argument, so a comma in it must stand inside parentheses.
#define WHEN(condition) []([[maybe_unused]] const Context& c) -> bool { return condition; }

bool Always(const Context&) { return true; }
// Keeps death and stun from cutting an action short. A unit that dies in RaiseWeapon still goes on
// to CombatAction, whose own row leads to Dead when the clip ends. The Damage and Extra0 triggers
// don't ask this and can interrupt.
bool IsActing(const Context& c) { return c.CurrentState == RaiseWeapon || c.CurrentState == CombatAction; }

// Of one state, the first that holds is taken.
constexpr Transition s_transitions[] = {
    {Idle, DrawWeapon, WHEN(c.InCombat&& c.HasWeapon)},
    {Idle, CombatIdle, WHEN(c.InCombat)},
    {Idle, Walk, WHEN(c.IsMoving)},
    {Idle, JumpStart, Always, Trigger::Jump},

    {Dead, DrawWeapon, WHEN(!c.IsDead && c.InCombat)},
    {Dead, Despawn, WHEN(c.IsDead&& c.Despawned&& c.IsCreature&& c.ClipEnded)},
    {Dead, SheatheWeapon, WHEN(!c.IsDead && c.WeaponIsDrawn && c.HasWeapon)},
    {Dead, Idle, WHEN(!c.IsDead)},

    {Walk, Idle, WHEN(!c.IsMoving)},
    {Walk, JumpStart, Always, Trigger::Jump},

    {StunLoop, DrawWeapon, WHEN(!c.IsStunned && c.InCombat && c.HasWeapon && !c.IsCreature)},
    {StunLoop, CombatIdle, WHEN(!c.IsStunned && c.InCombat)},
    {StunLoop, SheatheWeapon, WHEN(!c.IsStunned && c.WeaponIsDrawn && c.HasWeapon && !c.IsCreature)},
    {StunLoop, Idle, WHEN(!c.IsStunned)},

    {RaiseWeapon, CombatIdle, Always, Trigger::Cancel, Trigger::Action},

    {CombatIdle, SheatheWeapon, WHEN(!c.InCombat && c.HasWeapon)},
    {CombatIdle, Idle, WHEN(!c.InCombat)},
    {CombatIdle, CombatWalk, WHEN(c.IsMoving)},
    {CombatIdle, CombatJumpStart, Always, Trigger::Jump},
    {CombatIdle, CombatChannel, Always, Trigger::Channel},
    {CombatIdle, CombatAction, WHEN(!c.ShowWeapon), Trigger::Action},
    {CombatIdle, RaiseWeapon, Always, Trigger::Action},

    {CombatWalk, CombatIdle, WHEN(!c.IsMoving)},
    {CombatWalk, CombatJumpStart, Always, Trigger::Jump},

    {CombatChannel, CombatIdle, Always, Trigger::Cancel},
    {CombatChannel, RaiseWeapon, WHEN(c.ShowWeapon), Trigger::Action},
    {CombatChannel, CombatAction, Always, Trigger::Action},

    {CombatAction, Dead, WHEN(c.IsDead&& c.ClipEnded)},
    {CombatAction, CombatIdle, Always, Trigger::Cancel},

    {Despawn, Idle, WHEN(!c.Despawned && !c.InCombat)},
    {Despawn, CombatIdle, WHEN(!c.Despawned)},

    {EmoteStart, Walk, WHEN(c.IsMoving && !c.InCombat)},
    {EmoteStart, CombatWalk, WHEN(c.IsMoving)},
    {EmoteStart, StunLoop, WHEN(c.IsStunned)},
    {EmoteLoop, Walk, WHEN(c.IsMoving && !c.InCombat)},
    {EmoteLoop, CombatWalk, WHEN(c.IsMoving)},
    {EmoteLoop, StunLoop, WHEN(c.IsStunned)},
};

// Tried when the state's own have given nothing. Death leaves a stun set, and must win over it.
constexpr Transition s_fromAnyState[] = {
    {None, Dead, WHEN(c.IsDead&& c.CurrentState != Dead && c.CurrentState != Despawn && !IsActing(c)),
     Trigger::None, Trigger::Damage},
    {None, StunLoop, WHEN(c.IsStunned && !c.IsDead && c.CurrentState != StunLoop && !IsActing(c))},
    {None, Damage, Always, Trigger::Damage},
    {None, Extra0, Always, Trigger::Extra0},
};

#undef WHEN

// Changes the context only when the whole rule holds. With Action raised and ShowWeapon set, the
// row from CombatIdle to CombatAction fails and leaves the trigger raised, so that the RaiseWeapon
// row after it can use it.
bool Fires(const Transition& transition, Context& context) {
    if (transition.Uses != Trigger::None && !context.IsSet(transition.Uses)) return false;
    if (!transition.When(context)) return false;
    // For a row without a trigger this clears the bit of None, which Fires never tests.
    context.Set(transition.Uses, false);
    context.Set(transition.AlsoClears, false);
    return true;
}

// None where the state holds.
State AfterClip(const Context& context) {
    // Read from InCombat at this step, so a unit whose combat ended during a hit or an emote comes
    // to rest in Idle.
    const State atRest = context.InCombat ? CombatIdle : Idle;
    switch (context.CurrentState) {
        case None:
        // Idle follows itself, which lets a new idle clip begin each time one ends.
        case Idle:
        case StunEnd:
        // Goes to Idle even if combat has begun again; the rows of Idle then lead back to
        // DrawWeapon or CombatIdle.
        case SheatheWeapon:
            return Idle;
        case JumpStart:
            return JumpEnd;
        case JumpEnd:
            return context.IsMoving ? Walk : Idle;
        case DrawWeapon:
        case CombatIdle:
        case CombatAction:
            return CombatIdle;
        case RaiseWeapon:
            return CombatAction;
        case CombatJumpStart:
            return CombatJumpEnd;
        case CombatJumpEnd:
            return context.IsMoving ? CombatWalk : CombatIdle;
        case Spawn:
            return context.InCombat ? DrawWeapon : Idle;
        case EmoteStart:
            return context.HasEmoteLoop ? EmoteLoop : atRest;
        case Damage:
        case Extra0:
        case Extra1:
        case Extra2:
        case Extra3:
            return atRest;
        // Dead, Walk, StunLoop, CombatWalk, CombatChannel, Despawn and EmoteLoop last beyond their
        // clip and are left only through a rule.
        default:
            return None;
    }
}

struct StateClip {
    State Of;
    AnimationName Clip;
    // When false, a weapon or an accessory that joins the unit in this state gets no clip, though
    // the unit itself has one.
    bool IsForPieces = true;
};

// Found by state, so the order is free. CombatAction and Damage are absent because their clips
// depend on the context.
constexpr StateClip s_clips[] = {
    {Idle, AnimationName::Idle0},
    {Dead, AnimationName::Dead},
    {Walk, AnimationName::Walk},
    {StunLoop, AnimationName::StunLoop},
    {StunEnd, AnimationName::StunEnd},
    {JumpStart, AnimationName::JumpStart},
    {JumpEnd, AnimationName::JumpEnd},
    {DrawWeapon, AnimationName::DrawWeapon},
    {SheatheWeapon, AnimationName::SheatheWeapon},
    {RaiseWeapon, AnimationName::RaiseWeapon},
    {CombatIdle, AnimationName::CombatIdle0, false},
    {CombatWalk, AnimationName::CombatWalk, false},
    {CombatJumpStart, AnimationName::CombatJumpStart, false},
    {CombatJumpEnd, AnimationName::CombatJumpEnd, false},
    {CombatChannel, AnimationName::Channel, false},
    {Spawn, AnimationName::Spawn},
    {Despawn, AnimationName::Despawn},
    {EmoteStart, AnimationName::EmoteStart},
    {EmoteLoop, AnimationName::EmoteLoop},
    {Extra0, AnimationName::Roar, false},
};

// A state without a row gets one made up with the clip None, so callers needn't check for a
// missing row.
StateClip ClipRowOf(State state) {
    const auto* const found = std::ranges::find(s_clips, state, &StateClip::Of);
    return found == std::end(s_clips) ? StateClip{state, AnimationName::None} : *found;
}

// For a character struck down or stunned in combat. Outside combat nothing is done here.
void PutWeaponAway(LegacyUnit& unit) {
    if (unit.IsCharacter() && unit.IsInCombat()) unit.SheatheWeapon();
}

// An emote or a meal may have cut the drawing or the sheathing short.
void FinishDrawing(LegacyUnit& unit) {
    if (unit.IsInCombat()) unit.DrawWeapon();
}
// The counterpart of FinishDrawing: between them they bring the weapon in line with combat,
// whichever clip was cut short. Neither asks whether the weapon is already where it belongs.
void FinishSheathing(LegacyUnit& unit) {
    if (!unit.IsInCombat()) unit.SheatheWeapon();
}

// Undoes the hiding done by an emote or by Despawn. If the unit holds something other than its
// main weapon, visibility stays as it is.
void ShowMainWeapon(LegacyUnit& unit) {
    if (!unit.CurrentWeapon() || unit.CurrentWeapon() == unit.MainWeapon()) unit.SetWeaponVisible(true);
}

void PlayOn(LegacyUnit& unit, const Ref<Skill>& effect) {
    if (effect) effect->ActivateWith(&unit);
}

}

// Each call may use up a trigger, so an answer that isn't acted on is lost: a second call won't
// find the trigger again.
State Step(Context& context) {
    // The state's own rows win even over death. A dead unit in CombatIdle with a weapon and
    // InCombat already false goes to SheatheWeapon first; that state has no rows of its own, so
    // the next step leads to Dead.
    for (const Transition& transition : s_transitions) {
        if (transition.From == context.CurrentState && Fires(transition, context)) return transition.To;
    }
    for (const Transition& transition : s_fromAnyState) {
        if (Fires(transition, context)) return transition.To;
    }
    // Reached only when no rule held, so a raised trigger or a changed condition takes precedence
    // over the natural end of a clip.
    return context.ClipEnded ? AfterClip(context) : None;
}

AnimationName GetDamageAnimationName(DamageAnimationName damageAnimation) {
    if (damageAnimation == DamageAnimationName::DamageNormal) return AnimationName::DamagedNormal;
    return damageAnimation == DamageAnimationName::DamageBig ? AnimationName::DamagedBig
                                                             : AnimationName::None;
}

// CurrentState must already be the new state, and ActionAnimation or DamageAnimation must be set
// before an action or a hit begins.
AnimationName ClipOf(const Context& context) {
    if (context.CurrentState == CombatAction) return Data::ToActionAnimationName(context.ActionAnimation);
    if (context.CurrentState == Damage) return GetDamageAnimationName(context.DamageAnimation);
    return ClipRowOf(context.CurrentState).Clip;
}

// Takes only the state, without a context, so CombatAction and Damage give None here.
AnimationName PieceClipOf(State state) {
    const StateClip row = ClipRowOf(state);
    return row.IsForPieces ? row.Clip : AnimationName::None;
}

void OnEnter(State state, LegacyUnit& unit) {
    switch (state) {
        case Dead:
            PutWeaponAway(unit);
            return PlayOn(unit, unit.DeathEffect);
        case StunLoop:
            return PutWeaponAway(unit);
        case Idle:
            if (unit.IsCharacter()) unit.GetFaceAnimator().SetDefaultExpression();
            // Sheathing and showing are separate matters: the first depends on combat, the second
            // on which weapon is in hand.
            FinishSheathing(unit);
            return ShowMainWeapon(unit);
        case CombatIdle:
            FinishDrawing(unit);
            return ShowMainWeapon(unit);
        case Spawn:
            if (unit.IsCreature()) PlayOn(unit, unit.SpawnEffect);
            return;
        case Despawn:
            if (!unit.IsCreature()) return;
            PlayOn(unit, unit.DespawnEffect);
            // OnExit shows the view again; the weapon reappears on entering Idle or CombatIdle,
            // where the rows of Despawn lead.
            unit.SetViewVisible(false);
            unit.SetWeaponVisible(false);
            return unit.SetAccessoriesVisible(false);
        case RaiseWeapon:
            // The executor stays inactive while the weapon is being raised; OnExit activates it
            // again, so the exit has to run before CombatAction is entered and calls Action.
            unit.GetSkillExecutor().SetActive(false);
            unit.RaiseCurrentWeapon();
            return unit.GetSkillExecutor().RaiseWeapon();
        case CombatChannel:
            unit.IsChannelling = true;
            return;
        case CombatAction:
            unit.IsCasting = true;
            return unit.GetSkillExecutor().Action();
        case EmoteStart:
        case EmoteLoop:
            FinishSheathing(unit);
            // Checked on entering the loop as well as the start. The unit may have no emote by
            // then, hence the test for null.
            if (unit.CurrentEmote() && unit.CurrentEmote()->HideWeapons) unit.SetWeaponVisible(false);
            return;
        case JumpStart:
        case CombatJumpStart:
            return unit.OnJumpStarted.Raise();
        default:
            return;
    }
}

// Must get the state being left, together with the one that follows, since an emote's end depends
// on both.
void OnExit(State state, State next, LegacyUnit& unit) {
    switch (state) {
        case Despawn:
            if (unit.IsCreature()) unit.SetViewVisible(true);
            return;
        case RaiseWeapon:
            unit.LowerCurrentWeapon();
            return unit.GetSkillExecutor().SetActive(true);
        case CombatChannel:
            unit.IsChannelling = false;
            return;
        case CombatAction:
            // Cleared however the action ends, whether by its clip, by Cancel or by a hit.
            unit.IsCasting = false;
            return unit.GetSkillExecutor().DeactivateIfPossible();
        case EmoteStart:
        // Going on from EmoteStart to EmoteLoop is still the same emote, so it isn't reset.
        case EmoteLoop:
            // Back to the start means that another emote has taken this one's place already.
            if (next != EmoteLoop && next != EmoteStart) unit.ResetEmote();
            return;
        case JumpStart:
        case CombatJumpStart:
            // Raised on leaving the start of the jump, thus before JumpEnd or CombatJumpEnd plays,
            // and also when stun or death cuts the jump short.
            return unit.OnJumpFinished.Raise();
        default:
            return;
    }
}

}
