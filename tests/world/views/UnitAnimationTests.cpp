/*
 * Checks how a unit picks its animation state and the clip that goes with it. The first test feeds
 * the bare state function a table of situations and needs no scene. The others drive a whole unit
 * through its setters and steps, where clips of half a second, or five steps, decide when a state
 * may end. Clip lengths also serve as marks that tell which kit a clip came from.
 */
#include "platform/animation/ClipPlayer.h"
#include "platform/drawing/MeshRenderer.h"
#include "tests/world/views/ViewFixture.h"
#include "world/views/EmotionKit.h"
#include "world/views/animation/UnitController.h"

namespace World {

namespace {

using State = UnitControllerState;
using Trigger = UnitControllerTrigger;
using UnitAnimation = ViewTest;

TEST(UnitStates, FlagsTriggersAndTheEndOfTheClipLeadOn) {
    using enum State;
    // Each row is one call. None as the next state means that the unit stays where it is. Rows
    // build on each other: a moving unit in Idle first goes to Walk and keeps the jump raised, and
    // the next row, starting from Walk, uses it up and gives JumpStart.
    const struct {
        UnitStates::Context Before;
        Trigger Raised;
        State Next;
        // A trigger is cleared when the step acts on it. It stays raised when another change comes
        // first or when the present state cannot use it, such as an action during CombatWalk.
        bool StaysRaised = false;
    } cases[] = {
        {{.CurrentState = Idle}, {}, None},
        {{.CurrentState = Idle, .ClipEnded = true}, {}, Idle},
        {{.InCombat = true, .CurrentState = Idle, .HasWeapon = true}, {}, DrawWeapon},
        {{.InCombat = true, .CurrentState = Idle}, {}, CombatIdle},
        {{.IsMoving = true, .CurrentState = Idle}, Trigger::Jump, Walk, true},
        {{.IsMoving = true, .CurrentState = Walk}, Trigger::Jump, JumpStart},
        {{.IsMoving = true, .CurrentState = Walk, .ClipEnded = true}, {}, None},
        {{.IsMoving = true, .CurrentState = JumpEnd, .ClipEnded = true}, {}, Walk},
        {{.IsMoving = true, .InCombat = true, .CurrentState = CombatWalk}, Trigger::Action, None, true},
        {{.InCombat = true, .CurrentState = CombatIdle}, Trigger::Action, CombatAction},
        {{.ShowWeapon = true, .InCombat = true, .CurrentState = CombatChannel}, Trigger::Action, RaiseWeapon},
        {{.CurrentState = CombatIdle, .HasWeapon = true}, {}, SheatheWeapon},
        {{.CurrentState = CombatAction}, Trigger::Damage, Damage},
        {{.IsDead = true, .CurrentState = CombatAction}, {}, None},
        {{.IsDead = true, .CurrentState = CombatAction, .ClipEnded = true}, {}, Dead},
        {{.IsStunned = true, .CurrentState = RaiseWeapon}, {}, None},
        {{.IsStunned = true, .IsDead = true, .CurrentState = Dead}, {}, None},
        {{.IsDead = true, .Despawned = true, .CurrentState = Dead, .ClipEnded = true}, {}, None},
        {{.CurrentState = Dead, .HasWeapon = true, .WeaponIsDrawn = true}, {}, SheatheWeapon},
        {{.InCombat = true, .CurrentState = StunLoop, .HasWeapon = true}, {}, DrawWeapon},
        {{.InCombat = true, .CurrentState = StunLoop, .HasWeapon = true, .IsCreature = true}, {}, CombatIdle},
        {{.InCombat = true, .CurrentState = Spawn, .ClipEnded = true}, {}, DrawWeapon},
        {{.CurrentState = EmoteStart, .ClipEnded = true, .HasEmoteLoop = true}, {}, EmoteLoop},
        {{.InCombat = true, .CurrentState = EmoteStart, .ClipEnded = true}, {}, CombatIdle},
    };
    for (const auto& one : cases) {
        // Reports the index of the row, since the checks below are the same lines for all of them.
        SCOPED_TRACE(&one - cases);
        // The step changes the context by clearing triggers, so it works on a copy and the table
        // stays constant.
        UnitStates::Context context = one.Before;
        if (one.Raised != Trigger::None) context.Set(one.Raised, true);
        EXPECT_EQ(NameOf(UnitStates::Step(context)), NameOf(one.Next));
        EXPECT_EQ(context.IsSet(one.Raised), one.StaysRaised);
    }
}

TEST_F(UnitAnimation, ACreatureThatDiesStunnedFallsOnceAndLeaves) {
    LegacyUnit& unit = AddUnit();
    Skill& death = GiveSkill(unit, R"({"Skill": {}, "children": [{"SkillState": {"Type": "Action"}}]})");
    unit.DeathEffect = death;
    unit.SetStunned(true);
    Step(2);
    unit.SetDead(true);
    // Both flags are set together, yet the unit may not vanish at once: the clip of its death has
    // to play to the end first.
    unit.SetDespawned(true);
    // Four steps are 0.4 seconds, less than the clip of 0.5, so the unit is still in Dead. The
    // death effect has no delay and is already over. Four more steps pass the end of the clip and
    // lead to Despawn, which hides the body.
    Step(4);
    EXPECT_TRUE(unit.CurrentStateIs(State::Dead));
    EXPECT_TRUE(death.IsFinished());

    Step(4);
    EXPECT_TRUE(unit.CurrentStateIs(State::Despawn));
    EXPECT_FALSE(unit.GetModelObject()->GetBelow<SkinnedMeshRenderer>()->IsEnabled());
}

TEST_F(UnitAnimation, TheHighestKitWithTheClipOrItsReplacementPlays) {
    LegacyUnit& unit = AddUnit();
    // Returns the length of the clip that is current after the call: 0.5 means the model's own
    // kit, 2 the weapon's and 3 the emote's.
    const auto played = [&](AnimationName name) {
        unit.PlayAnimation(name);
        return unit.GetModelObject()->Get<ClipPlayer>()->Current()->length;
    };
    unit.SetAnimationOverrides(KitOf({AnimationName::Walk, AnimationName::Attack}, 2), WeaponOverrideSlot);
    unit.SetAnimationOverrides(KitOf({AnimationName::Walk, AnimationName::Roar}, 3), EmoteOverrideSlot);
    // Walk is in all three kits, and the emote slot stands above the weapon slot. Dead is only in
    // the model's own kit, so the search goes down to that.
    EXPECT_EQ(played(AnimationName::Walk), 3);
    EXPECT_EQ(played(AnimationName::Dead), 0.5f);
    EXPECT_EQ(played(AnimationName::Extra7), 0.5f) << "the former one goes on";
    EXPECT_TRUE(unit.IsPlaying(AnimationName::Dead));

    EXPECT_TRUE(unit.SetAnimationReplacement(AnimationName::Attack, AnimationName::Dead));
    // Neither Attack nor Dead is in the emote kit, so the weapon kit with Attack itself is the
    // highest match. With Roar as the replacement, the emote kit has a match and wins, although
    // the weapon kit holds the clip that was asked for.
    EXPECT_EQ(played(AnimationName::Attack), 2) << "only the model's own kit has the replacement";
    unit.SetAnimationReplacement(AnimationName::Attack, AnimationName::Roar);
    EXPECT_EQ(played(AnimationName::Attack), 3);
}

TEST_F(UnitAnimation, TheOtherIdleClipComesWithinSeventeenRounds) {
    LegacyUnit& unit = AddUnit();
    unit.SetAnimationOverrides(KitOf({AnimationName::Idle1}), WeaponOverrideSlot);
    int frames = 0;
    // The limit of 100 keeps the loop finite and lies above the 85 allowed below, so a clip that
    // never comes fails the test instead of hanging it.
    for (; frames < 100 && !unit.IsPlaying(AnimationName::Idle1); ++frames) Step();
    // One round of the idle clip is five frames. The first round has to be the ordinary clip, so
    // the other one cannot show any earlier.
    EXPECT_GE(frames, 5);
    EXPECT_LE(frames, 17 * 5);
}

TEST_F(UnitAnimation, AnEmoteTakesTheFormerOnesPlaceAndEndsWithAStep) {
    LegacyUnit& unit = AddUnit<LegacyCharacter>();
    const auto sit = std::make_shared<EmotionKit>(), wave = std::make_shared<EmotionKit>();
    // This kit has no start clip, so the unit gets to its loop within two steps. The other kit has
    // one, and its start is still playing after as many.
    sit->CharacterAnimations = KitOf({AnimationName::EmoteLoop});
    sit->Skill =
        Author("snore", R"({"Skill": {}, "children": [{"SkillState": {"Type": "Idle", "Delay": 99}}]})");
    wave->CharacterAnimations = KitOf({AnimationName::EmoteStart, AnimationName::EmoteLoop});

    unit.PlayEmote(sit, true);
    Step(2);
    EXPECT_TRUE(unit.CurrentStateIs(State::EmoteLoop));
    // Held beyond the change of emotes, to check that the skill was stopped and its object
    // switched off. Its delay of 99 seconds rules out that it ended by itself.
    const Ref<Skill> snore = unit.CurrentSkill();
    ASSERT_TRUE(snore && snore->IsActive());

    unit.PlayEmote(wave, true);
    Step(2);
    EXPECT_TRUE(unit.IsPlaying(AnimationName::EmoteStart));
    EXPECT_EQ(unit.CurrentEmote(), wave.get());
    EXPECT_FALSE(snore->IsActive() || snore->Object().IsActive());

    unit.SetRunning(true);
    Step();
    EXPECT_TRUE(unit.CurrentStateIs(State::Walk));
    // The unit's own kit has no EmoteLoop, so finding none shows that the kit of the emote was
    // taken off along with the emote.
    EXPECT_FALSE(unit.CurrentEmote() || unit.HasAnimation(AnimationName::EmoteLoop));
    EXPECT_EQ(log.Text(), "");
}

}

}
