/*
 * Tests how a character's view acts out what other engines tell it: emotes, steps, harvests,
 * enchanted stances, meals, weapon skills, death and revival. The fixture builds one hero with a
 * real model and weapon, then raises sequencer steps in the name of the absent engines. The view
 * answers over several frames by changing its state, which the tests wait for, and by calling the
 * callbacks of a skill, which are noted in order in one string. Much of the checking is about
 * interruptions: what is dropped, what goes on, and where the weapon ends up.
 */
#include "data/masterdata/AllTables.h"
#include "data/masterdata/Enchantments.h"
#include "data/masterdata/MasterDataTable.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/EnchantFactory.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/views/EmotionKit.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/LegacyWeapon.h"

namespace World {

namespace {

using enum EngineId;
using State = UnitControllerState;

constexpr int64_t Hero = 20, Pond = 30;
constexpr int32_t Sword = 101, Bow = 502, BowSkill = 10502, Dance = 7, Wave = 1, Meal = 40001;

// Another player with his real view. The test is all the engines that tell it what to do.
class UnitActions : public WorldTest {
  protected:
    // The engine that chooses active views is not among these, so the view is marked active by
    // hand before it is dressed.
    UnitActions() {
        MakeWorld({CharacterViewBuildEngine, WeaponViewBuildEngine, UnitViewActionEngine});
        Get<UnitFactory>().BuildCharacter(Hero, {});
        NodesDB().TryQueryNode<CharacterViewNode>(Hero)->View->IsActiveView = true;
        Dress(1);
    }

    // Builds the hero's model anew and waits until the former one is gone and a weapon is back.
    // The digest is the hair number alone, so pass a number he does not wear yet, or the looks
    // would count as unchanged.
    void Dress(int32_t hair) {
        CharacterAvatarInformation looks{.AvatarDigest = std::to_string(hair), .Race = Types::Race::Man};
        looks.FaceId = looks.EyeColorId = looks.HairColorId = looks.SkinColorId = AvatarPartId(1);
        looks.HairStyleId = AvatarPartId(hair);
        looks.MainWeaponId = AvatarPartId(Sword);
        const Ref<SceneObject> former = View().GetModelObject();
        Raise<CharacterViewBuildSequencer>(UnitAppearEngine, CharacterViewBuildInfo{looks, false, Hero},
                                           CharacterViewBuildCondition::BuildView);
        StepUntil([&] { return !former && View().MainWeapon(); });
        Step(3);
    }

    LegacyUnit& View() const { return *Need(NodesDB().TryQueryNode<UnitViewNode>(Hero)).View->UnitView; }
    // Returns false if the state does not come within the limit of 4. Joined by &&, calls check an
    // order of states, each wait starting where the last one ended. Calls whose result is dropped
    // just bring the hero to the moment a test needs.
    bool Reaches(State state) {
        return StepUntil([&] { return View().CurrentStateIs(state); }, 4);
    }

    void Move(int how) { Raise<UnitMoveSequencer>(UnitMoveEngine, UnitMoveInfo{.UnitId = Hero}, how); }
    void Emote(int32_t id) {
        Raise<EmotionSequencer>(EmotionEngine, ExecuteEmotionInfo{id, Hero},
                                ExecuteEmotionCondition::StartExecuteEmotion);
    }
    void JoinFight() {
        Raise<SkirmishSequencer>(SkirmishEngine, SkirmishEventInfo{.UnitId = Hero}, SkirmishCondition::Join);
    }
    void Charge() {
        Raise<SkillExecuteSequencer>(
            SkillExecuteEngine,
            ChargeSkillInfo{ServerNow() + 3000, {}, BowSkill, Bow, 1, BowSkill, Hero, Hero},
            SkillExecuteCondition::ChargeSkillStart);
    }

    // Aimed at himself; what the view reports goes into `told`.
    template <class Action>
    void Begin(Action action, int condition) {
        // The hero is both the doer and the main target, so no second unit is needed. The
        // callbacks append to `told`, where "hit end " means one hit and then one end.
        action.UnitId = Hero;
        action.SkillTargetInfo = std::make_shared<SkillTargetInfo>();
        action.SkillTargetInfo->MainTarget = {Hero, View()};
        action.SkillImpactStartedCallback = [this](const SkillTargetInfo::TargetInfo&) { told += "hit "; };
        action.SkillActionFinishedCallback = [this](const std::shared_ptr<SkillTargetInfo>&) {
            told += "end ";
        };
        Raise<SkillExecuteSequencer>(SkillExecuteEngine, action, condition);
    }
    void Eat() {
        Begin(StartFoodSkillActionInfo{.EmotionVisualKitId = Meal},
              SkillExecuteCondition::StartFoodSkillAction);
    }

    // It grows over the whole test, so clear it before a new action whose report is compared in
    // full.
    std::string told;
};

TEST_F(UnitActions, ALoopOutlastsNewClothesButNotAStep) {
    Emote(Dance);
    EXPECT_TRUE(Reaches(State::EmoteLoop));
    // New clothes replace the model, and the loop has to start again on the new one.
    Dress(2);
    EXPECT_TRUE(Reaches(State::EmoteLoop));
    Move(UnitMoveCondition::StartMove);
    EXPECT_TRUE(Reaches(State::Walk));
    EXPECT_FALSE(View().CurrentEmote());
    Move(UnitMoveCondition::StartJump);
    // No stop has been told yet, so the landing leads back to walking and not to standing still.
    EXPECT_TRUE(Reaches(State::JumpStart) && Reaches(State::JumpEnd) && Reaches(State::Walk));
    Move(UnitMoveCondition::StopMove);
    Pass(0.5);
    EXPECT_TRUE(View().CurrentStateIs(State::Idle));

    Emote(Dance);
    Reaches(State::EmoteLoop);
    Emote(Wave);
    EXPECT_TRUE(Reaches(State::EmoteStart) && Reaches(State::Idle));
    // Stopping returns the view to what it did before. If the dance were still kept behind the
    // wave, it would come back here.
    Move(UnitMoveCondition::StopMove);
    Pass(0.5);
    EXPECT_FALSE(View().IsEmoting()) << "the wave has ended the dance";

    Get<UnitFactory>().BuildHarvest(Pond, {-2, 0, 0});
    // The method is set by hand and has to be there before the harvest begins, since it decides
    // the animation. The pond lies at x -2, so the hero turns left to it.
    NodesDB().TryQueryNode<HarvestViewNode>(Pond)->View->HarvestMethod = Types::CollectMethod::Fishing;
    Raise<HarvestSequencer>(HarvestEngine, BeginHarvestInfo{Hero, Pond}, HarvestCondition::BeginHarvest);
    EXPECT_TRUE(Reaches(State::EmoteLoop));
    EXPECT_EQ(View().GetFacing(), Facing::Left);
    // The same piece is watched throughout: hidden while he fishes, and shown again by the end of
    // the harvest without a new weapon being built.
    const EquipmentPiece& blade = *View().MainWeapon()->Components().at(0);
    EXPECT_FALSE(blade.IsVisible());
    Raise<HarvestSequencer>(HarvestEngine, EndHarvestInfo{Hero}, HarvestCondition::EndHarvest);
    Step(3);
    EXPECT_TRUE(View().CurrentStateIs(State::Idle) && blade.IsVisible());
    EXPECT_EQ(log->Text(), "");
}

TEST_F(UnitActions, AnEnchantedStanceOutlastsNewClothes) {
    Get<BattleStatusFactory>().BuildBattleStatusCombat(Hero).Combat->SetInCombat(true);
    JoinFight();
    // No row changes the stance yet.
    auto& row = const_cast<Data::EnchantTable::Enchant&>(Data::Master().EnchantTable->enchants[0]);
    // Changes a row of the shared table, so the usual value is put back at the end of the test.
    const auto usual = std::exchange(row.IdleReplacement, Types::EnchantIdleReplacement::Idle1);
    EnchantInfo enchant;
    enchant.MasterEnchantId = row.ID;
    // The enchantment is stored on the node first, because the step raised next only tells the
    // view that something was added. The node is also what a rebuilt view can read it from.
    Get<EnchantFactory>().BuildEnchantNode(Hero).Enchant->Enchants[Types::EnchantEffect::Poison] = {enchant};
    Raise<EnchantEffectSequencer>(EnchantUpdateEngine,
                                  EnchantAddInfo{.TargetUnitId = Hero, .MasterEnchantId = row.ID},
                                  EnchantCondition::AddEnchant);
    // Asking for what is there already changes nothing, and says so.
    const auto isPosed = [&] {
        return !View().SetAnimationReplacement(AnimationName::CombatIdle0, AnimationName::CombatIdle1);
    };
    EXPECT_TRUE(isPosed());
    Dress(2);
    // The new model begins with the usual animations, so this holds only if the stance has been
    // applied to it again.
    EXPECT_TRUE(isPosed());
    row.IdleReplacement = usual;
}

TEST_F(UnitActions, AMealAtAFightsBeginningAndADanceAtItsEndLeaveTheSwordInItsPlace) {
    JoinFight();
    // The state has begun but the sword is not yet in his hand. The meal breaks in just there, and
    // afterwards the sword must be drawn all the same.
    EXPECT_TRUE(Reaches(State::DrawWeapon) && !View().WeaponIsDrawn());
    Eat();
    EXPECT_TRUE(Reaches(State::EmoteStart) && Reaches(State::CombatIdle));
    Step(2);
    EXPECT_TRUE(View().WeaponIsDrawn());

    Raise<SkirmishSequencer>(SkirmishEngine, SkirmishEventInfo{.UnitId = Hero}, SkirmishCondition::Leave);
    // The reverse case: the dance begins before the sword has been put away, and must not leave it
    // in his hand.
    Emote(Dance);
    EXPECT_TRUE(Reaches(State::EmoteLoop));
    Step(2);
    EXPECT_FALSE(View().WeaponIsDrawn());
}

TEST_F(UnitActions, AMealEndsOnceHoweverItIsInterrupted) {
    // An interruption before the bite leaves out the hit but never the end, and the end comes
    // once. A fight does not interrupt: the meal is finished first, so it reports like one eaten
    // up.
    const struct {
        const char* what;
        std::function<void()> interrupt;
        const char* told;
    } cases[] = {
        {"eaten up", [] {}, "hit end "},
        {"by new clothes", [&] { Dress(2); }, "end "},
        {"by a fight, which waits", [&] { JoinFight(); }, "hit end "},
        {"by a step", [&] { Move(UnitMoveCondition::StartMove); }, "end "},
    };
    // All cases run on the same hero, and what they leave behind carries over: the last one starts
    // in the fight that the third has joined. Mind this when changing their order.
    for (const auto& one : cases) {
        told.clear();
        Eat();
        Reaches(State::EmoteStart);
        one.interrupt();
        Pass(2);
        EXPECT_EQ(told, one.told) << one.what;
        EXPECT_FALSE(View().IsEmoting() || View().GetSkillExecutor().IsActive()) << one.what;
    }

    told.clear();
    // An inactive model cannot play the meal, so the end is reported within the call, without a
    // hit. Whoever waits for the end is not left hanging.
    View().GetModelObject()->SetActive(false);
    Eat();
    EXPECT_EQ(told, "end ");
}

TEST_F(UnitActions, ACardsWeaponIsChargedShotAndPutAwayAndItsSummonComesWithTheHit) {
    JoinFight();
    // A few frames are enough to begin drawing the sword but not to finish it, so the charge has
    // to take over from a half-drawn weapon.
    Step(3);
    Charge();
    ASSERT_TRUE(Reaches(State::CombatChannel));
    EXPECT_EQ(View().CurrentWeapon()->ID, Bow);
    EXPECT_FALSE(View().MainWeapon()->Components().at(0)->IsVisible()) << "the sword was still being drawn";

    Begin(StartSkillActionInfo{BowSkill, Bow, 1, 1, ServerNow() + 4000, BowSkill, {}, {}, {}},
          SkillExecuteCondition::StartSkillAction);
    // The summon is announced before the shot has hit, and its callback is held back until then.
    // That is why `told` is still empty in the middle of the action and reads "hit summon end "
    // after it.
    Raise<UnitAppearSequencer>(UnitAppearEngine, SummonAppearBySkillInfo{Hero, [this] { told += "summon "; }},
                               UnitKind::Summon);
    EXPECT_TRUE(Reaches(State::RaiseWeapon) && Reaches(State::CombatAction));
    EXPECT_EQ(told, "");
    StepUntil([&] { return told.ends_with("end "); });
    EXPECT_EQ(told, "hit summon end ");
    // The bow goes away on this step and not on the view's own "end ", so the sword is checked
    // only after it.
    Raise<SkillExecuteSequencer>(SkillExecuteEngine,
                                 SkillActionFinishedInfo{.MasterWeaponId = Bow, .UnitId = Hero},
                                 SkillExecuteCondition::SkillActionFinished);
    EXPECT_EQ(View().CurrentWeapon()->ID, Sword);

    Charge();
    Reaches(State::CombatChannel);
    Raise<SkillExecuteSequencer>(SkillExecuteEngine, CancelChargeSkillInfo{Hero},
                                 SkillExecuteCondition::ChargeCanceled);
    EXPECT_TRUE(Reaches(State::CombatIdle));
    EXPECT_EQ(View().CurrentWeapon()->ID, Sword);

    Charge();
    Reaches(State::CombatChannel);
    // The death is stored on the node before the view is told. He dies while charging, so the
    // charge has to be dropped as well.
    Get<BattleStatusFactory>().BuildBattleStatusDeath(Hero).Death->IsDead = true;
    Raise<UnitDeadSequencer>(BattleStatusUpdateEngine, UnitDeadInfo{.UnitId = Hero}, UnitKind::Character);
    EXPECT_TRUE(Reaches(State::Dead));
    Pass(1);
    Raise<UnitReviveSequencer>(BattleStatusUpdateEngine, UnitReviveInfo{.UnitId = Hero}, UnitKind::Character);
    EXPECT_TRUE(Reaches(State::CombatIdle));
    // A charge that had survived the death would show in this wait, by leaving the idle stance or
    // by the bow in his hand.
    Pass(0.5);
    EXPECT_TRUE(View().CurrentStateIs(State::CombatIdle));
    EXPECT_EQ(View().CurrentWeapon()->ID, Sword);
    EXPECT_EQ(log->Text(), "");
}

}

}
