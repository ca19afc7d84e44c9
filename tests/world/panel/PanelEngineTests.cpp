/*
 * Tests the four engines behind the battle panel without drawing the panel itself. The fixture
 * builds a player with job, status components and a deck, and the tests then play both neighbours
 * of the engines: they raise what the server and the sequencers would report, and call the
 * requests that the views would make. Results are read from the deck component, from the command
 * reserved for the player and from the number of the last notification. Status set by one step
 * stays for the next, so the order of the steps within a test matters.
 */
#include <gmock/gmock.h>

#include "assets/AssetSystem.h"
#include "data/events/DialogEvents.h"
#include "foundation/EventBus.h"
#include "platform/scene/Template.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/FoodOperationSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/hud/panel/EnchantInformationView.h"
#include "world/mediators/hud/ActiveFoodPanelMediator.h"
#include "world/mediators/hud/ActiveWeaponPanelMediator.h"
#include "world/mediators/hud/AnimaGaugeMediator.h"
#include "world/mediators/hud/MpGaugeMediator.h"
#include "world/player/panel/CardRules.h"

namespace World {

namespace {

using testing::ElementsAre;
using Tovanel::Events::SimpleNotificationEvent;

constexpr int32_t Town = 1, Meadow = 2, Swordsman = 2;
// A sword, a bow for 3 MP, a staff for 5 MP and two dark anima, and a shield.
constexpr ActiveWeaponInfo Sword{101, 1, 1, 2, 1}, Bow{502, 1, {}, 3, 1}, Staff{303, 1, {}, 4, 1},
    Shield{201, 1, {}, 5, 1};

// Holds one world with the player's status components at hand, so that a test can change a
// condition directly and see how the next request is answered.
class PanelEngines : public WorldTest {
  protected:
    void SetUp() override {
        using enum EngineId;
        // The engines are made before the components and the deck, so they are already listening
        // when those appear.
        MakeWorld({ActiveWeaponPanelEngine, ActiveFoodPanelEngine, MpGaugeEngine, AnimaGaugeEngine});
        // Keeps the number of the latest simple notification, which is how the tests learn why a
        // request was turned down.
        Foundation::EventBus::Subscribe<SimpleNotificationEvent>([this](SimpleNotificationEvent& told) {
            refusal = told.MasterNotificationId;
            return true;
        });
        Get<PlayerAIFactory>().Build();
        IJobComponent& jobs = *Get<JobFactory>().Build(Player).Jobs;
        jobs.AddOrUpdateJob({.MasterJobId = Swordsman, .Level = 1});
        jobs.SetCurrentJob(Swordsman);
        // Swords belong to the job, while bow, staff and shield do not, so the main card differs
        // from the others in what it costs.
        jobs.CurrentJob()->SpecialityWeaponClasses = {Types::WeaponClass::Sword};
        auto& status = Get<BattleStatusFactory>();
        mp = status.BuildBattleStatusMp(Player).Mp;
        combat = status.BuildBattleStatusCombat(Player).Combat;
        death = status.BuildBattleStatusDeath(Player).Death;
        anima = status.BuildBattleStatusAnima(Player).Anima;
        // Five of ten MP are just enough for the staff, so in the tests of refusals its cost in MP
        // is not what stands in the way.
        mp->SetMp(5, 10);
        // The hand is bow, empty slot, staff, so the staff has index 2. The shield starts in the
        // stock, and the deck's id is 1.
        Dealer().NotifyPlayerActiveWeaponDeckDataSync.Raise(
            ActiveWeaponDeckInfo{1, {Bow, std::nullopt, Staff}, Sword, {Shield}});
    }

    ActiveWeaponDeckMediator& Dealer() { return Get<ActiveWeaponDeckMediator>(); }
    ActiveWeaponPanelMediator& Hand() { return Get<ActiveWeaponPanelMediator>(); }
    IActiveWeaponDeckComponent& Deck() {
        return *NodesDB().TryGetSingletonNode<ActiveWeaponDeckNode>()->ActiveDeck;
    }
    // Reports the last step of a teleport, after which the panel goes by the rules of the new
    // area.
    void Arrive(int32_t area) {
        Raise<TeleportSequencer>(EngineId::TeleportEngine, TeleportInformation{.NextMasterAreaId = area},
                                 TeleportStep::AllUnitAppearCompleted);
    }
    // Writes 0 for an empty slot, so that gaps in the hand show up in a comparison.
    static std::vector<int32_t> Ids(const WeaponCardList& cards) {
        std::vector<int32_t> ids;
        for (const auto& card : cards) ids.push_back(card ? card->MasterWeaponId : 0);
        return ids;
    }

    // The notification that it gives, or 0 where the card has become the next command.
    int32_t Tap(const auto& request, const auto& card) {
        auto& reserved = NodesDB().TryGetSingletonNode<PlayerCommandNode>()->Command->ReserveCommand;
        reserved = nullptr;
        refusal = -1;
        const bool isTaken = *request(card);
        EXPECT_EQ(isTaken, reserved != nullptr);
        return isTaken ? 0 : refusal;
    }

    Ref<IMpComponent> mp;
    Ref<ICombatStatusComponent> combat;
    Ref<IDeathComponent> death;
    Ref<IAnimaComponent> anima;
    int32_t refusal = 0;
};

// Feeds the rule one card and many situations. Several rows break more than one condition on
// purpose: with 4 MP, one dark anima and one millisecond too early, MP and anima are short as
// well, but the time is the reason given.
TEST_F(PanelEngines, ACardIsRefusedForTheFirstReasonThatHolds) {
    constexpr int64_t Reusable = 1000;
    constexpr AnimaCounts None{}, OneDark{0, 0, 0, 0, 0, 1}, TwoDark{0, 0, 0, 0, 0, 2};
    using enum PanelRefusal;
    const struct {
        const char* What;
        std::optional<PanelRefusal> Why;
        CardMeans Means;
        bool IsCharged = false, IsOfTheJob = false;
        // A row that leaves this out is tried at the very moment the card becomes reusable, which
        // already counts as ready.
        int64_t Now = Reusable;
    } cases[] = {{"all is there", {}, {5, TwoDark}},
                 {"its time has not come", NotNow, {4, OneDark}, false, false, Reusable - 1},
                 {"what is charged is for fights", NotNow, {4, OneDark}, true},
                 {"in one it can be", {}, {5, TwoDark, true}, true},
                 {"MP goes before anima", NotEnoughMp, {4, OneDark}},
                 {"too little anima", NotEnoughAnima, {5, OneDark}},
                 {"nobody has told the MP yet", NotEnoughMp, {-1, TwoDark}},
                 {"the job's own cost no MP", {}, {0, TwoDark}, false, true},
                 {"but anima", NotEnoughAnima, {0, None}, false, true}};
    for (const auto& it : cases) {
        ActivatableWeapon card(Staff);
        card.FatalSkill.ReusableTime = Reusable;
        // The flag becomes a waiting time of 1 or 0; any waiting time above zero makes the skill a
        // charged one.
        card.FatalSkill.WaitTime = it.IsCharged;
        card.IsSpecialityWeaponClass = it.IsOfTheJob;
        EXPECT_EQ(it.Means.WhyNotPlayed(card, it.Now), it.Why) << it.What;
    }
}

// Starts with everything wrong and removes one obstacle after another, so the numbers come in the
// order in which the reasons are checked. The dead player without anima in a town hears about the
// town, then in the meadow about the anima, then about being dead, and finally about the lack of a
// target.
TEST_F(PanelEngines, ATapSaysWhyItDoesNothing) {
    const auto tap = [&] { return Tap(Hand().RequestSelectWeaponCard, Deck().Hand[2]); };
    death->SetDead(true);
    Arrive(Town);
    EXPECT_EQ(tap(), 80000004);
    Arrive(Meadow);
    EXPECT_EQ(tap(), 80000002);
    anima->UpdateAnimas({{Types::Element::Dark, 2}});
    EXPECT_EQ(tap(), 80000003);
    death->SetDead(false);
    EXPECT_EQ(tap(), 80000008) << "nobody is there";
    auto& invincible = *Get<BattleStatusFactory>().BuildBattleStatusInvincible(Player).Invincible;
    invincible.SetInvincible(true);
    EXPECT_EQ(tap(), -1) << "the quest has ended, and nobody need be there";
    // A refusal asked for directly has to be silent too while the player is invincible. The value
    // is still the -1 that the tap before it has set.
    Hand().RequestRefusal(PanelRefusal::NotEnoughMp);
    EXPECT_EQ(refusal, -1);
    invincible.SetInvincible(false);
    combat->SetInCombat(true);
    EXPECT_EQ(tap(), 0);
}

// Both listeners write into one string, so it shows the order of the calls as well as their
// values. The first update must arrive as a filling alone, without a change beside it.
TEST_F(PanelEngines, TheAnimaGaugeIsFilledAtFirstAndThenFollowsEveryChange) {
    std::string heard;
    const auto hear = [&](const char* how) {
        return [&heard, how](const AnimaCounts& animas, const auto&) {
            heard += how + std::to_string(animas[size_t(Types::Element::Dark)]);
        };
    };
    auto& gauge = Get<AnimaGaugeMediator>();
    gauge.NotifyPlayerAnimaInitialize.Add(hear(" filled ")).Forever();
    gauge.NotifyPlayerAnimaUpdated.Add(hear(" changed ")).Forever();
    for (const int32_t count : {2, 3, 0}) anima->UpdateAnimas({{Types::Element::Dark, count}});
    EXPECT_EQ(heard, " filled 2 changed 3 changed 0");
}

TEST_F(PanelEngines, CardsGoRoundBetweenHandAndStock) {
    // Plays a whole use of a card: the server's answer, the start of the action and its end. The
    // card moves because the action was really performed, which is why the answer can be a failure
    // and the card still has to go.
    const auto use = [&](const ActiveWeaponInfo& weapon, int answer) {
        Raise<PlayerUseWeaponSkillSequencer>(
            EngineId::PlayerSkillEngine,
            PlayerUseWeaponSkillCommand({}, weapon.MasterWeaponId, weapon.FatalSkillId), answer);
        SkillActionStartedInfo started;
        started.UnitId = Player;
        started.MasterWeaponId = weapon.MasterWeaponId;
        started.SkillId = weapon.FatalSkillId;
        Raise<SkillExecuteSequencer>(EngineId::UnitViewActionEngine, started,
                                     SkillExecuteCondition::SkillActionStarted);
        SkillActionFinishedInfo finished;
        finished.UnitId = Player;
        Raise<SkillExecuteSequencer>(EngineId::SkillExecuteEngine, finished,
                                     SkillExecuteCondition::SkillActionFinished);
    };
    use(Sword, PlayerUseWeaponSkillCondition::RequestStartUseWeaponSkillSuccess);
    // The servers' yes has come when nobody waited for it any more.
    use(Bow, PlayerUseWeaponSkillCondition::RequestStartUseWeaponSkillFailed);
    // The hand began as bow, empty slot, staff and now has two entries, the place of the bow being
    // empty. The bow has joined the shield in the stock, while the sword, as the main weapon, is
    // in neither list.
    EXPECT_THAT(Ids(Deck().Hand), ElementsAre(0, 303));
    EXPECT_THAT(Ids(Deck().Stock), ElementsAre(201, 502));

    // The given answer takes the place of the server and is called during the request, so the
    // result is known on return. It is the drawn card's id, 0 after a failure, or -1 if neither
    // callback was called.
    const auto draw = [&](auto answer) {
        int32_t drawn = -1;
        Dealer().RequestDrawWeaponCard = answer;
        Hand().RequestPlayerDrawWeaponCard(
            0, [&](const auto& card, const WeaponCardList&) { drawn = card->MasterWeaponId; },
            [&] { drawn = 0; });
        return drawn;
    };
    using Yes = DrawWeaponCardSuccessResponse;
    using No = DrawWeaponFailedResponse;
    EXPECT_EQ(draw([](int32_t, Yes yes, No) { yes(502, 3); }), 502);
    // The server says yes to a card that the first draw has already moved into the hand. The panel
    // must report a failure instead of putting the same card in twice.
    EXPECT_EQ(draw([](int32_t, Yes yes, No) { yes(502, 3); }), 0) << "it is not in the stock any more";
    EXPECT_EQ(draw([](int32_t, Yes, No no) { no(Types::DrawWeaponSkillRequestResult::NotEnoughCost); }), 0);
    EXPECT_EQ(refusal, 80000001);
    death->SetDead(true);
    // Being dead is found out before anything is drawn: the shield stays in the stock, as the list
    // after the trashing shows.
    EXPECT_EQ(draw([](int32_t, Yes yes, No) { yes(201, 1); }), 0);
    EXPECT_EQ(refusal, 80000003) << "he may have MP enough";
    death->SetDead(false);

    Dealer().RequestTrashWeaponCardHand = [](TrashWeaponCardHandSuccessResponse yes, LogicFailedResponse) {
        yes(9);
    };
    Hand().RequestPlayerTrashWeaponCardHand({}, {});
    EXPECT_TRUE(Deck().Hand.empty());
    // The hand's bow and staff are back with the shield. The staff stands before the bow although
    // the bow had the earlier slot.
    EXPECT_THAT(Ids(Deck().Stock), ElementsAre(201, 303, 502));

    // The panel asks for nothing else while it waits, as long as the link could still bring the card.
    int givenUp = 0;
    Dealer().RequestDrawWeaponCard = [](int32_t, Yes, No) {};
    Dealer().RequestTrashWeaponCardHand = [](TrashWeaponCardHandSuccessResponse, LogicFailedResponse) {};
    // Neither request gets an answer. Both must still be waiting after 40 seconds, and both must
    // have given up 6 seconds later, each calling its own failure callback once.
    Hand().RequestPlayerDrawWeaponCard(0, {}, [&] { ++givenUp; });
    Hand().RequestPlayerTrashWeaponCardHand({}, [&] { ++givenUp; });
    Pass(40, 0.5);
    EXPECT_EQ(givenUp, 0);
    Pass(6, 0.5);
    EXPECT_EQ(givenUp, 2);
}

// Deck 2 arrives during the fight and deck 3 after it, but the weapon is still drawn and deck 1
// stays. Putting the weapon away applies the latest deck alone; deck 2 is never shown.
TEST_F(PanelEngines, ADeckThatIsReloadedInAFightWaitsUntilTheWeaponIsPutAway) {
    combat->SetInCombat(true);
    Dealer().NotifyActiveDeckReload.Raise(ActiveWeaponDeckInfo{2, {}, Sword, {}});
    combat->SetInCombat(false);
    Dealer().NotifyActiveDeckReload.Raise(ActiveWeaponDeckInfo{3, {}, Sword, {}});
    EXPECT_EQ(Deck().DeckId, 1);

    Raise<PlayerSkirmishSequencer>(EngineId::PlayerCommandExecuteEngine, PlayerWithdrawWeaponCommand(),
                                   PlayerSkirmishCondition::RequestWithdrawWeapon);
    EXPECT_EQ(Deck().DeckId, 3);
}

TEST_F(PanelEngines, TheRecastOfThePlainBlowRunsTheActionGaugeAndShadesNoCard) {
    const auto bar = Foundation::AssetSystem::LoadAssetAsync<SceneObject>("ui/battle/ActionGauge");
    StepUntil([&] { return bar.IsCompleted(); });
    const Image& gauge = Need(Need(Instantiate(*bar.Result())->ChildByName("Gauge")).Get<Image>());
    // The plain blow has no card, so any recast reported to the cards here is a failure.
    Hand().NotifyStartRecastWeaponCard += [](const auto&) { ADD_FAILURE(); };
    // Starts a recast of the given milliseconds, lets the given seconds go by and reads the bar,
    // which fills from 0 to 1. The calls build on each other, since a recast still running goes on
    // into the next call.
    const auto fillAfter = [&](int64_t recast, double seconds) {
        Dealer().NotifyPlayerSkillRecast.Raise(*Sword.NormalSkillId, ServerNow() + recast);
        Pass(seconds);
        return gauge.Fill();
    };
    EXPECT_NEAR(fillAfter(2000, 1), 0.5, 0.06);
    // The first recast lasts until second 2, and this one, started at second 1, would end at 1.1.
    // The bar keeps to the longer one and stands at 1.5 of 2 seconds, which is 0.75.
    EXPECT_NEAR(fillAfter(100, 0.5), 0.75, 0.06) << "one that ends sooner changes nothing";
    // Started at second 1.5, this one ends at 3.5 and so replaces the first. Half a second of two
    // gives 0.25.
    EXPECT_NEAR(fillAfter(2000, 0.5), 0.25, 0.06) << "one that ends later starts anew";
    Pass(2);
    EXPECT_EQ(gauge.Fill(), 1);
}

TEST_F(PanelEngines, InAFightMpIsShownWhenTheBlowLandsAndTheCardsFollowTheGauge) {
    int32_t onCards = -1;
    Hand().NotifyMpStatusChanged += [&](int32_t shown) { onCards = shown; };
    // Plays the gauge's view and reports the MP as shown at once. The cards hear of it through
    // this callback, so without an answer from the gauge they would keep the old value.
    Get<MpGaugeMediator>().RequestMpGaugeApplyStatusToView +=
        [&](const Delegate<void(int32_t)>& shown, const auto&) { shown(mp->Mp); };
    const auto hit = [&](int64_t caster, int64_t target) {
        Raise<SkillExecuteSequencer>(EngineId::SkillExecuteEngine,
                                     SkillHitEffectInvokeInfo{.CasterUnitId = caster, .TargetUnitId = target},
                                     SkillExecuteCondition::HitEffectInvoked);
    };
    mp->SetMp(6, 10);
    EXPECT_EQ(onCards, 6);

    combat->SetInCombat(true);
    mp->SetMp(7, 10);
    // A blow between two other units must not release the MP that is held back; the player's own
    // blow below does.
    hit(50, 51);
    EXPECT_EQ(onCards, 6);
    hit(Player, 51);
    EXPECT_EQ(onCards, 7);
}

// The first half goes through the reasons for refusing a food, the second shows that a deck
// arriving during a meal is held back until the meal is over.
TEST_F(PanelEngines, AFoodIsRefusedForItsAmountsAndItsDeckStaysWhileItIsEaten) {
    auto& panel = Get<ActiveFoodPanelMediator>();
    auto& server = Get<FoodDeckMediator>();
    int shownDecks = 0;
    panel.NotifyPlayerActiveFoodDeckUpdate += [&](const FoodCardList&) { ++shownDecks; };
    const auto food = std::make_shared<ActivatableFood>(Types::Food{.MasterFoodId = 1}, 101, 3);
    server.NotifyActiveFoodDeck.Raise(FoodCardList{nullptr, food, nullptr});
    // Reports the amounts before it taps, because the panel judges the food by them: first how
    // many are held, then how many may still be eaten.
    const auto tapWith = [&](int32_t amount, int32_t available) {
        Raise<FoodOperationSequencer>(EngineId::FoodRelatedBagEngine,
                                      FoodConsumeInfo{amount, available, 1, Player},
                                      FoodOperationCondition::ConsumeFood);
        return Tap(panel.RequestSelectFoodCard, food);
    };
    EXPECT_EQ(tapWith(0, 2), 80000006);
    EXPECT_EQ(tapWith(2, 0), 80000005);
    EXPECT_EQ(tapWith(2, 2), 0);
    server.NotifyPlayerSkillRecast.Raise(101, ServerNow() + 1);
    EXPECT_EQ(tapWith(2, 2), 80000000);
    death->SetDead(true);
    // Unlike a weapon card, which names the reason, a food tapped by a dead player is refused in
    // silence.
    EXPECT_EQ(tapWith(2, 2), -1) << "without a word";

    const auto eating = [&](int condition) {
        Raise<PlayerUseFoodSequencer>(EngineId::PlayerCommandExecuteEngine, PlayerUseFoodCommand({}, 1, 101),
                                      condition);
    };
    eating(PlayerUseFoodCondition::ReserveUseFood);
    // Two decks of three empty slots arrive while the food is reserved, and the count stays at 1.
    // After the cancellation it rises by one, not by two, so the waiting decks are shown as a
    // single update.
    server.NotifyActiveFoodDeck.Raise(FoodCardList(3));
    server.NotifyActiveFoodDeck.Raise(FoodCardList(3));
    EXPECT_EQ(shownDecks, 1);
    eating(PlayerUseFoodCondition::UseFoodCanceled);
    EXPECT_EQ(shownDecks, 2) << "also when the new deck lacks that food";
}

// Smaller units are dropped and not rounded: 27 hours are 1 day, one second less than an hour is
// 59 minutes, and 999 milliseconds are 0 seconds. Time that has already run out gives an empty
// text.
TEST_F(PanelEngines, TimeLeftIsToldInItsLargestUnit) {
    const std::pair<int64_t, const char*> cases[] = {{27 * 3'600'000, "あと1日"},
                                                     {3'600'000, "あと1時間"},
                                                     {3'599'000, "あと59分"},
                                                     {999, "あと0秒"},
                                                     {-1, ""}};
    for (const auto& [left, text] : cases) EXPECT_EQ(RemainingTimeText(left), text);
}

}

}
