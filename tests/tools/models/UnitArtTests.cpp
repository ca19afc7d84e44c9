/*
 * Plays the art of weapons, creatures, emotes and people in a showroom and checks it against the
 * rows of the master data. A test adds units, starts an action, lets showroom time pass and then
 * reads the report or the state of the unit. Time moves on through Pass, so the order of actions
 * and passes decides what a check sees. The log is collected throughout, and a line in it fails
 * the test even if its other checks hold.
 */
#include <gtest/gtest.h>

#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "data/masterdata/Social.h"
#include "data/masterdata/Weapons.h"
#include "foundation/FieldMarks.h"
#include "tests/Pictures.h"
#include "tests/data/LogLines.h"
#include "tools/sheets/Showroom.h"
#include "world/views/skeleton/LegacySkeleton.h"

using namespace Sheets;

namespace {

// The art, played by the field's own views, of which none may complain.
class UnitArt : public testing::Test {
  protected:
    // Runs after the test's body while the members are still alive, so what was logged during the
    // body is seen here.
    ~UnitArt() override { EXPECT_EQ(log.Text(), ""); }

    // The servers send one hit, and wait as long as the row says.
    void ExpectOneHitInTime(LegacyUnit& caster, int32_t skill, float seconds, LegacyUnit& target,
                            bool charged) {
        const auto report = showroom.Cast(caster, skill, target, charged);
        // A hit in the first 0.2 seconds would come before the blow can be seen to land.
        showroom.Pass(0.2);
        EXPECT_EQ(report->Impacts, 0) << "skill " << skill << " hits before its blow";
        // Counted from the cast, 0.2 seconds plus the row's time have then gone by: a row of 1.0
        // is checked at 1.2, which leaves a little slack.
        showroom.Pass(seconds);
        EXPECT_EQ(report->Impacts, 1) << "skill " << skill;
        EXPECT_TRUE(report->Finished) << "skill " << skill;
    }

    Showroom showroom;
    const Data::MasterDataTable& master = Data::Master();
    LogLines log;
};

}

TEST_F(UnitArt, EveryWeaponsSkillsHitOnceAndEndInTime) {
    // One slime serves as the target for all the weapons, and the hero is armed anew for each of
    // them.
    LegacyUnit& slime = showroom.AddCreature(1, {5, 0, 0});
    LegacyUnit& hero = showroom.AddCharacter(PlainHero(101));
    hero.SetInCombat(true);
    showroom.Pass(0.6);
    for (const auto& weapon : master.WeaponTable->items) {
        const auto& row = master.WeaponInfoTable->FindOrDefault(weapon.DisplayInfoId);
        showroom.Arm(hero, row.ID);
        for (const int32_t skill : {weapon.NormalSkillId, weapon.FatalSkillId}) {
            // The durations are listed by visual kit and not by skill, so the skill's own row has
            // to be read first.
            const int32_t kit = master.SkillTable->FindOrDefault(skill).VisualKitId;
            const auto duration = std::ranges::find(row.SkillDurations, kit,
                                                    [](const auto& entry) { return entry.SkillVisualKitId; });
            // This has to stop the test, because the next line reads through the iterator.
            ASSERT_NE(duration, row.SkillDurations.end()) << "weapon " << weapon.ID;
            // The fatal skill is cast charged and the normal one is not.
            ExpectOneHitInTime(hero, kit, duration->Duration, slime, skill == weapon.FatalSkillId);
        }
    }
}

TEST_F(UnitArt, EveryCreatureAttacksAndVanishesWhenItIsBeaten) {
    LegacyUnit& hero = showroom.AddCharacter(PlainHero());
    for (const auto& row : master.CreatureInfoTable->items) {
        // A new creature is added for each row, and it is beaten and despawned before the next one
        // comes.
        LegacyUnit& creature = showroom.AddCreature(row.ID, {4, 0, 0});
        creature.SetInCombat(true);
        showroom.Pass(0.1);
        for (const auto& [skill, seconds] : row.SkillDurations)
            ExpectOneHitInTime(creature, skill, seconds, hero, true);
        creature.SetDead(true);
        // Both are set before time moves on. The death has to play out first, and the state must
        // have reached Despawn once the row's death time is over.
        creature.SetDespawned(true);
        showroom.Pass(row.DeathSkillDuration);
        EXPECT_TRUE(creature.CurrentStateIs(World::UnitControllerState::Despawn)) << "creature " << row.ID;
    }
}

// Without its clip a state goes on with the one before, and ends when that does.
TEST_F(UnitArt, EveryStateThatAUnitCanBeInHasItsClip) {
    using enum Data::AnimationName_::AnimationName;
    // The name goes into the message together with the number of the clip, since one test covers
    // the hero and the creatures.
    const auto expectClips = [](const LegacyUnit& unit, const std::string& who) {
        for (const auto clip : {Idle0, Walk, CombatIdle0, CombatWalk, JumpStart, JumpEnd, CombatJumpStart,
                                CombatJumpEnd, StunLoop, StunEnd, DamagedNormal, DamagedBig, Dead, Spawn,
                                Despawn, Channel, Attack, Cast, Roar})
            EXPECT_TRUE(unit.HasAnimation(clip)) << who << ' ' << int(clip);
        // The clips for weapons and numbered skills are asked of characters alone.
        if (unit.IsCreature()) return;
        for (const auto clip : {DrawWeapon, SheatheWeapon, RaiseWeapon, Skill0, Skill1, Skill2, Skill3})
            EXPECT_TRUE(unit.HasAnimation(clip)) << who << ' ' << int(clip);
    };
    expectClips(showroom.AddCharacter(PlainHero()), "the hero");
    for (const auto& row : master.CreatureInfoTable->items)
        expectClips(showroom.AddCreature(row.ID), row.ModelAssetPath);
}

TEST_F(UnitArt, AnEmoteThatDoesNotLoopEndsAndAMealHeals) {
    LegacyUnit& hero = showroom.AddCharacter(PlainHero(101));
    for (const auto& emote : master.EmotionTable->items) {
        showroom.Emote(hero, emote.VisualKitId);
        showroom.Pass(2.2);
        // Checked both ways: after 2.2 seconds an emote that does not loop must be over, and one
        // that loops must still be running.
        EXPECT_EQ(hero.IsEmoting(), NameOf(emote.LoopType) == "Loop") << "emote " << emote.ID;
        // A looping emote would otherwise run on into the next round.
        hero.StopEmote();
        showroom.Pass(0.1);
    }
    showroom.Emote(hero, 40001);
    // The hero is both the one who aims and the target, so the single impact expected below falls
    // on the hero.
    const auto report = showroom.Aim(hero, hero);
    showroom.Pass(1.2);
    EXPECT_EQ(report->Impacts, 1);
    EXPECT_TRUE(report->Finished);
}

TEST_F(UnitArt, PeopleOfEveryRaceAreDressedAndArmed) {
    // The four stand side by side along x, from -1.8 to 1.9, so that one close picture shows the
    // races together.
    showroom.AddCharacter({"", Types::Race::Man, 1, 2, 1, 1, 3, 12, 11, 13, 14, 101, {1, 4}}, {-1.8f, 0, 0});
    showroom.AddCharacter({"", Types::Race::Woman, 2, 3, 3, 2, 2, 32, 31, 33, 34, 302, {5, 7}},
                          {-0.6f, 0, 0});
    showroom.AddCharacter({"", Types::Race::Big, 2, 1, 4, 4, 1, 22, 21, 23, 24, 802, {3}}, {0.7f, 0, 0});
    showroom.AddCharacter({"", Types::Race::Small, 3, 4, 2, 1, 4, 12, 11, 13, 14, 502, {2, 6}}, {1.9f, 0, 0});
    showroom.Pass(0.1);
    showroom.CloseUp({0, 1, 0}, 2.5f);
    ExpectPicture(showroom.Shoot(400, 200), "people");
}

TEST_F(UnitArt, ItemsHangAtBonesThatPeopleHave) {
    using namespace Foundation::FieldMarks;
    // The names come from the marks of the class itself, so a bone added to that enumeration is
    // checked here without a change to the test.
    const auto& marks = Need(MarkedClass::ByName("ItemAttachment")).Marks;
    const auto bones = std::ranges::find(marks, "BoneName", &Mark::Field);
    ASSERT_NE(bones, marks.end());
    const LegacyUnit& hero = showroom.AddCharacter(PlainHero());
    // std::get throws if the mark is not an enumeration, so a changed kind of field cannot slip
    // through as an empty list.
    for (const std::string& name : std::get<EnumField>(bones->Is).Names)
        EXPECT_TRUE(hero.GetSkeleton()->GetBone(name)) << name;
}
