/*
 * Runs skills written as JSON templates on a caster and an enemy six units away, and checks what
 * they report and leave behind. The fixture casts through the unit, and its handlers append hits
 * and endings to one string, so a single comparison checks order, number and timing together. Some
 * tests skip the cast and activate the skill directly, which leaves the unit's states out of it.
 * Time passes only through Step, so the expected texts depend on the step counts and on the
 * half-second clips of the units.
 */
#include "platform/animation/ClipAnimation.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/Search.h"
#include "tests/world/views/ViewFixture.h"
#include "world/views/materials/Uniforms.h"
#include "world/views/skills/EnchantmentVisualKit.h"
#include "world/views/skills/MissileSkill.h"
#include "world/views/skills/SkillStateActions.h"

namespace World {

namespace {

using TargetInfo = SkillTargetInfo::TargetInfo;

// A fighter at 0 and its enemy at 6.
class SkillTest : public ViewTest {
  protected:
    // The two units are members with initialisers, so they already exist when this body runs. The
    // template for hits lasts 0.25 seconds, so it is gone after three steps. The two steps at the
    // end let the caster reach its combat state before a test casts.
    SkillTest() {
        Author("flash", R"({"name": "Flash", "ClipAnimation": {"clip": {"length": 0.25}}})");
        Author("arrow", R"({"name": "Arrow"})");
        Author(
            "hit",
            R"({"name": "Hit", "Skill": {}, "children": [{"SkillState": {"Type": "Action", "Delay": 0.25}}]})");
        caster.SetInCombat(true);
        Step(2);
    }

    // Of the skill with the id 1, at the enemy and at one without a view.
    void Cast(bool channeling = false, bool showWeapon = false) {
        // The handlers are added anew in every cast. A test that casts twice expects each hit
        // once, so it also checks that the handlers of the former run are gone; otherwise the
        // second text would hold doubled entries.
        caster.ActivateSkill(100, 1, channeling, showWeapon, [&] {
            caster.SkillTargetInfo = std::make_shared<SkillTargetInfo>(
                SkillTargetInfo{TargetInfo{.UnitId = 1, .Unit = enemy}, {TargetInfo{.UnitId = 2}}});
            caster.ImpactStateStarted +=
                [&](const TargetInfo& target) { told += "hit" + std::to_string(target.UnitId) + ' '; };
            caster.SkillFinished += [&](const std::shared_ptr<SkillTargetInfo>&) { told += "finished "; };
        });
    }

    // The flash belongs to the idle state and stops with it, so its presence shows that the charge
    // is still held. The hit effect appears at the chest, which is one unit above the target's
    // origin.
    static constexpr const char* Charged = R"({
        "AttackSkill": {"Id": 1, "hitInfo": {"Enabled": true, "Attachment": "Chest", "SkillTemplate": "hit"}},
        "children": [
            {"SkillState": {"Type": "Idle", "AnimatedObjects": [{"Template": "flash", "StopsWithState": true}]}},
            {"SkillState": {"Type": "Action"}}]})";

    LegacyUnit& caster = AddUnit();
    LegacyUnit& enemy = AddUnit(6);
    std::string told;
};

TEST_F(SkillTest, StatesFollowEachOtherAndListenersServeOneRun) {
    // The states are listed out of order on purpose: they are played as Start, Idle, Action, Stop
    // whatever their place in the list, and Cancel is not visited in a normal run.
    Skill& skill = GiveSkill(caster, R"({"Skill": {}, "children": [
        {"SkillState": {"Type": "Stop"}}, {"SkillState": {"Type": "Action", "AnimatedObjects": [{"Template": "flash"}]}},
        {"SkillState": {"Type": "Idle"}}, {"SkillState": {"Type": "Start"}}, {"SkillState": {"Type": "Cancel"}}]})");
    skill.AddStateStartedListener(
        [&](Skill& of, SkillStateType) { told += NameOf(of.CurrentState()) + ' '; });
    skill.AddSkillFinishedListener([&](Skill&) { told += "finished "; });
    skill.ActivateWith(&caster);
    // Only the action takes time, because of its flash of 0.25 seconds. After three steps it is
    // still running, and the next four bring it to its end.
    Step(3);
    EXPECT_EQ(told, "Start Idle Action ");
    EXPECT_TRUE(FindByName("Flash"));
    Step(4);
    EXPECT_EQ(told, "Start Idle Action Stop finished None ");
    // One condition covers all three, so the effect, the source and the listeners must each be
    // gone. Whoever wants to hear of the next run has to register again.
    EXPECT_FALSE(FindByName("Flash") || skill.Source() || skill.ListenerCount());
}

TEST_F(SkillTest, AChargeWaitsThenHitsEveryTargetAndEndsWithTheClip) {
    GiveSkill(caster, Charged);
    for (int round = 0; round < 2; ++round) {
        told.clear();
        Cast(true);
        // Two seconds are far longer than any clip here, yet nothing is told, since a channelled
        // cast stays in its idle state until the executor is told to cast.
        Step(20);
        EXPECT_TRUE(caster.IsChannelling && FindByName("Flash"));
        EXPECT_EQ(told, "");

        caster.GetSkillExecutor().Cast();
        Step(3);
        EXPECT_EQ(told, "hit1 hit2 ");
        // The enemy stands at x = 6 and its chest is 1 up. The second target has no view, but is
        // still reported in the text above.
        EXPECT_EQ(FindByName("Hit")->WorldPosition(), glm::vec3(6, 1, 0));
        Step(5);
        EXPECT_EQ(told, "hit1 hit2 finished ");
        EXPECT_FALSE(FindByName("Flash") || FindByName("Hit"));
    }
    // Two rounds leave one object in the pool, so the second round reused what the first gave
    // back. A larger number would mean that repeated casts pile up objects.
    EXPECT_EQ(InstancePool::Get()->Object().ChildCount(), 1);
    EXPECT_EQ(log.Text(), "");
}

TEST_F(SkillTest, ACancelledChargeTellsNobodyAndCanBeCastAgain) {
    GiveSkill(caster, Charged);
    Cast(true);
    Step(3);
    // The first number has to match the running cast. 101 belongs to no cast here, so the skill
    // goes on, and the same call with 100 ends it.
    caster.CancelSkill(101, 1);
    EXPECT_TRUE(caster.IsActivatingSkill(100, 1));
    caster.CancelSkill(100, 1);
    Step(3);
    EXPECT_EQ(told, "");
    EXPECT_TRUE(caster.CurrentStateIs(UnitControllerState::CombatIdle) && !FindByName("Flash"));

    Cast();
    Step(10);
    EXPECT_EQ(told, "hit1 hit2 finished ");
}

TEST_F(SkillTest, AnActionThatARaisedWeaponInterruptsIsPlayedAfterIt) {
    GiveSkill(caster, R"({"AttackSkill": {"Id": 1, "hitInfo": {"Enabled": true, "Delay": 0.35}},
        "children": [{"SkillState": {"Type": "Action", "Delay": 0.35}}]})");
    Cast(false, true);
    // Counted from the cast, the delay of 0.35 seconds would be over by the fourth step. Nothing
    // is told after five, because the half-second clip of the raised weapon comes first.
    Step(5);
    EXPECT_EQ(told, "");
    Step(12);
    EXPECT_EQ(told, "hit1 hit2 finished ");
}

TEST_F(SkillTest, ItEndsAlsoWithoutClipsAndWhenItIsDestroyed) {
    Skill& skill = GiveSkill(caster, Charged);
    // With an empty kit there is no clip whose end could finish the skill, so it has to end
    // without one.
    caster.SetAnimations(KitOf({}), true);
    Cast();
    Step(5);
    EXPECT_EQ(told, "hit1 hit2 finished ");

    told.clear();
    Cast(true);
    // The charge is still held here, so no target has been hit. Destroying the skill reports the
    // end alone, and whoever waits for it is released.
    Destroy(&skill.Object());
    Step();
    EXPECT_EQ(told, "finished ");
}

TEST_F(SkillTest, AMissileLeavesAtItsEventAndHitsWhereItsTargetWasLast) {
    GiveSkill(caster, R"({"MissileSkill": {"Id": 1, "MissileInfo":
        {"Enabled": true, "WaitForEvent": true, "Template": "arrow", "Speed": 10, "Targeting": "Chase"}},
        "children": [{"SkillState": {"Type": "Idle"}}]})");
    Cast();
    Step(2);
    EXPECT_FALSE(FindByName("Arrow"));
    caster.OnAnimationEvent(EventName::ReleaseMissile);
    // The second event must not throw a second missile, which would show as further hits in the
    // text below.
    caster.OnAnimationEvent(EventName::ReleaseMissile);
    enemy.Object().SetLocalPosition({8.5f, 0, 0});
    // This step lets the missile see the enemy at 8.5 before the enemy is destroyed. At speed 10
    // it covers 1 unit a step, so after this one and the next seven it is at 8, and the step after
    // those reaches 8.5, the last known place.
    Step();
    Destroy(&enemy.Object());
    Step(7);
    EXPECT_NEAR(FindByName("Arrow")->WorldPosition().x, 8, 0.01);
    EXPECT_EQ(told, "");
    Step();
    EXPECT_EQ(told, "hit1 hit2 finished ");
    EXPECT_FALSE(FindByName("Arrow"));
}

TEST_F(SkillTest, OneThatThrowsAtOnceDoesNotThrowAgainWithTheClip) {
    GiveSkill(
        caster,
        R"({"MissileSkill": {"Id": 1, "MissileInfo": {"Enabled": true, "Template": "arrow", "Speed": 5}}})");
    Cast();
    // The flight over 6 units at speed 5 takes about 1.2 seconds. A second missile thrown at the
    // end of the half-second clip would land at about 1.7, so two seconds are enough to catch its
    // hits.
    Step(20);
    EXPECT_EQ(told, "hit1 hit2 finished ");
}

TEST_F(SkillTest, HidingItInFlightReportsTheHitsAtOnce) {
    Skill& skill = GiveSkill(
        caster,
        R"({"MissileSkill": {"Id": 1, "MissileInfo": {"Enabled": true, "Template": "arrow", "Speed": 1}}})");
    Cast();
    Step(2);
    // At speed 1 the missile has hardly left after two steps. The hits are told inside this call,
    // with no further step, and the end of the skill is not among them.
    skill.Object().SetActive(false);
    EXPECT_EQ(told, "hit1 hit2 ");
    EXPECT_FALSE(FindByName("Arrow"));
}

TEST_F(SkillTest, ThrownFoodLeavesAfterItsDelayEveryTime) {
    GiveSkill(
        caster,
        R"({"MissileFoodSkill": {"Id": 1, "Delay": 1, "MissileInfo": {"Template": "arrow", "Speed": 30}},
        "children": [{"SkillState": {"Type": "Idle"}}]})");
    caster.SetInCombat(false);
    for (int round = 0; round < 2; ++round) {
        told.clear();
        Cast();
        // The delay of 1 second is ten steps, so nine are just too few. The flight takes 6 / 30 =
        // 0.2 seconds more, which the next seven steps cover. The second round shows that the
        // delay starts afresh.
        Step(9);
        EXPECT_EQ(told, "");
        Step(7);
        EXPECT_EQ(told, "hit1 hit2 finished ");
    }
}

TEST_F(SkillTest, AnEffectThatWentWithItsUnitIsMadeAnew) {
    Skill& skill = GiveSkill(caster, R"({"Skill": {}, "children": [{"SkillState": {"Type": "Action",
        "AnimatedObjects": [{"Template": "flash", "AttachesBy": "Sticking", "AttachmentName": "Chest"}]}}]})");
    // The skill hangs below the caster but is activated with the enemy, so destroying the enemy
    // takes away the attached flash and leaves the skill itself alive to be used again.
    skill.ActivateWith(&enemy);
    EXPECT_EQ(FindByName("Flash")->WorldPosition(), glm::vec3(6, 1, 0));
    Destroy(&enemy.Object());
    Step(2);
    EXPECT_TRUE(skill.IsFinished());
    skill.ActivateWith(&caster);
    EXPECT_EQ(FindByName("Flash")->WorldPosition(), glm::vec3(0, 1, 0));
}

TEST_F(SkillTest, ADissolveIsOneUnitsOwnAndEndsWithItsSkill) {
    const auto shared = std::make_shared<Material>(Shader::Find("Tovanel/Unit"));
    Renderer& body = *caster.GetModelObject()->GetBelow<Renderer>();
    body.SharedMaterials = {shared};
    Skill& skill = GiveSkill(
        caster, R"({"Skill": {}, "children": [{"SkillState": {"Type": "Action"}, "DissolveAction": {}}]})");
    skill.ActivateWith(&caster);
    Step(5);
    EXPECT_TRUE(body.SharedMaterials[0]->HasKeyword(Uniforms::DissolveKeyword));
    // The shared material must stay as it was, or every unit drawn with it would dissolve too. The
    // keyword may be set only on what the renderer holds by now.
    EXPECT_FALSE(shared->HasKeyword(Uniforms::DissolveKeyword));
    skill.Deactivate();
    EXPECT_FALSE(body.SharedMaterials[0]->HasKeyword(Uniforms::DissolveKeyword));
}

TEST_F(SkillTest, AShakeWithoutACameraHoldsNothingUp) {
    Skill& skill = GiveSkill(
        caster,
        R"({"Skill": {}, "children": [{"SkillState": {"Type": "Action"}, "CameraShakeAction": {"duration": 9}}]})");
    skill.ActivateWith(&caster);
    // The shake would last 9 seconds, but with no camera to move the skill is over after a single
    // step.
    Step();
    EXPECT_TRUE(skill.IsFinished());

    const CameraShake shake{CameraShakeType::DecayedSine, CameraShakeDirection::Up, 2, 1, 9, 0, 4};
    EXPECT_NEAR(shake.OffsetAt(0.25f).y, 2 * std::exp(-1.0f), 1e-5);
}

TEST_F(SkillTest, EnchantmentsLoopAfterTheirStartAndShareALoop) {
    // The loop waits 99 seconds, so within this test it stops only when something stops it. Both
    // templates are authored before the kits, which refer to them by address.
    Author("glow", R"({"Skill": {}, "children": [{"SkillState": {"Type": "Idle", "Delay": 99}}]})");
    Author("nothing", R"({"Skill": {}})");
    auto& first =
        *Instantiate(
             *Author(
                 "a",
                 R"({"EnchantmentVisualKit": {"StartSkill": "hit", "LoopSkill": "glow", "EndSkill": "hit"}})"))
             ->Get<EnchantmentVisualKit>();
    auto& second =
        *Instantiate(
             *Author("b", R"({"EnchantmentVisualKit": {"StartSkill": "nothing", "LoopSkill": "glow"}})"))
             ->Get<EnchantmentVisualKit>();
    caster.AddEnchantment(first, false);
    Step(2);
    EXPECT_FALSE(first.LoopSkill()->IsActive());
    Step(4);
    caster.AddEnchantment(second, false);
    Step();
    // Both kits name the same loop, so the second one waits while the first one's is running,
    // although its own empty start is already over.
    EXPECT_TRUE(first.LoopSkill()->IsActive() && !second.LoopSkill()->IsActive());

    EXPECT_TRUE(caster.RemoveEnchantment(first, false));
    EXPECT_FALSE(caster.RemoveEnchantment(first, false));
    Step();
    // Removing the first kit plays its end and hands the loop over to the second, so the unit is
    // not left without the effect it still has.
    EXPECT_TRUE(!first.LoopSkill()->IsActive() && first.EndSkill()->IsActive() &&
                second.LoopSkill()->IsActive());
}

}

}
