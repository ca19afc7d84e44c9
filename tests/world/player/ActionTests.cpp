/*
 * Tests how the player's orders turn into targets, walks, skills, meals, harvests and emotes, and
 * how they end when the server is slow or says no. The fixture replaces the server's side of the
 * requests with handlers that keep the callbacks, so a test chooses when to grant, when to refuse
 * and when to stay silent. Orders enter through taps, commands or the panel mediators; the results
 * are read from the player's state, his place, the reserved command and what the panel and the
 * notifications have heard. Time moves on when a test steps it, so what happens between two steps
 * happens in one frame.
 */
#include "platform/physics/Collider.h"
#include "platform/scene/Search.h"
#include "tests/data/LogLines.h"
#include "tests/world/player/ControlTest.h"
#include "ui/framework/GestureRecognizer.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/holdings/FoodHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/mediators/battle/PlayerSkillMediator.h"
#include "world/mediators/battle/PlayerSkirmishMediator.h"
#include "world/mediators/harvest/HarvestMediator.h"
#include "world/mediators/harvest/PlayerHarvestMediator.h"
#include "world/mediators/hud/AutoCombatPanelMediator.h"
#include "world/mediators/hud/EmotionPanelMediator.h"
#include "world/mediators/units/EmotionMediator.h"
#include "world/mediators/units/UnitMoveMediator.h"
#include "world/player/cursors/CursorViews.h"

namespace World {

namespace {

using enum PlayerUseWeaponSkillCondition::Value;
using testing::ElementsAre;
using testing::IsEmpty;
using JoinResult = Types::BattleGroupJoinRequestResult;

constexpr int64_t Slime = 50, Boar = 51, Herb = 60;
constexpr int64_t Slash = 1, Splash = 11, Flame = 12;

// With a sword in the hand, two more as cards, and a sandwich.
class Acting : public ControlTest {
  protected:
    // The two callbacks of one request, kept so that the answer can come late, in an unexpected
    // order or not at all.
    struct Asked {
        SuccessResponse Grant;
        FailedResponse Refuse;
    };

    Acting() {
        // Slash is the plain skill of the sword in the hand, while Splash and Flame belong to the
        // two cards, so a skill id alone tells which weapon was meant.
        Get<WeaponDeckFactory>().BuildActiveDeck().ActiveDeck->SetDeckInfo(
            {.Hand = {ActiveWeaponInfo{102, 1, {}, Splash, 1}, ActiveWeaponInfo{103, 1, {}, Flame, 1}},
             .MainWeapon = {101, 1, Slash, 2, 1}},
            1, {});
        Get<FoodDeckFactory>().BuildActiveDeck(Player).ActiveDeck->SetDeckInfo({sandwich});
        // Records whom the player wants to fight and keeps the refusal alone. A join therefore
        // stays open until the test refuses it, and a test in which this list is empty has never
        // asked the server.
        Get<PlayerSkirmishMediator>().RequestJoinSkirmish = [this](int64_t target, SuccessResponse,
                                                                   JoinSkirmishFailedResponse failed) {
            joined.push_back(target);
            refuseJoin = failed;
        };
        Get<PlayerSkillMediator>().RequestUseFood = [this](int64_t, int64_t, SuccessResponse success,
                                                           FailedResponse failed) {
            asked.push_back({success, failed});
        };
    }

    void Use(int32_t weapon, int64_t skill) {
        Order<PlayerUseWeaponSkillCommand>(std::nullopt, weapon, skill);
    }
    void Eat() { Order<PlayerUseFoodCommand>(std::nullopt, sandwich->MasterFoodId, sandwich->SkillId); }
    // Marks the component first and then reports the death, so whoever hears of it already finds
    // the unit dead.
    void Kill(int64_t id, UnitKind::Value kind) {
        Field().TryGetNode<BattleStatusDeathNode>(id)->Death->SetDead(true);
        Raise<UnitDeadSequencer>(EngineId::BattleStatusUpdateEngine, UnitDeadInfo{id}, kind);
    }
    // Goes through the camera, since a real tap is a point on the screen. What it hits depends on
    // where the camera stands at that moment.
    void Tap(const glm::vec3& point) {
        Tovanel::UI::GestureRecognizer::OnSingleTap.Raise(Camera::Main()->ToScreen(point));
    }
    PlayerAIType Mode() const { return NodesDB().TryGetSingletonNode<PlayerAINode>()->AI->AIType; }

    // What the panel has been told since the last call.
    using Told = std::pair<int, int64_t>;
    static std::vector<Told> PanelHeard() {
        std::vector<Told> told;
        for (const auto& step : std::exchange(Heard<PlayerUseWeaponSkillCommand>(), {}))
            told.emplace_back(step.Condition, step.Payload.SkillId);
        return told;
    }

    const std::shared_ptr<ActivatableFood> sandwich =
        std::make_shared<ActivatableFood>(Types::Food{.Id = 1, .MasterFoodId = 1, .Amount = 5}, 21, 3);
    std::vector<int64_t> joined;
    JoinSkirmishFailedResponse refuseJoin;
    std::vector<Asked> asked;
};

// The units stand 0.2 apart, so one tap meets both. Repeated taps on the same point must go from
// one to the other and back again.
TEST_F(Acting, TapsGoThroughUnitsThatOverlapAndOneJustBesideTheTargetCounts) {
    AddCreature(Slime, {1, 0, -0.2f});
    AddCreature(Boar, {1, 0, 0});
    const auto chosen = [&](const glm::vec3& point) {
        Tap(point);
        // Read before the next step, while the command is still waiting. The cast gives null when
        // nothing is reserved or when the tap meant something else, such as a walk, and the id is
        // then 0.
        const auto* const selection =
            dynamic_cast<PlayerSelectTargetCommand*>(Commands().ReserveCommand.get());
        const int64_t id = selection ? selection->TargetUnitId : 0;
        Step(8);
        return id;
    };
    for (const int64_t id : {Slime, Boar, Slime}) EXPECT_EQ(chosen({1, 0.3f, 0}), id);
    EXPECT_EQ(Mode(), PlayerAIType::SemiAutoCombat);
    // A little more than one unit to the side of both creatures still chooses one of them, while
    // the far side of the player below does not.
    EXPECT_EQ(chosen({2.1f, 0.3f, 0}), Slime);
    EXPECT_EQ(chosen({-2, 0, 0}), 0);

    // This point is high in the air, so the line through the tap need not meet the ground nearby.
    // The player must still get a destination on the side he tapped.
    Tap({-3, 9, 0});
    const auto* const towardsSky =
        dynamic_cast<PlayerMoveToDestinationCommand*>(Commands().ReserveCommand.get());
    ASSERT_TRUE(towardsSky);
    EXPECT_LT(towardsSky->Destination.x, Place().x - 1);
}

// The foe is 12 units away, which leaves time to change one's mind on the way. A second card
// replaces the first, the same card again takes it back, and walking off or the foe's death
// cancels it.
TEST_F(Acting, UntilTheServerIsAskedACardCanBeChangedOrTakenBack) {
    AddCreature(Slime, {12, 0, 0});
    Use(102, Splash);
    Step(10);
    EXPECT_EQ(Field().TargetingUnitId(), Slime);
    EXPECT_TRUE(Field().IsMoving());
    // Ordered in the same frame as the Flame after it, so it is replaced before it takes effect.
    // The panel hears nothing of Slash.
    Use(101, Slash);
    Use(103, Flame);
    Step(10);
    Use(103, Flame);
    // Splash gives way to Flame without a cancellation of its own; the cancellation at the end
    // comes from choosing Flame a second time.
    EXPECT_THAT(PanelHeard(),
                ElementsAre(Told(ReserveUseWeaponSkill, Splash), Told(ReserveUseWeaponSkill, Flame),
                            Told(UseWeaponSkillCanceled, Flame)));

    Use(102, Splash);
    Step(10);
    WalkTo({0, 0, 0});
    WaitUntilIdle();
    EXPECT_TRUE(IsAt({0, 0, 0}));
    EXPECT_EQ(PanelHeard().back(), Told(UseWeaponSkillCanceled, Splash));

    // Without MP the order is dropped at once, and the player does not set off towards the foe.
    Field().Own<BattleStatusMpNode>()->Mp->SetMp(0, 10);
    Use(102, Splash);
    EXPECT_FALSE(Commands().IsBusy());

    // With a foe that falls its card comes back, though another one is near.
    AddCreature(Boar, {-13, 0, 0});
    Field().Own<BattleStatusMpNode>()->Mp->SetMp(10, 10);
    Use(102, Splash);
    Step(10);
    // The boar is near, but the card was meant for the slime. It must come back to the hand
    // instead of being spent on the other foe, and the server is never asked.
    Kill(Slime, UnitKind::Creature);
    WaitUntilIdle();
    EXPECT_THAT(PanelHeard(),
                ElementsAre(Told(ReserveUseWeaponSkill, Splash), Told(UseWeaponSkillCanceled, Splash)));
    EXPECT_FALSE(Field().TargetingUnitId());
    EXPECT_TRUE(joined.empty());
}

// Automatic combat may ask to join a fight just as the quest ends. This one refusal is to be
// expected, so neither a notification nor a line in the log may come of it.
TEST_F(Acting, WhoTurnsToTheNextFoeAsTheQuestIsWonHearsOfNoTrouble) {
    AddCreature(Slime, {4, 0, 0});
    EXPECT_EQ(Get<AutoCombatPanelMediator>().RequestPlayerStartAutoCombat(), true);
    StepUntil([&] { return joined.size() == 1; });
    const LogLines log;
    refuseJoin(JoinResult::SystemInvincible);
    Step(10);
    EXPECT_THAT(notifications, IsEmpty());
    EXPECT_EQ(log.Text(), "");
}

TEST_F(Acting, AutomaticCombatPassesOverWhomItCannotFightAndEndsWithATapOnTheGround) {
    auto& panel = Get<AutoCombatPanelMediator>();
    int ends = 0;
    panel.NotifyPlayerStopAutoCombat += [&] { ++ends; };
    AddCreature(Slime, {4, 0, 0});
    AddCreature(Boar, {-7, 0, 0});
    EXPECT_EQ(panel.RequestPlayerStartAutoCombat(), true);
    StepUntil([&] { return joined.size() == 1; });
    refuseJoin(JoinResult::NotEnoughSpace);
    const SceneObject& cross = Need(Platform::Find<XMarkCursorView>()).Object();
    // The mark hangs below the refused unit for as long as the player is on his way to another,
    // and it is taken off once the boar is asked for.
    EXPECT_TRUE(cross.IsBelow(Field().TryGetNode<VisibleUnitNode>(Slime)->Transform->Transform()));
    StepUntil([&] { return joined.size() == 2; });
    EXPECT_THAT(joined, ElementsAre(Slime, Boar));
    EXPECT_FALSE(cross.Parent());

    // Long enough for a request without an answer to be given up. The refused first foe and the
    // unanswered second one have led to one notification between them, and automatic combat is
    // still on.
    Pass(11);
    EXPECT_THAT(notifications, ElementsAre(80010001)) << "nobody has refused the second";
    EXPECT_EQ(Mode(), PlayerAIType::AutoCombat);
    // Walking somewhere by hand ends automatic combat for good, and the panel is told exactly
    // once.
    WalkTo({0, 0, 0});
    WaitUntilIdle();
    EXPECT_EQ(Mode(), PlayerAIType::Manual);
    EXPECT_EQ(ends, 1);

    // The states are set by hand to try the refusals quickly, and the old one is put back so that
    // the teleport below starts from a normal player.
    const PlayerState before = State().CurrentState;
    for (const auto& [state, why] : {std::pair(PlayerState::Harvesting, 80000010),
                                     {PlayerState::Emoting, 80000011},
                                     {PlayerState::Teleporting, 80000000}}) {
        State().CurrentState = state;
        EXPECT_EQ(panel.RequestPlayerStartAutoCombat(), false);
        EXPECT_EQ(notifications.back(), why);
    }
    State().CurrentState = before;

    for (const int step : {TeleportStep::PrepareForTeleport, TeleportStep::TeleportCompleted})
        Raise<TeleportSequencer>(EngineId::TeleportEngine, TeleportInformation{.NextMasterAreaId = 1}, step);
    EXPECT_EQ(panel.RequestPlayerStartAutoCombat(), false);
    EXPECT_EQ(notifications.back(), 80000004);
}

// The friends have ids just below and just above the player's, and both head for the spot he has
// chosen. He keeps it against the higher id and gives way to the lower one; as both sides follow
// the same rule, exactly one of the two moves aside.
TEST_F(Acting, OfTwoWhoSetOffForOnePlaceAtAFoeOneTakesAnother) {
    constexpr int64_t Earlier = Player - 1, Later = Player + 1;
    constexpr glm::vec3 start{-5, 0, 0};
    for (const int64_t friendId : {Later, Earlier}) {
        Units().NotifyCharacterAppear.Raise(Meadow,
                                            {.UnitId = friendId, .UnitGroupId = 1, .AppearPosition = start});
    }
    AddCreature(Slime, {9, 0, 0});
    Use(101, Slash);
    StepUntil([&] { return !walks.empty(); });
    // The spot that the player first chose, taken from the last corner of his walk. More than half
    // a unit away from it in X counts as another place.
    const glm::vec3 place = walks.back().Corners.back();
    const auto isBeside = [&](const glm::vec3& point) { return std::abs(point.x - place.x) > 0.5f; };
    for (const int64_t friendId : {Later, Earlier}) {
        Get<UnitMoveMediator>().NotifyUnitMove.Raise(friendId, 6, start, place);
        Pass(0.4);
        EXPECT_EQ(isBeside(walks.back().Corners.back()), friendId == Earlier);
    }
    StepUntil([&] { return !joined.empty(); });
    EXPECT_TRUE(isBeside(Place()));
}

// The dead slime is nearer than the boar and its fight still counts as the player's own, both of
// which would speak for it. Being dead has to weigh more.
TEST_F(Acting, AutomaticCombatDoesNotTurnBackToTheDeadEnemyOfAFightThatLingers) {
    constexpr int64_t Fight = 900;
    AddCreature(Slime, {1, 0, 0});
    AddCreature(Boar, {-7, 0, 0});
    Get<SkirmishFactory>().BuildSkirmish(Fight).Skirmish->Setup(Slime);
    ICombatStatusComponent& combat = *Field().Own<BattleStatusCombatNode>()->Combat;
    combat.SkirmishId = Fight;
    combat.SetInCombat(true);

    Kill(Slime, UnitKind::Creature);
    Get<AutoCombatPanelMediator>().RequestPlayerStartAutoCombat();
    Step(2);
    EXPECT_EQ(Field().TargetingUnitId(), Boar);
}

TEST_F(Acting, HoweverAMealEndsThePlayerIsFreeAgain) {
    const auto finish = [&] {
        Raise<SkillExecuteSequencer>(EngineId::SkillExecuteEngine,
                                     SkillActionFinishedInfo{.MasterFoodId = sandwich->MasterFoodId,
                                                             .MasterSkillId = sandwich->Skill->ID,
                                                             .UnitId = Player},
                                     SkillExecuteCondition::SkillActionFinished);
    };
    // Stands for a charge that is broken off, which can happen before the server has answered.
    const auto cancel = [&] {
        Raise<SkillExecuteSequencer>(EngineId::SkillExecuteEngine, CancelChargeSkillInfo{Player},
                                     SkillExecuteCondition::ChargeCanceled);
    };
    // Six ways in which a meal can end. The order of answer and action is what differs: a grant
    // that comes after the end must not start the meal again, and silence on either side must be
    // ended by the passing of time.
    const std::pair<const char*, std::function<void(const Asked&)>> endings[] = {
        {"eaten",
         [&](const Asked& meal) {
             meal.Grant();
             Step(4);
             finish();
         }},
        {"eaten before the answer",
         [&](const Asked& meal) {
             finish();
             meal.Grant();
         }},
        {"cancelled before the answer",
         [&](const Asked& meal) {
             cancel();
             meal.Grant();
         }},
        {"refused", [&](const Asked& meal) { meal.Refuse(3); }},
        {"never answered", [&](const Asked&) { Pass(11, 0.5); }},
        {"granted and never played",
         [&](const Asked& meal) {
             meal.Grant();
             Pass(23, 0.5);
         }},
    };
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        // Emptied in each round, so that the count below shows that this meal has asked once, and
        // not that an earlier one did.
        asked.clear();
        Eat();
        Step(6);
        ASSERT_EQ(asked.size(), 1u);
        // The player is busy from the moment the server is asked, even before the answer.
        EXPECT_EQ(State().CurrentState, PlayerState::UsingSkill);
        end(asked[0]);
        WaitUntilIdle(0.2);
        EXPECT_EQ(State().CurrentState, PlayerState::Idle);
    }

    Eat();
    Step(6);
    // A walk is waiting behind the meal when the player dies. The late grant must neither bring
    // him back into the skill nor let the walk begin.
    WalkTo({3, 0, 0});
    Kill(Player, UnitKind::Player);
    asked.back().Grant();
    EXPECT_FALSE(Commands().IsBusy());
    EXPECT_EQ(State().CurrentState, PlayerState::Dead);
}

TEST_F(Acting, AHarvestGoesOnWhileItsEndIsRefusedUnlessTheServerHasEndedIt) {
    auto& server = Get<HarvestMediator>();
    Get<PlayerHarvestMediator>().RequestEndHarvest = [this](SuccessResponse success, FailedResponse failed) {
        asked.push_back({success, failed});
    };
    // Asks to leave and waits until the server has been asked to end the harvest. The list is
    // emptied first, or an old request would end the wait at once.
    const auto walkOff = [&] {
        asked.clear();
        WalkTo(Place() - glm::vec3(1, 0, 0));
        StepUntil([&] { return !asked.empty(); });
    };
    Units().NotifyHarvestAppear.Raise(Meadow, {Herb, 1, {1, 0, 0}, {}, {3, 3, 3}});

    server.NotifyBeginHarvest.Raise(Player, Herb);
    EXPECT_EQ(Field().TargetingUnitId(), Herb);
    walkOff();
    // The server insists that the harvest goes on, so the player has to stay where he is and the
    // walk is dropped.
    asked[0].Refuse(1);
    Step(20);
    EXPECT_EQ(State().CurrentState, PlayerState::Harvesting);
    EXPECT_TRUE(IsAt({0, 0, 0}));
    walkOff();
    // Now the grant and the notice of the end have both come, and the walk that caused the request
    // is carried out.
    asked[0].Grant();
    server.NotifyEndHarvest.Raise(Player);
    WaitUntilIdle();
    EXPECT_TRUE(IsAt({-1, 0, 0}));
    EXPECT_FALSE(Field().TargetingUnitId());

    asked.clear();
    server.NotifyBeginHarvest.Raise(Player, Herb);
    // The server ends the harvest by itself, and the player's side still sends its own request to
    // end. A refusal must not hold him here, since there is nothing left to go on with.
    server.NotifyEndHarvest.Raise(Player);
    StepUntil([&] { return !asked.empty(); });
    asked[0].Refuse(1);
    WaitUntilIdle();
    EXPECT_EQ(State().CurrentState, PlayerState::Idle);
}

TEST_F(Acting, AnEmoteLastsUntilAnythingElseIsWanted) {
    auto& server = Get<EmotionMediator>();
    auto& panel = Get<EmotionPanelMediator>();
    int cancels = 0;
    std::vector<bool> locks;
    server.RequestPlayerStartEmotion = [this](int32_t, SuccessResponse success, FailedResponse failed) {
        asked.push_back({success, failed});
    };
    server.RequestPlayerStopEmotion = [&](SuccessResponse success, FailedResponse) { ++cancels, success(); };
    server.NotifyPlayerEmotionBag.Raise({1, 2});
    const auto play = [&](int32_t emote) {
        panel.RequestPlayerExecuteEmotion(emote);
        Step(15);
    };

    // The second emote takes the place of the first directly. No stop is sent between them, as the
    // count of 0 shows.
    for (const int32_t emote : {1, 2}) {
        play(emote);
        asked.back().Grant();
    }
    EXPECT_EQ(Heard<ExecuteEmotionInfo>().size(), 2u);
    EXPECT_EQ(State().CurrentState, PlayerState::Emoting);
    EXPECT_EQ(cancels, 0);
    WalkTo({5, 0, 0});
    Step(15);
    // While he walks the emote is refused with a notification, and the server hears nothing of it.
    // That is why the next request has index 2.
    play(1);
    EXPECT_THAT(notifications, ElementsAre(140020000));
    WaitUntilIdle();
    EXPECT_EQ(cancels, 1);

    play(1);
    asked.at(2).Refuse(1);
    EXPECT_EQ(Heard<StopEmotionInfo>().size(), 1u);
    WaitUntilIdle(0.1);
    // From here on the server refuses to end an emote. Walking off must free the player all the
    // same, or he would be stuck in it.
    server.RequestPlayerStopEmotion = [](SuccessResponse, FailedResponse failed) { failed(1); };
    play(1);
    asked.at(3).Grant();
    WalkTo({3, 0, 0});
    WaitUntilIdle();
    EXPECT_EQ(State().CurrentState, PlayerState::Idle) << "after walking off, though its end was refused";

    // The bag holds emotes 1 and 2, so this one has to come to nothing without leaving him in the
    // emoting state.
    Order<PlayerUseEmotionCommand>(3);
    WaitUntilIdle(0.5);
    EXPECT_EQ(State().CurrentState, PlayerState::Idle) << "after one that the player does not have";

    const Subscription hearing =
        panel.NotifyBlockEmotionInputAccess.Add([&](bool isBlock) { locks.push_back(isBlock); });
    ICombatStatusComponent& combat = *Field().Own<BattleStatusCombatNode>()->Combat;
    combat.SetInCombat(true);
    State().SetCurrentState(PlayerState::UsingSkill);
    combat.SetInCombat(false);
    State().SetCurrentState(PlayerState::Idle);
    // The end of the fight alone does not unlock the panel, because the player is still using a
    // skill. The single false comes last, when both reasons are gone.
    EXPECT_THAT(locks, ElementsAre(true, true, false));
}

}

}
