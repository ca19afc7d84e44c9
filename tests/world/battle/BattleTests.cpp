/*
 * Plays a fight between two creatures by raising on the mediators what a server would send, then
 * checks three things: the data in the nodes, the state of the views, and the payloads heard in
 * place of engines that are left out. The data changes as soon as a message is raised, while the
 * views follow over the next frames, and most tests are about that gap. The fixture puts both
 * creatures in combat before a test begins. Heard payloads pile up during a test, so counts run
 * from its start unless the list is emptied.
 */
#include <gmock/gmock.h>

#include "data/masterdata/MasterDataTable.h"
#include "platform/frame/Loop.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/mediators/battle/BattleStatusMediator.h"
#include "world/mediators/battle/EnchantMediator.h"
#include "world/mediators/battle/SkillMediator.h"
#include "world/mediators/battle/SkirmishMediator.h"
#include "world/mediators/units/UnitAppearMediator.h"
#include "world/views/LegacyUnit.h"
#include "world/views/skeleton/ShadowView.h"
#include "world/views/skills/EnchantmentVisualKit.h"

namespace World {

namespace {

using enum EngineId;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;
using Types::EnchantEffect;
using State = UnitControllerState;

// Units and the skirmish have ids made up here, apart from the Player's 7. The rows below must
// exist in the master data, which the world reads for looks and effects.
constexpr int64_t Wolf = 50, Slime = 51, Fight = 900;
constexpr int32_t WolfRow = 2, SlimeRow = 1, StunRow = 8, AttackUpRow = 1;

// A wolf and a slime with their real views, as enemies. The test is the server.
class BattleTest : public WorldTest {
  protected:
    // The listeners replace engines that would consume these payloads, which lets Numbers,
    // Finished and the tests read what those engines would have been given.
    BattleTest() {
        MakeWorld({UnitAppearEngine, UnitInformationUpdateEngine, UnitTouchEngine, CreatureViewBuildEngine,
                   UnitShadowEngine, UnitViewActionEngine, SkillExecuteEngine, SkillHitEffectPerformEngine,
                   BattleStatusUpdateEngine, SkirmishEngine, EnchantUpdateEngine, EnchantViewEmitEngine,
                   Listener<SkillHitEffectInfo, EnchantEffectInfo>(CombatTextSpawnEngine),
                   Listener<SkillActionStartedInfo>(HeadUpDisplaySkillBalloonEngine),
                   Listener<SkillActionFinishedInfo>(MentionInvokeEngine),
                   Listener<SkirmishEventInfo, CreatureAppearInfo, UnitDisappearedInfo>(
                       HeadUpDisplaySortOrderEngine)});
        // Here() dereferences the area node without a check, so the area is built before its ids
        // are set, and those are set before units appear in it.
        Get<AreaFactory>().Build();
        Here().AreaId = Area;
        Here().MasterAreaId = 2;
        Appear(Wolf, WolfRow, 1);
        Appear(Slime, SlimeRow, 2);
        // The slime owns the fight and the wolf is its enemy. The tests rely on both views being
        // in combat, and the further second lets the start settle.
        Get<SkirmishMediator>().NotifySkirmishUpdate.Raise({Fight, Slime, 4, 1, {Wolf}, {}});
        StepUntil([&] { return View(Wolf).IsInCombat() && View(Slime).IsInCombat(); });
        Pass(1);
    }

    void Appear(int64_t id, int32_t row, int64_t group) {
        // The group also sets the place: the wolf stands at x = 2 and the slime at x = 4, so the
        // wolf must face right to bite. The unit comes first, then its status of 100 HP out of
        // 100.
        Get<UnitAppearMediator>().NotifyCreatureAppear.Raise(
            Area, {id, group, row, row, {group * 2, 0, 0}, {}, false});
        Get<BattleStatusMediator>().NotifyCreatureBattleStatusUpdate.Raise({100, 100, id});
    }

    // The wolf leaves the slime with so much HP.
    SkillExecuteTaskInfo Bite(int64_t hpLeft, int64_t endsIn = 1200) {
        const auto& wolf = Need(Data::Master().CreatureInfoTable->Find(WolfRow));
        SkillExecuteTaskInfo bite;
        bite.TaskKind = SkillExecuteTaskInfo::SkillExecuteTaskKind::Action;
        bite.Invoker = Types::SkillInvoker::Unit;
        bite.CasterUnitId = Wolf;
        bite.MainTargetUnitId = Slime;
        // A look that the wolf really has, by its first entry in the master data, so that the view
        // can play it.
        bite.SkillVisualKitId = wolf.SkillDurations.at(0).SkillVisualKitId;
        // An absolute time on the server's clock, in milliseconds: the cast should be raised soon
        // after it is made, or less of it is left to play.
        bite.SkillEndTime = ServerNow() + endsIn;
        // The damage is worked out from the HP at this moment. With 100 HP, Bite(70) deals 30;
        // once that is executed, Bite(0) deals 70. Made before the first was executed, it would
        // deal 100.
        bite.SkillResults = {
            {{{{{Types::SkillEffectType::Damage, Hp(Slime) - hpLeft, 0}}, 0, hpLeft, 100, 0}}, {}, Slime}};
        return bite;
    }
    void Execute(const SkillExecuteTaskInfo& cast) {
        Get<SkillMediator>().NotifySkillExecuteResult.Raise(cast);
    }

    static EnchantInfo Enchant(int64_t instance, EnchantEffect effect, int32_t row) {
        // Ends in a minute, longer than a test lasts, so an enchantment goes by a message or a
        // death unless the test shortens it.
        return {effect, ServerNow() + 60'000, instance, row, row};
    }

    IAreaInformationComponent& Here() const {
        return *NodesDB().TryGetSingletonNode<AreaNode>()->AreaInformation;
    }
    LegacyUnit& View(int64_t id) const {
        return *Need(NodesDB().TryQueryNode<UnitViewNode>(id)).View->UnitView;
    }
    // The HP in the world's data, which can be ahead of what the views have shown.
    int64_t Hp(int64_t id) const { return Need(NodesDB().TryQueryNode<BattleStatusHpNode>(id)).Hp->Hp; }
    size_t Looks(int64_t id) const { return View(id).GetEnchantments().size(); }
    static size_t Finished() { return Heard<SkillActionFinishedInfo>().size(); }
    static std::vector<int64_t> Numbers() {
        std::vector<int64_t> numbers;
        // One number for each blow that has landed, in order. A bite carries a single effect, so
        // the first is enough; a payload without effects would throw here.
        for (const auto& step : Heard<SkillHitEffectInfo>())
            numbers.push_back(step.Payload.HitEffects.at(0).EffectAmount);
        return numbers;
    }
};

// The whole fight is told before a frame runs: two bites, the death and the departure. The HP is 0
// at once, yet no number is shown, and the slime has to stay on screen until both blows have
// landed.
TEST_F(BattleTest, CastsThatArriveTogetherCountAtOnceAndAreSeenInTurn) {
    Execute(Bite(70));
    Execute(Bite(0, 2600));
    Get<BattleStatusMediator>().NotifyDead.Raise(Slime);
    Get<UnitAppearMediator>().NotifyUnitDisappear.Raise(Area, Slime);
    EXPECT_EQ(Hp(Slime), 0);
    EXPECT_THAT(Numbers(), IsEmpty());

    StepUntil([] { return !Numbers().empty(); });
    EXPECT_THAT(Numbers(), ElementsAre(30));
    EXPECT_TRUE(View(Wolf).CurrentStateIs(State::CombatAction));
    EXPECT_EQ(View(Wolf).GetFacing(), Facing::Right);
    EXPECT_FALSE(View(Slime).IsDead()) << "the last blow has not landed";

    StepUntil([&] { return View(Slime).IsDead(); });
    // The second blow lands only after the first cast has ended, so at the death both numbers are
    // there but one cast is finished.
    EXPECT_THAT(Numbers(), ElementsAre(30, 70));
    EXPECT_EQ(Finished(), 1u);

    StepUntil([&] { return View(Slime).CurrentStateIs(State::Despawn); });
    // The shadow is checked a frame after the state changes. The view node is still there, as the
    // body is leaving but not yet removed.
    Step();
    EXPECT_FALSE(NodesDB().TryQueryNode<UnitViewNode>(Slime)->Shadow->ShadowView->IsActive());
    Pass(3.2);
    EXPECT_FALSE(NodesDB().TryQueryNode<UnitViewNode>(Slime));
    EXPECT_EQ(Finished(), 2u);

    // With the fight over, nothing may be left of the slime's battle status, while that of the
    // wolf, which is still here, must stay.
    Get<SkirmishMediator>().NotifySkirmishDelete.Raise({Fight, 12345});
    EXPECT_FALSE(NodesDB().TryQueryNode<BattleStatusHpNode>(Slime)) << "who has gone is forgotten";
    EXPECT_FALSE(NodesDB().TryQueryNode<BattleStatusCombatNode>(Slime));
    EXPECT_EQ(Hp(Wolf), 100);
}

TEST_F(BattleTest, ACastEndsOnceAndShowsItsNumberWhateverBecomesOfItsPresentation) {
    const struct {
        const char* what;
        // Empty keeps the look that Bite chose; a value replaces it.
        std::optional<int32_t> kit;
        int64_t endsIn;
        // Also the expected answer to whether the wolf acts after three frames: in the other cases
        // the view plays nothing, and the cast must still be reported as started, hit and
        // finished.
        bool isCancelled;
    } cases[] = {
        {"without a look", -1, 1200, false},
        {"with a look that the view lacks", 987, 1200, false},
        {"too late to be shown", {}, 300, false},
        {"cancelled on the view", {}, 1200, true},
    };
    size_t count = 0;
    for (const auto& [what, kit, endsIn, isCancelled] : cases) {
        SCOPED_TRACE(what);
        // Each case takes 1 HP, so the HP goes 99, 98, 97, 96.
        SkillExecuteTaskInfo bite = Bite(Hp(Slime) - 1, endsIn);
        bite.SkillVisualKitId = kit.value_or(bite.SkillVisualKitId);
        Execute(bite);
        Step(3);
        EXPECT_EQ(View(Wolf).CurrentStateIs(State::CombatAction), isCancelled);
        if (isCancelled) View(Wolf).CancelCurrentSkill();
        Step(2);
        EXPECT_EQ(Finished(), ++count);
        // A second more would bring out a second end or number, for example from a cancelled cast
        // that still ran to its time.
        Pass(1);
        EXPECT_EQ(Finished(), count);
        EXPECT_EQ(Heard<SkillActionStartedInfo>().size(), count);
        EXPECT_EQ(Numbers().size(), count);
    }

    SkillExecuteTaskInfo strange = Bite(5);
    // A cast by an invoker that is not handled changes nothing: its result says 5 HP, but the
    // slime keeps the 96 that the four cases left, and a line is logged.
    strange.Invoker = Types::SkillInvoker::None;
    Execute(strange);
    EXPECT_EQ(Hp(Slime), 96);
    EXPECT_THAT(log->Text(), HasSubstr("not implemented None yet."));
}

TEST_F(BattleTest, AChargeIsCancelledOrBecomesItsCastWhoseBlowBringsTheSummon) {
    // Begins a charge and waits until the wolf is seen channelling. The bite in it is not
    // executed, so the slime keeps its 100 HP and the later Bite(90) still deals 10.
    const auto charge = [&] {
        SkillExecuteTaskInfo windUp = Bite(90);
        windUp.TaskKind = SkillExecuteTaskInfo::SkillExecuteTaskKind::Charge;
        Get<SkillMediator>().NotifyBeginChargeSkill.Raise(windUp);
        StepUntil([&] { return View(Wolf).CurrentStateIs(State::CombatChannel); });
    };
    charge();
    Get<SkillMediator>().NotifyCancelChargeSkill.Raise(Wolf);
    StepUntil([&] { return View(Wolf).CurrentStateIs(State::CombatIdle); }, 0.3);
    // A cancelled charge is no finished cast.
    EXPECT_EQ(Finished(), 0u);

    charge();
    Execute(Bite(90));
    StepUntil([&] { return View(Wolf).CurrentStateIs(State::CombatAction); }, 0.3);
    // Each call of the summon's callback stores a copy of the numbers shown so far. One entry
    // holding 10 proves both that it ran once and that the blow had landed by then.
    std::vector<std::vector<int64_t>> seenAtSummoning;
    Raise<UnitAppearSequencer>(UnitAppearEngine,
                               SummonAppearBySkillInfo{Wolf, [&] { seenAtSummoning.push_back(Numbers()); }},
                               UnitKind::Summon);
    StepUntil([] { return !Numbers().empty(); });
    EXPECT_THAT(seenAtSummoning, ElementsAre(ElementsAre(10)));
    // Long enough for the cast to end, which must neither call the summon again nor count the
    // charge as a cast of its own.
    Pass(1.5);
    EXPECT_EQ(seenAtSummoning.size(), 1u);
    EXPECT_EQ(Finished(), 1u);
}

TEST_F(BattleTest, AVictimDoesNotWaitForTheBlowOfOneWhoHasLeft) {
    Execute(Bite(0));
    Step(3);
    Get<UnitAppearMediator>().NotifyUnitDisappear.Raise(Area, Wolf);
    Get<BattleStatusMediator>().NotifyDead.Raise(Slime);
    // Five frames are under a tenth of a second, far short of the 1.2 seconds of the cast: the
    // slime can only be dead by now if it no longer waits for the wolf's blow. The cast itself is
    // dropped without being reported as finished.
    Step(5);
    EXPECT_TRUE(View(Slime).IsDead());
    EXPECT_EQ(Finished(), 0u);
}

// Two enchantments of the same row show one look between them, which must last until the second is
// removed. They come from the slime itself, so no cast holds them back.
TEST_F(BattleTest, EnchantmentsShareTheirLookAndLoseItWithTheLastOrWithDeath) {
    auto& server = Get<EnchantMediator>();
    const EnchantInfo first = Enchant(1, EnchantEffect::Attack, AttackUpRow),
                      second = Enchant(2, EnchantEffect::Attack, AttackUpRow);
    server.NotifyEnchantAdd.Raise(Slime, Slime, first);
    server.NotifyEnchantAdd.Raise(Slime, Slime, second);
    StepUntil([&] { return Looks(Slime) == 1; });
    server.NotifyEnchantRemove.Raise(Slime, first);
    Pass(0.3);
    EXPECT_EQ(Looks(Slime), 1u);
    // Kept before the removal, since the view's list no longer has it afterwards. The reference
    // may become empty once the look is gone, so later checks test it first.
    const Ref<EnchantmentVisualKit> look = View(Slime).GetEnchantments().at(0);
    server.NotifyEnchantRemove.Raise(Slime, second);
    Pass(0.2);
    EXPECT_EQ(Looks(Slime), 0u);
    EXPECT_TRUE(look && look->EndSkill()->IsActive()) << "its end is seen";
    StepUntil([&] { return !look || !look->EndSkill()->IsActive(); });
    EXPECT_TRUE(!look || !look->Object().IsActiveInHierarchy()) << "given back";

    // Two enchantments arrive as already present on the unit, but one look is awaited: the entry
    // with row 9999 adds none.
    server.NotifyAppearEnchant.Raise(Slime, {{3, StunRow, ServerNow() + 9000}, {4, 9999, 0}});
    StepUntil([&] { return Looks(Slime) == 1 && View(Slime).IsStunned(); });
    // Death alone must take away the look, the stun on the view and the stun in the data, before
    // any removal arrives.
    Get<BattleStatusMediator>().NotifyDead.Raise(Slime);
    Pass(0.5);
    EXPECT_EQ(Looks(Slime), 0u);
    EXPECT_TRUE(View(Slime).CurrentStateIs(State::Dead));
    EXPECT_FALSE(
        NodesDB().TryQueryNode<EnchantNode>(Slime)->Enchant->ContainEnchantEffect(EnchantEffect::Stun));

    // The removal comes late, for a stun that death has already cleared, and must do no harm. The
    // revival is then told twice over, by the server's message and by the step of the engine that
    // handles it, and neither may bring the look back.
    server.NotifyEnchantRemove.Raise(Slime, Enchant(3, EnchantEffect::Stun, StunRow));
    Get<BattleStatusMediator>().NotifyRevive.Raise(Slime, {4, 0, 0});
    Raise<UnitReviveSequencer>(BattleStatusUpdateEngine, UnitReviveInfo{{4, 0, 0}, Slime},
                               UnitKind::Character);
    Pass(0.5);
    EXPECT_EQ(Looks(Slime), 0u) << "the stun has ended with its life";
}

TEST_F(BattleTest, AGameThatEndsBeginsNoMoreEffects) {
    // As the main game does while all is still there.
    struct Ending : Component {
        void OnQuit() override { world->OnApplicationQuit(); }
        Composition* world = nullptr;
    };
    // The world must be set before the quit, as OnQuit uses it unchecked.
    Create("Ending")->Add<Ending>()->world = &TheWorld();
    Get<EnchantMediator>().NotifyEnchantAdd.Raise(Slime, Slime,
                                                  Enchant(1, EnchantEffect::Attack, AttackUpRow));
    // A look has to be on when the game ends, or there would be nothing whose end could start
    // another effect.
    StepUntil([&] { return Looks(Slime) == 1; });
    // Starts here to leave out earlier lines. The exact comparison below then fails on anything
    // else that is logged while quitting.
    const LogLines atTheEnd;
    Loop::Quit();
    EXPECT_EQ(atTheEnd.Text(), "OnApplicationQuit\n");
}

TEST_F(BattleTest, AnEnchantmentThatComesTogetherWithItsCastIsNotSeenBeforeTheBlow) {
    Execute(Bite(90));
    Get<EnchantMediator>().NotifyEnchantAdd.Raise(Wolf, Slime,
                                                  Enchant(1, EnchantEffect::Attack, AttackUpRow));
    // Stops at the first frame with the look. The number 10 must be there by then; an empty list
    // would mean that the look came before the blow.
    StepUntil([&] { return Looks(Slime) == 1; });
    EXPECT_THAT(Numbers(), ElementsAre(10));
}

TEST_F(BattleTest, ASummonThatComesTogetherWithItsCastIsNotSeenBeforeTheBlowNorOnceItWasSentAway) {
    constexpr int64_t Fairy = 70;
    auto& server = Get<UnitAppearMediator>();
    const auto isThere = [&] { return NodesDB().TryQueryNode<VisibleUnitNode>(Fairy); };
    // Sent away first, so that the second round begins without the fairy. In the other order it
    // would still be there from the round before.
    for (const bool isSentAway : {true, false}) {
        // Numbers would otherwise still hold the first round's blow. Each round takes 10 HP, from
        // 100 to 90 and then to 80, so the same 10 is expected.
        Heard<SkillHitEffectInfo>().clear();
        Execute(Bite(Hp(Slime) - 10));
        server.NotifySummonAppearFromSkillAction.Raise(Wolf, {Fairy, Wolf, 1, 1});
        Step(3);
        if (isSentAway) server.NotifySummonDisappear.Raise(Area, Fairy);
        // Ends at whichever comes first, the fairy or the number: had the fairy come early, the
        // list would still be empty at the next check.
        StepUntil([&] { return isThere() || !Numbers().empty(); });
        EXPECT_THAT(Numbers(), ElementsAre(10));
        Pass(2);
        EXPECT_NE(bool(isThere()), isSentAway);
    }
}

TEST_F(BattleTest, WhoIsStruckAtRestFlinchesAndWhoFallsDoesNot) {
    Execute(Bite(90));
    EXPECT_TRUE(StepUntil([&] { return View(Slime).CurrentStateIs(State::Damage); }));
    EXPECT_THAT(Numbers(), ElementsAre(10));
    EXPECT_TRUE(StepUntil([&] { return View(Slime).CurrentStateIs(State::CombatIdle); }, 1));
    // The slime has to be at rest again, because the next wait looks for the first state that is
    // not idle.
    Pass(1);
    Execute(Bite(0));
    Get<BattleStatusMediator>().NotifyDead.Raise(Slime);
    // Stops at the first change of state, so a flinch before the fall would be caught as Damage.
    StepUntil([&] { return !View(Slime).CurrentStateIs(State::CombatIdle); });
    EXPECT_TRUE(View(Slime).CurrentStateIs(State::Dead));
}

// The stun, the death and the blow belong together and are told in one frame. The stun must not
// keep the slime from falling, and the full 100 must have been shown when it does.
TEST_F(BattleTest, WhoIsKilledByAStunningBlowFallsWhenItLands) {
    Execute(Bite(0));
    Get<EnchantMediator>().NotifyEnchantAdd.Raise(Wolf, Slime, Enchant(1, EnchantEffect::Stun, StunRow));
    Get<BattleStatusMediator>().NotifyDead.Raise(Slime);
    EXPECT_TRUE(StepUntil([&] { return View(Slime).IsDead(); }));
    EXPECT_THAT(Numbers(), ElementsAre(100));
}

TEST_F(BattleTest, AStunWaitsForTheEndOfACastAndGoesEvenIfItRanOutBeforeTheServerSaidSo) {
    auto& server = Get<EnchantMediator>();
    Execute(Bite(90));
    Step(3);
    const EnchantInfo stun = Enchant(1, EnchantEffect::Stun, StunRow);
    server.NotifyEnchantAdd.Raise(Slime, Wolf, stun);
    // Stands for the blow that would bring out the stun, so that what still holds it back is the
    // wolf's own cast.
    Raise<EnchantEffectSequencer>(SkillHitEffectPerformEngine, EnchantHitEffectInfo{Wolf, 1, -1},
                                  EnchantCondition::EmitEnchantByHitEffect);
    // Thirteen frames in all, about 0.2 of the 1.2 seconds, so the wolf is still in its cast and
    // must show no stun.
    Step(10);
    EXPECT_EQ(Looks(Wolf), 0u);
    EXPECT_FALSE(View(Wolf).IsStunned());
    StepUntil([&] { return Looks(Wolf) == 1 && View(Wolf).IsStunned(); });
    EXPECT_EQ(Finished(), 1u);

    // Moves the end of the stun to 100 milliseconds from now. After 0.3 seconds the data has
    // dropped it by itself, with no removal told.
    server.NotifyEnchantEffect.Raise(Wolf, 1, EnchantEffect::Stun, ServerNow() + 100);
    Pass(0.3);
    EXPECT_FALSE(
        NodesDB().TryQueryNode<EnchantNode>(Wolf)->Enchant->ContainEnchantEffect(EnchantEffect::Stun));
    // The removal finds no stun in the data and must still clear the view. No frame runs before
    // the checks, so it has to act within the call.
    server.NotifyEnchantRemove.Raise(Wolf, stun);
    EXPECT_EQ(Looks(Wolf), 0u);
    EXPECT_FALSE(View(Wolf).IsStunned());
}

TEST_F(BattleTest, MembershipFollowsTheServerWithThePlayerLastAndEndsWithTheArea) {
    using enum SkirmishCondition::Value;
    using Told = std::pair<int, int64_t>;
    const auto told = [] {
        std::vector<Told> events;
        // Takes the events and leaves the list empty, so each call returns what has happened since
        // the last one.
        for (const auto& step : std::exchange(Heard<SkirmishEventInfo>(), {}))
            events.emplace_back(step.Condition, step.Payload.UnitId);
        return events;
    };
    const auto fights = [&](int64_t id) {
        return NodesDB().TryQueryNode<BattleStatusCombatNode>(id)->Combat->IsInCombat;
    };
    auto& server = Get<SkirmishMediator>();
    // These two joins come from the fixture's own set-up.
    EXPECT_THAT(told(), ElementsAre(Told(Join, Wolf), Told(Join, Slime)));

    // The wolf goes from one fight straight to another, which is told as a change and not as
    // leaving and joining. The player stands first in the list but is told last.
    server.NotifySkirmishList.Raise({{Fight + 1, {}, 4, 2, {Player, Wolf}, {}}});
    EXPECT_THAT(told(), ElementsAre(Told(Change, Wolf), Told(Join, Player)));
    server.NotifySkirmishUpdate.Raise({Fight, Slime, 4, 0, {}, {}});
    EXPECT_THAT(told(), IsEmpty()) << "the wolf has left already";

    server.NotifySkirmishUpdate.Raise({Fight + 1, {}, 4, 0, {}, {}});
    EXPECT_THAT(told(), ElementsAre(Told(Leave, Wolf), Told(Leave, Player)));
    server.NotifySkirmishUpdate.Raise({Fight, Slime, 4, 1, {Wolf}, {}});
    EXPECT_TRUE(fights(Wolf) && fights(Slime));
    server.NotifySkirmishUpdate.Raise({Fight, Slime, 4, 0, {}, {}});
    EXPECT_FALSE(fights(Wolf) || fights(Slime)) << "an owner fights only while an enemy is there";
    server.NotifySkirmishUpdate.Raise({Fight, Slime, 4, 1, {Wolf}, {}});
    // Called to throw away the events of the fight that was just set up again.
    told();
    server.NotifySkirmishDelete.Raise({Fight, 12345});
    EXPECT_THAT(told(), ElementsAre(Told(Leave, Wolf), Told(Leave, Slime)));
    EXPECT_FALSE(fights(Wolf) || fights(Slime));
    Pass(0.5);
    EXPECT_FALSE(View(Slime).IsInCombat());
    EXPECT_TRUE(View(Wolf).IsInCombat()) << "one that attacks by itself is always on its guard";

    // The same area and channel as now: such a teleport keeps the battle data. Fight was deleted
    // and Fight + 1 only emptied, so one skirmish is left.
    TeleportInformation teleport{.NextAreaId = Area, .NextChannelNumber = Here().ChannelNumber};
    Raise<TeleportSequencer>(TeleportEngine, teleport, TeleportStep::StartTeleport);
    EXPECT_EQ(Hp(Wolf), 100);
    EXPECT_EQ(NodesDB().QueryNodes<SkirmishNode>().size(), 1u);
    // Another channel of the same area counts as another place, so the status of all units and the
    // skirmishes must go.
    ++teleport.NextChannelNumber;
    Raise<TeleportSequencer>(TeleportEngine, teleport, TeleportStep::StartTeleport);
    EXPECT_TRUE(NodesDB().QueryNodes<BattleStatusHpNode>().empty());
    EXPECT_TRUE(NodesDB().QueryNodes<SkirmishNode>().empty());
}

}

}
