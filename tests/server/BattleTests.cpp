/*
 * Plays fights on a running server from a guest's side and compares the answers and notifications
 * the guest receives, mostly in their exact order. The ServersBattle fixture puts lina into area 2
 * and picks a slime as the target of Use. Stage reaches into the server to set HP, MP, jobs and
 * enchantments or to spawn creatures, and Wire lets time pass. Heard returns the names received so
 * far and starts afresh, so the tests call it before a step to drop what came earlier. The rules
 * for damage and healing are also checked directly, without a server.
 */
#include <set>

#include "server/battle/Hand.h"
#include "server/battle/Rules.h"
#include "tests/server/Guest.h"

using namespace Types;
using Server::FirstFoodSkillId;
using Server::MainSkillId;
using Server::NormalSkillId;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

// A swordsman in the meadow. The slime is too far away to strike back for some seconds.
class ServersBattle : public GuestTest {
  protected:
    ServersBattle() {
        SendTo(lina, 2);
        slime = Stage().CreaturesAround(lina.Id, 1).at(0);
    }
    UseSkillRequestResult Use(int64_t skillId) {
        return UseSkillRequestResult(lina.Skill.SendUseSkillRequest(skillId, slime));
    }
    // Throws away what joining sends, so that a test's first Heard starts with its own action.
    // SetMp does the same.
    void Join() {
        lina.BattleGroup.SendJoinRequest(slime);
        lina.Heard();
    }
    void SetMp(int32_t mp) {
        Stage().SetMp(lina.Id, mp);
        lina.Heard();
    }
    int32_t Mp() { return lina.Battle.OnStatusUpdateNotification.Last<1>().BattleMp.NowMp; }
    int64_t Card(size_t slot) {
        // Read from the last reload of the deck, so it still names a card that has been played
        // since. Slots count from 0 here.
        return lina.Character.OnDeckReloadNotification.Last().HandWeaponSlots.at(slot).FatalSkillId;
    }

    // Initialised before the constructor's body runs, which already needs her to be in the game.
    Guest& lina = Enter();
    int64_t slime = 0;
};

}

TEST(BattleRules, DamageAndHealing) {
    using enum SkillEffectType;
    using Server::Luck;
    const Data::SkillTable::Skill slash{.Category = SkillCategory::Attack};
    const Data::SkillTable::Skill flame{
        .Category = SkillCategory::Attack, .Cost = 4, .Element = Element::Fire, .School = SkillSchool::Magic};
    const Data::SkillTable::Skill heal{
        .Category = SkillCategory::Healing, .Cost = 3, .School = SkillSchool::Magic};
    // skill is a reference, so the three skills above have to outlive the table.
    const struct {
        const Data::SkillTable::Skill& skill;
        Server::Circumstances how;
        GmclSkillEffectInfo effect;
    } cases[] = {
        {slash, {}, {Damage, 20}},
        {slash, {.Luck = Luck::Critical, .Power = {.IsEnchanted = true}}, {CriticalDamage, 39}},
        {slash, {.Luck = Luck::OverCritical}, {OverCriticalDamage, 50}},
        {slash, {.Power = {.Gifts = 1}}, {Damage, 22}},
        {slash, {.Guard = {.IsEnchanted = true}}, {Damage, 10}},
        {slash, {.Guard = {.Gifts = 1}}, {Damage, 18}},
        {slash, {.Hunt = {.Gifts = 1}}, {Damage, 26}},
        {slash, {.SkillLevel = 3}, {Damage, 26}},
        {flame, {.Defence = Element::Water}, {Damage, 130}},
        {flame, {.Strikes = 2, .Defence = Element::Water}, {Damage, 65}},
        {flame, {.Defence = Element::Wind}, {Damage, 195, 16}},
        {flame, {.Luck = Luck::Critical, .Defence = Element::Wind}, {CriticalDamage, 200, 18}},
        {heal, {.Guard = {.IsEnchanted = true}}, {Healing, 100}},
        {heal, {.Luck = Luck::Critical}, {CriticalHealing, 120, 2}},
        {heal, {.Luck = Luck::Critical, .Lacking = 12}, {CriticalHealing, 12}},
    };
    for (const auto& c : cases) {
        // With an attack of 20 a plain slash does 20. A gift adds a tenth for the attacker or
        // takes one off for the guard, and an enchanted guard halves it. Fire does 130 to water
        // and 195 to wind, with bit 16 set. The critical blow on wind stops at the limit of 200
        // and adds bit 2, giving 18. Healing ignores the guard and never exceeds what is lacking.
        const auto effect = Server::EffectOf(
            c.skill, {.Attack = 20, .MagicAttack = 10, .DamageLimit = 200, .HealLimit = 120}, c.how);
        EXPECT_EQ(std::tie(effect.EffectType, effect.EffectAmount, effect.AdditionalInfoBitflag),
                  std::tie(c.effect.EffectType, c.effect.EffectAmount, c.effect.AdditionalInfoBitflag));
    }
}

TEST(BattleRules, PoisonTakesAPartOfTheHpButLittleOfABoss) {
    EXPECT_EQ(Server::HpChangeOf(EnchantEffect::Poison, 200), -6);
    // Poison takes 6 of 200, which is 3 in 100. At that rate 6000 would lose 180, but no more than
    // 30 are taken.
    EXPECT_EQ(Server::HpChangeOf(EnchantEffect::Burn, 6000), -30);
}

TEST_F(ServersBattle, SkirmishesAreToldBeforeTheAnswerAndTheNewOneFirst) {
    using enum BattleGroupJoinRequestResult;
    EXPECT_EQ(lina.BattleGroup.SendJoinRequest(slime), Success);
    EXPECT_EQ(lina.BattleGroup.SendJoinRequest(slime), AlreadyJoinBattleGroup);
    EXPECT_EQ(lina.BattleGroup.SendJoinRequest(Stage().CreaturesAround(lina.Id, 1).at(1)), Success);
    lina.BattleGroup.SendLeaveRequest();
    // The first two joins each bring an update and an answer, although the second is refused.
    // Joining another skirmish announces the new one before the old one is deleted, and leaving
    // only deletes.
    EXPECT_EQ(
        lina.Heard(),
        "BattleGroup.Update answer BattleGroup.Update answer BattleGroup.Update Delete answer Delete answer");
    EXPECT_EQ(lina.BattleGroup.SendJoinRequest(lina.Id), NotFindTarget);

    // lina has left by now. These two fill the slime's skirmish, so there is no room for her as a
    // third.
    for (const char* name : {"トマ", "ノエ"})
        Stage().Fight(Stage().AddPlayer(name, 2, Stage().PositionOf(slime)), slime);
    Wire::Pass(1.5);
    EXPECT_EQ(lina.BattleGroup.SendJoinRequest(slime), NotEnoughSpace);
}

TEST_F(ServersBattle, ANormalSkillGathersMpAndHasToCoolDown) {
    Join();
    EXPECT_EQ(Use(NormalSkillId), UseSkillRequestResult::Success);
    EXPECT_EQ(lina.Heard(), "answer ExecuteSkillResult SkillRecast");
    // Names the fields in the order in which other tests pick them by number: 0 caster, 2 master
    // skill, 3 level, 8 end, 9 hits and 10 enchantments.
    const auto& [caster, skillId, masterSkillId, level, target, invoker, invokerId, status, end, hits,
                 enchants] = lina.Skill.OnExecuteSkillResultNotification.All.at(0);
    EXPECT_EQ(std::tie(skillId, masterSkillId, invoker, invokerId),
              std::tuple(NormalSkillId, 1, SkillInvoker::Weapon, 101));
    EXPECT_EQ(status.BattleMp.NowMp, 1);
    const GmclSkillTargetEffectInfo& hit = hits.at(0).SkillTargetEffectInfos.at(0);
    // The slime starts with 340 HP, and the status sent with the hit already has the damage taken
    // off.
    EXPECT_EQ(hit.TargetStatus.BattleHp.NowHp, 340 - hit.SkillEffectInfos.at(0).EffectAmount);

    // Each refusal has a reason of its own: still cooling down, an unknown number, 1 MP being too
    // little for the card, and herself as the target. None of them keeps the main skill from
    // working afterwards.
    EXPECT_EQ(Use(NormalSkillId), UseSkillRequestResult::NotRecastEnd);
    EXPECT_EQ(Use(77), UseSkillRequestResult::NotFindSkill);
    EXPECT_EQ(Use(Card(1)), UseSkillRequestResult::NotEnoughCost);
    EXPECT_EQ(lina.Skill.SendUseSkillRequest(MainSkillId, lina.Id),
              int64_t(UseSkillRequestResult::NotFindTarget));
    EXPECT_EQ(Use(MainSkillId), UseSkillRequestResult::Success);
    ASSERT_TRUE(lina.Hears("BeginSkillCharge"));
    EXPECT_EQ(lina.Skill.OnBeginSkillChargeNotification.Last<6>().BattleMp.NowMp, 1)
        << "a sword costs a swordsman nothing";
}

TEST_F(ServersBattle, ACardIsChargedPlayedAndDrawnAgainInItsTurn) {
    using enum DrawWeaponSkillRequestResult;
    // A copy, since the stock as it lay before the draw is compared below.
    const GmclActiveDeck deck = lina.Character.OnDeckReloadNotification.Last();
    Join();
    SetMp(5);
    // Requests count slots from 1, so slot 2 is the place of Card(1), which is still full. Slot 4
    // is beyond the hand.
    EXPECT_EQ(std::get<2>(lina.Skill.SendDrawWeaponSkillRequest(2)), NotEmptyDrawSlot);
    EXPECT_EQ(std::get<2>(lina.Skill.SendDrawWeaponSkillRequest(4)), NotEnoughSlotCount);
    lina.Heard();
    Use(Card(1));
    // Refused because the card is still charging. Its answer is the second one in the sequence
    // below.
    EXPECT_EQ(Use(NormalSkillId), UseSkillRequestResult::NotUsable);
    lina.Hears("SkillRecast");
    EXPECT_EQ(lina.Heard(),
              "answer Battle.StatusUpdate BeginSkillCharge answer ExecuteSkillResult SkillRecast");
    EXPECT_EQ(Use(Card(1)), UseSkillRequestResult::NotFindSkill) << "it has left the hand";
    lina.Heard();

    // The card drawn is the first of the stock.
    EXPECT_EQ(lina.Skill.SendDrawWeaponSkillRequest(2),
              std::tuple(501, deck.DeckStock.at(0).FatalSkillId, Success));
    EXPECT_EQ(lina.Heard(), "Battle.StatusUpdate AnimaStatusUpdate answer");
    // The card and the draw together have used up the 5 MP, which is why the last draw fails for
    // its cost.
    EXPECT_EQ(Mp(), 0);
    EXPECT_EQ(lina.Battle.OnAnimaStatusUpdateNotification.Last<1>().at(size_t(Element::Wind)).AnimaCount, 1);

    EXPECT_EQ(std::get<1>(lina.Skill.SendTrashWeaponSkillRequest()), TrashWeaponSkillRequestResult::Success);
    // Throwing the hand away has a cooldown of its own.
    EXPECT_EQ(std::get<1>(lina.Skill.SendTrashWeaponSkillRequest()),
              TrashWeaponSkillRequestResult::NotRecastEnd);
    EXPECT_EQ(std::get<2>(lina.Skill.SendDrawWeaponSkillRequest(1)), NotEnoughCost);
}

TEST_F(ServersBattle, AWeaponThatHasGrownStrikesWithItsSkillsLevel) {
    Stage().Give(lina.Id, ItemCategory::Weapon, 101, 300);
    // Takes the level from what is kept, so the test holds whatever 300 experience amounts to. The
    // check for more than 1 makes sure that it did rise.
    const int64_t level = lina.Kept().FindWeapon(101)->SkillLevel;
    ASSERT_GT(level, 1);
    Use(MainSkillId);
    ASSERT_TRUE(lina.Hears("ExecuteSkillResult"));
    EXPECT_EQ(lina.Skill.OnExecuteSkillResultNotification.Last<3>(), level);
}

TEST_F(ServersBattle, AChargeEndsWithItsTargetOrAStunAndGivesItsMpBack) {
    Join();
    SetMp(4);
    Use(Card(1));
    // Enchantment 8 is the stun. It comes while the card is charging, and the MP are given back
    // before the cancel is told.
    Stage().Enchant(lina.Id, 8);
    EXPECT_THAT(lina.Heard(), EndsWith("AddEnchant Battle.StatusUpdate SkillChargeCancel"));
    EXPECT_EQ(Mp(), 4);
    EXPECT_EQ(std::get<0>(lina.Move.SendBeginMoveUnitRequest({}, {{1, 0, 0}})), MoveResult::NotMoveState);
    // Waits for the stun to end, as the card could not be used before.
    ASSERT_TRUE(lina.Hears("RemoveEnchant"));

    EXPECT_EQ(Use(Card(1)), UseSkillRequestResult::Success) << "the card has stayed";
    // The second way to lose a charge: its target dies.
    Stage().SetHp(slime, 0);
    EXPECT_THAT(lina.Heard(), HasSubstr("Dying Battle.StatusUpdate SkillChargeCancel"));
}

TEST_F(ServersBattle, ACreatureLeavesItsDropsThenItsBodyAndComesBackAsAnother) {
    // Brings her close enough to the next level for one slime to be enough.
    Stage().Give(lina.Id, ItemCategory::Exp, 0, 45);
    // Leaves 1 HP, so that the first normal blow kills.
    Stage().SetHp(slime, 1);
    Join();
    Use(NormalSkillId);
    EXPECT_EQ(lina.Heard(), "answer ExecuteSkillResult SkillRecast Dying") << "the blow is still to be seen";
    ASSERT_TRUE(lina.Hears("Disappear"));
    // The body and the drops wait for the time in field 8, when the blow has been seen to its end.
    EXPECT_GE(Server::Now(), lina.Skill.OnExecuteSkillResultNotification.Last<8>());
    EXPECT_EQ(lina.Heard(),
              "CreatureDrop Obtain Battle.StatusUpdate JobLevelUp Character.StatusUpdate "
              "MissionEventProgressUpdate Delete Disappear");
    EXPECT_EQ(lina.Creature.OnCreatureDropNotification.Last<4>().at(0).Amount, 30);
    const auto& sets = lina.Item.OnObtainNotification.Last().ObtainedItemSets;
    ASSERT_EQ(sets.size(), 2u);
    // 500 coins at the start and 10 from the slime. The level up comes as a second set with its
    // own reason.
    EXPECT_EQ(sets[0].ObtainedGuildCoin->AfterGuildCoin, 510);
    EXPECT_EQ(sets[0].ObtainedJobs.at(0).AfterJob.ExperiencePoint, 15);
    EXPECT_EQ(sets[1].ObtainedReason, ObtainedReason::Levelup);

    ASSERT_TRUE(lina.Hears("AppearCreature", 9));
    // The new slime gets a higher number, so nothing that still refers to the dead one can hit it.
    EXPECT_GT(lina.Teleport.OnAppearCreatureNotification.Last<1>().Unit.Id, slime);
}

TEST_F(ServersBattle, ACreatureComesAndStrikesAndWhoFallsGetsUpAgain) {
    Wire::Pass(8);
    EXPECT_EQ(lina.Heard(), "") << "a slime never attacks first";
    Join();
    // With 1 HP left the first hit is deadly, and the enchantment is there to show that falling
    // removes it.
    Stage().SetHp(lina.Id, 1);
    Stage().Enchant(lina.Id, 1);
    ASSERT_TRUE(lina.Hears("Dying", 30));
    // The slime has walked up to her but keeps at least 1.5 away.
    EXPECT_GE(Stage().PositionOf(slime).X - Stage().PositionOf(lina.Id).X, 1.5f);
    EXPECT_THAT(lina.Heard(),
                testing::AllOf(HasSubstr("BeginSkillCharge"), HasSubstr("ExecuteSkillResult Dying"),
                               HasSubstr("RemoveEnchant"), EndsWith("Delete")));
    EXPECT_EQ(Use(NormalSkillId), UseSkillRequestResult::NotUsable);
    ASSERT_TRUE(lina.Hears("Revive", 6));
    EXPECT_EQ(lina.Hp(), lina.Battle.OnReviveNotification.Last<2>().BattleHp.MaxHp);
}

TEST_F(ServersBattle, PassivesHelpAllTheTimeWhenAFightBeginsOrWhenACardIsDrawn) {
    // Jobs, creatures and enchantments are numbered separately, so Samurai and Dragonet can both
    // be 7.
    constexpr int64_t Guardian = 3, Priest = 5, Samurai = 7, Dragonet = 7, Mending = 4, Haste = 9;
    const auto& enchants = lina.Enchant.OnAddEnchantNotification;
    Stage().SetJob(lina.Id, Priest);
    Join();
    EXPECT_EQ(enchants.Last<4>(), Mending);

    Stage().SetJob(lina.Id, Samurai);
    // Empties the hand, since a card can be drawn only into a free slot.
    lina.Skill.SendTrashWeaponSkillRequest();
    SetMp(10);
    lina.Skill.SendDrawWeaponSkillRequest(1);
    lina.Heard();
    EXPECT_EQ(enchants.Last<4>(), Haste);

    Stage().SetJob(lina.Id, Guardian);
    // Spawned right where she stands, so that it need not walk far to strike.
    lina.BattleGroup.SendJoinRequest(Stage().SpawnNear(lina.Id, Dragonet, Stage().PositionOf(lina.Id)));
    Wire::Pass(10);
    const int64_t full = lina.Hp();
    // Waits for a blow that really takes HP, so a miss does not spoil the comparison.
    ASSERT_TRUE(Wire::StepUntil([&] { return lina.Hp() < full; }, 20));
    EXPECT_EQ(full - lina.Hp(), 14) << "of 16";
    // Experience for the shield raises its level, and the guardian's passive with it: the same
    // blow now takes 13 where it took 14.
    Stage().Give(lina.Id, ItemCategory::Weapon, 201, 45);
    lina.Heard();
    const int64_t left = lina.Hp();
    ASSERT_TRUE(Wire::StepUntil([&] { return lina.Hp() < left; }, 20));
    EXPECT_EQ(left - lina.Hp(), 13) << "a shield of level 5 teaches a guardian more of what he knows";
}

TEST_F(ServersBattle, ACreatureTurnsToItsAttackerAndKeepsItsDistance) {
    const auto& walks = lina.Move.OnMoveUnitNotification;
    // A wolf that starts 2 away comes a little closer, to 1.8. One that starts 0.8 away is too
    // near and backs off to 1.5.
    const struct {
        float Apart, Ends;
    } cases[] = {{2, 1.8f}, {0.8f, 1.5f}};
    for (const auto& [apart, ends] : cases) {
        GmclPosition place = Stage().PositionOf(lina.Id);
        place.X += apart;
        const int64_t wolf = Stage().SpawnNear(lina.Id, 2, place);
        lina.BattleGroup.SendJoinRequest(wolf);
        ASSERT_TRUE(lina.Hears("MoveUnit"));
        EXPECT_LT(walks.Last<3>().X, walks.Last<2>().X) << apart;
        Wire::Pass(1);
        EXPECT_NEAR(Stage().PositionOf(wolf).X - Stage().PositionOf(lina.Id).X, ends, 0.1) << apart;
        // Dead before the next case, so that only one wolf at a time fights her.
        Stage().SetHp(wolf, 0);
    }
}

TEST_F(ServersBattle, CreaturesDoNotStandInsideOneAnotherAndGoHomeWhenLeftAlone) {
    const GmclPosition home{-6, 0, 0};
    // Both start on the same spot, so they have to move apart by themselves.
    const int64_t first = Stage().SpawnNear(lina.Id, 2, home), second = Stage().SpawnNear(lina.Id, 2, home);
    Guest& toma = Enter("トマ");
    SendTo(toma, 2);
    lina.BattleGroup.SendJoinRequest(first);
    toma.BattleGroup.SendJoinRequest(second);
    Wire::Pass(2);
    EXPECT_GT(Server::Distance(Stage().PositionOf(first), Stage().PositionOf(second)), 1);
    std::set<int64_t> strikers;
    for (const auto& charge : lina.Skill.OnBeginSkillChargeNotification.All)
        strikers.insert(std::get<0>(charge));
    // Standing apart must not keep either from striking. The set is sorted, and the wolf spawned
    // first has the lower number.
    EXPECT_THAT(strikers, testing::ElementsAre(first, second));

    lina.BattleGroup.SendLeaveRequest();
    // Only the first goes home, to the exact spot where it was spawned; toma still fights the
    // second.
    EXPECT_TRUE(Wire::StepUntil([&] { return Server::Distance(Stage().PositionOf(first), home) == 0; }, 2));
}

TEST_F(ServersBattle, ACreatureStrollsToNoPlaceBeforeSomebodysFace) {
    lina.WalkTo({0, 0, 1.5f});
    const int64_t wolf = Stage().SpawnNear(lina.Id, 2, {0, 0, 1});
    Wire::Pass(90);
    int walks = 0;
    // The slimes of the meadow stroll as well, so walks of others are passed over.
    for (const auto& walk : lina.Move.OnMoveUnitNotification.All) {
        if (std::get<0>(walk) != wolf) continue;
        const GmclPosition& to = std::get<3>(walk);
        // She stands at z = 1.5 and the wolf starts at z = 1. A goal is fine if it is not in front
        // of her or is at least 1 to the side.
        EXPECT_TRUE(to.Z >= 1.5f || std::abs(to.X) >= 1) << to.X << ", " << to.Z;
        ++walks;
    }
    // Without enough walks the check in the loop would prove little.
    EXPECT_GT(walks, 3);
}

TEST_F(ServersBattle, ACreatureFightsOneWithoutHidingAnother) {
    lina.WalkTo({0, 0, 0});
    Guest& toma = Enter("トマ");
    SendTo(toma, 2);
    // toma stands halfway between lina at x = 0 and the wolf at x = 3, so on the straight way the
    // wolf would end up near him. It has to pass on the far side of his z = 0.3.
    toma.WalkTo({1.5f, 0, 0.3f});
    const int64_t wolf = Stage().SpawnNear(lina.Id, 2, {3, 0, 0});
    lina.BattleGroup.SendJoinRequest(wolf);
    Wire::Pass(4);
    EXPECT_GT(Stage().PositionOf(wolf).Z, 0.3f);
    EXPECT_LT(lina.Hp(), lina.Character.OnStatusUpdateNotification.Last<3>().Hp) << "it strikes from there";
}

TEST_F(ServersBattle, WhoWalksAwayIsOutOfTheFightAndRests) {
    lina.WalkTo({0, 0, 0});
    // Ten steps to the side end this fight without any request to leave.
    lina.BattleGroup.SendJoinRequest(Stage().CreaturesAround(lina.Id, 1).at(2));
    Stage().SetHp(lina.Id, 50);
    lina.WalkTo({-10, 0, 0});
    EXPECT_THAT(lina.Heard(), HasSubstr("Delete"));
    Wire::Pass(10);
    // Field 3 of the character's status has her full HP, so the 50 have been filled up by resting.
    EXPECT_EQ(lina.Hp(), lina.Character.OnStatusUpdateNotification.Last<3>().Hp);
}

TEST_F(ServersBattle, AWolfThreatensWhoWalksUpToItAndStrikesOnlyWhoStays) {
    constexpr int64_t Slime = 1, Wolf = 2, Threat = 20030;
    auto& results = lina.Skill.OnExecuteSkillResultNotification;
    auto& charges = lina.Skill.OnBeginSkillChargeNotification;
    const struct {
        const char* name;
        int64_t kind;
        std::vector<GmclPosition> way;
        bool isThreatened;
        size_t blows;
    } cases[] = {
        {"who stays", Wolf, {{-6, 0, 0}}, true, 3},
        {"who goes on", Wolf, {{-6, 0, 0}, {-10, 0, 0}}, true, 0},
        {"who was there first", Wolf, {}, false, 0},
        {"a slime", Slime, {{-6, 0, 0}}, false, 0},
    };
    for (const auto& [name, kind, way, isThreatened, blows] : cases) {
        SCOPED_TRACE(name);
        // With no way to walk she is already 2 from where the wolf will appear. Otherwise she
        // starts 6 away and comes up to it only after it is there.
        SendTo(lina, 2, GmclPosition{way.empty() ? -6.f : -10.f, 0, 0});
        Stage().SpawnNear(lina.Id, kind, {-4, 0, 0});
        // Forgets what earlier cases brought, so that the first result can be the threat and the
        // number of charges is this case's own.
        results.All.clear();
        charges.All.clear();
        for (const GmclPosition& place : way) lina.WalkTo(place);
        Wire::Pass(15);
        EXPECT_EQ(!results.All.empty() && std::get<2>(results.All[0]) == Threat, isThreatened);
        EXPECT_EQ(charges.All.size(), blows);
        EXPECT_GT(lina.Hp(), 0);
        // The creature spawned for this case is the last of its kind in the list. It goes, so that
        // it cannot join in the next case.
        Stage().SetHp(Stage().CreaturesAround(lina.Id, kind).back(), 0);
    }
}

TEST_F(ServersBattle, ACreatureStrikesHardestOnceInAFightAndAgainAfterItHasRested) {
    const int64_t other = Stage().CreaturesAround(lina.Id, 1).at(1);
    auto& results = lina.Skill.OnExecuteSkillResultNotification;
    // 0 where it misses.
    const auto nextBlow = [&] {
        // lina uses no skill in this test, so the next result is a creature's blow.
        results.All.clear();
        Wire::StepUntil([&] { return !results.All.empty(); }, 30);
        return results.Last<9>().at(0).SkillTargetEffectInfos.at(0).SkillEffectInfos.at(0).EffectAmount;
    };
    const auto leave = [&] { lina.BattleGroup.SendLeaveRequest(); };
    const struct {
        const char* name;
        std::function<void()> between;
    } cases[] = {
        {"who stays", [] {}},
        {"who turns to another and back", [&] { lina.BattleGroup.SendJoinRequest(other); }},
        {"who flees and soon returns",
         [&] {
             leave();
             Wire::Pass(6);
         }},
    };
    for (const auto& [name, between] : cases) {
        SCOPED_TRACE(name);
        int64_t first = 0, next = 0;
        // A miss uses up the strong first blow. She then leaves, waits the 10 seconds it takes to
        // get ready again and retries until one lands.
        while (first == 0) {
            leave();
            Wire::Pass(10);
            Join();
            first = nextBlow();
        }
        between();
        // Whatever came between, joining again must not bring the strong blow back. Even 6 seconds
        // away are too short for that.
        Join();
        while (next == 0) next = nextBlow();
        EXPECT_EQ(double(first), Server::FirstBlow * double(next));
    }
}

TEST_F(ServersBattle, AHeavyBlowIsAnnouncedAndCanBeAnswered) {
    using enum SkillEffectType;
    constexpr int64_t Guardian = 6, Sign = 20026, HeavyBlow = 20006, Shield = 3, Stun = 8;
    const auto& charges = lina.Skill.OnBeginSkillChargeNotification;
    const auto& results = lina.Skill.OnExecuteSkillResultNotification;
    const struct {
        const char* name;
        std::function<void(int64_t boss)> answer;
        SkillEffectType effect;  // None where the blow never comes
    } cases[] = {
        {"nothing", [](int64_t) {}, Damage},
        {"a shield", [&](int64_t) { Stage().Enchant(lina.Id, Shield); }, Guard},
        {"a step out of the marked ground", [&](int64_t) { lina.WalkTo({-10, 0, 0}); }, Miss},
        {"a stun", [&](int64_t boss) { Stage().Enchant(boss, Stun); }, None},
        {"a card of light",
         [&](int64_t boss) {
             SetMp(10);
             EXPECT_EQ(lina.Skill.SendUseSkillRequest(Card(2), boss), 0);
             Wire::StepUntil([&] { return results.Last<0>() == lina.Id; });
             EXPECT_EQ(results.Last<9>().at(0).SkillTargetEffectInfos.at(0).SkillEffectInfos.size(), 3u)
                 << "it strikes three times";
         },
         None},
    };
    for (const auto& [name, answer, effect] : cases) {
        SCOPED_TRACE(name);
        SendTo(lina, 2, GmclPosition{-6, 0, 0});
        const int64_t boss = Stage().SpawnNear(lina.Id, Guardian, {-4, 0, 0});
        lina.BattleGroup.SendJoinRequest(boss);
        // Waits up to 60 seconds for the boss to begin the heavy blow. Her HP are filled up in
        // each step, or the blows before it could kill her.
        ASSERT_TRUE(Wire::StepUntil(
            [&] {
                Stage().SetHp(lina.Id, 1000);
                return !charges.All.empty() && charges.Last<0>() == boss && charges.Last<2>() == HeavyBlow;
            },
            60));
        EXPECT_EQ(results.Last<2>(), Sign) << "whose name the game shows";
        // Drops all that came before, so that a cancel found below was caused by the answer.
        lina.Heard();
        answer(boss);
        // Gives no further time: the cancel has to have come along with the answer itself.
        const bool isStopped =
            Wire::StepUntil([&] { return lina.Heard().ends_with("SkillChargeCancel"); }, 0);
        if (effect != None) {
            ASSERT_TRUE(Wire::StepUntil([&] { return results.Last<2>() == HeavyBlow; }, 5));
            // A blow that is not stopped still lands, and its effect tells how the answer has
            // worked: damage, guard or miss.
            EXPECT_EQ(results.Last<9>().at(0).SkillTargetEffectInfos.at(0).SkillEffectInfos.at(0).EffectType,
                      effect);
        } else {
            EXPECT_TRUE(isStopped);
        }
        Stage().SetHp(boss, 0);
    }
}

TEST_F(ServersBattle, ACreatureThatIsLeftAloneRecoversAfterAWhile) {
    const auto hpAfter = [&](double seconds) {
        Stage().SetHp(slime, 100);
        lina.BattleGroup.SendLeaveRequest();
        Wire::Pass(seconds);
        // The last status the slime sent. If it has not recovered, that is still the one with 100.
        return lina.Battle.OnStatusUpdateNotification.Last<1>().BattleHp.NowHp;
    };
    Join();
    EXPECT_EQ(hpAfter(7.5), 100);
    Join();
    // The rest begins between 7.5 and 9.5 seconds after the fight and brings 68 HP, a fifth of the
    // slime's 340.
    EXPECT_EQ(hpAfter(9.5), 168);
}

TEST_F(ServersBattle, EnchantmentsLandActAndEnd) {
    SetMp(2);
    Use(Card(0));
    lina.Hears("AddEnchant");
    EXPECT_THAT(lina.Heard(), EndsWith("ExecuteSkillResult SkillRecast AddEnchant"));
    const auto& result = lina.Skill.OnExecuteSkillResultNotification;
    EXPECT_EQ(result.Last<9>().at(0).SkillTargetEffectInfos.at(0).SkillEffectInfos.at(0).EffectType,
              SkillEffectType::Enchant);
    // The result already names the enchantment by the number under which it is added afterwards.
    EXPECT_EQ(result.Last<10>().at(0).SkillEnchantEffectInfos.at(0).EnchantId,
              lina.Enchant.OnAddEnchantNotification.Last<3>());

    Stage().Enchant(slime, 6);
    Stage().Enchant(slime, 6);
    EXPECT_EQ(lina.Heard(), "AddEnchant RemoveEnchant AddEnchant") << "a repeat replaces";
    Wire::Pass(10.5);
    EXPECT_EQ(lina.Enchant.OnEnchantEffectNotification.All.size(), 4u);
    // Four effects of 10 each leave 300 of 340.
    EXPECT_EQ(lina.Enchant.OnEnchantEffectNotification.Last<1>().BattleHp.NowHp, 340 - 4 * 10);
    // The card's enchantment, the one that was replaced and its repeat: all that were added are
    // gone again.
    EXPECT_EQ(lina.Enchant.OnRemoveEnchantNotification.All.size(), 3u);
}

TEST_F(ServersBattle, ASecondFeastHealsNoMoreThanItSays) {
    constexpr int64_t Full = 12;
    Join();
    const int64_t before = lina.Hp();
    Stage().Enchant(lina.Id, Full);
    lina.Heard();
    const int64_t most = lina.Hp();
    EXPECT_GT(most, before);
    // Once with full HP and once with few, since a repeat must neither overfill nor heal.
    for (const int64_t hp : {most, int64_t(50)}) {
        Stage().SetHp(lina.Id, hp);
        Stage().Enchant(lina.Id, Full);
        lina.Heard();
        EXPECT_EQ(lina.Hp(), hp);
    }
}

TEST_F(ServersBattle, ABroomStrikesAllAroundAndSummonsAServant) {
    Deck deck = lina.Character.OnMainDeckNotification.Last().Deck;
    // Makes the third side weapon the leading one, so that Card(0) below is its card.
    std::swap(deck.LeadWeapons.at(0), deck.SubWeapons.at(2));
    lina.Character.SendDeckUpdateRequest(deck);
    Stage().RaiseToLevel(lina.Id, 20);
    // Use aims at slime, so from here on it means this stronger creature.
    slime = Stage().SpawnNear(lina.Id, 8, {-4, 0, 0});
    // Stands 1 beside the target with 1 HP and is in no fight with her, so only a blow that
    // reaches around can kill it.
    const int64_t bystander = Stage().SpawnNear(lina.Id, 1, {-4, 0, 1});
    Stage().SetHp(bystander, 1);
    SetMp(2);
    Use(Card(0));
    ASSERT_TRUE(lina.Hears("Summon"));
    ASSERT_TRUE(lina.Hears("CreatureDrop"));
    EXPECT_EQ(lina.Creature.OnCreatureDropNotification.Last(), bystander) << "for who struck it down";

    ASSERT_TRUE(lina.Hears("DisappearSummon", 16));
    const int64_t servant = lina.Summon.OnSummonNotification.Last<2>().at(0).ServantId;
    // Field 0 is the caster, so this counts what the servant did between coming and going.
    EXPECT_EQ(std::ranges::count(lina.Skill.OnExecuteSkillResultNotification.All, servant,
                                 [](const auto& it) { return std::get<0>(it); }),
              7);
}

TEST_F(ServersBattle, FoodHealsAsOftenAsItMayUntilTheNextArrival) {
    const int64_t full = lina.Hp();
    for (int meal = 1; meal <= 3; ++meal) {
        // The first two meals start from 10 HP and heal the full 25. The third starts 4 below the
        // maximum and can heal only those.
        const int64_t hp = meal < 3 ? 10 : full - 4;
        Stage().SetHp(lina.Id, hp);
        lina.Heard();
        ASSERT_EQ(Use(FirstFoodSkillId), UseSkillRequestResult::Success);
        EXPECT_THAT(lina.Heard(), HasSubstr("answer ExecuteSkillResult Consume SkillRecast"));
        const GmclSkillTargetEffectInfo& eater =
            lina.Skill.OnExecuteSkillResultNotification.Last<9>().at(0).SkillTargetEffectInfos.at(0);
        EXPECT_EQ(eater.SkillEffectInfos.at(0).EffectAmount, meal < 3 ? 25 : 4) << "what is missing, at most";
        EXPECT_EQ(eater.TargetStatus.BattleHp.NowHp, meal < 3 ? 35 : full);
        const GmclFoodSkill& left = *lina.Food.OnConsumeNotification.Last().FoodSkill;
        // She carries five and may eat three before she travels on. After the third meal 2 are
        // left in the bag but none may be used.
        EXPECT_EQ(std::pair(left.Food.Amount, left.AvailableCount), std::pair(int64_t(5 - meal), 3 - meal));
        // Lets the food cool down before the next meal.
        Wire::Pass(8);
    }
    EXPECT_EQ(Use(FirstFoodSkillId), UseSkillRequestResult::NotEnoughCost);
    EXPECT_EQ(Use(FirstFoodSkillId + 1), UseSkillRequestResult::NotFindSkill);
    // Arriving in another area makes the remaining food usable again.
    SendTo(lina, 1);
    EXPECT_EQ(Use(FirstFoodSkillId), UseSkillRequestResult::Success);
}

TEST_F(ServersBattle, AGameThatLeavesInTheMiddleOfEverythingEndsOnlyItsOwnPart) {
    Guest& toma = Enter("トマ");
    SendTo(toma, 2, Stage().PositionOf(slime));
    toma.BattleGroup.SendJoinRequest(slime);
    Join();
    // Gives toma an enchantment, a charge of his own and a creature charging at him, so that there
    // is something of each kind to clean up when he leaves.
    Stage().Enchant(toma.Id, 6);
    ASSERT_TRUE(lina.Hears("BeginSkillCharge"));
    toma.Skill.SendUseSkillRequest(MainSkillId, slime);
    Leave("トマ");
    EXPECT_THAT(lina.Heard(),
                EndsWith("SkillChargeCancel SkillChargeCancel BattleGroup.Update RemoveEnchant Disappear"));
    // The fight goes on for lina, and the slime can still be beaten.
    EXPECT_TRUE(lina.Defeat(slime));
}
