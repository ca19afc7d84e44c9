/*
 * Tests the records of what a player holds: weapons, decks, jobs, avatars, relics, food, tickets,
 * tools and missions. The fixture fills a small set of master tables and publishes it globally,
 * because the holdings look up their rows there, and withdraws it at the end. The tests then feed
 * in records like those of a server and check the derived values, such as costs, limits and
 * recovered durability. A common theme is input that does not fit: missing rows, unknown ids,
 * repeated records and numbers out of range.
 */
#include "data/masterdata/AllTables.h"
#include "tests/data/LogLines.h"
#include "tests/data/ServerTimeFixture.h"
#include "world/ecs/entities/MissionRecords.h"
#include "world/ecs/entities/holdings/AvatarHoldings.h"
#include "world/ecs/entities/holdings/CurrencyHoldings.h"
#include "world/ecs/entities/holdings/FoodHoldings.h"
#include "world/ecs/entities/holdings/HarvestToolHoldings.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"

namespace World {

namespace {

using enum Types::Element;
using Types::MissionKind;
using Types::MissionState;
using Types::WeaponClass;

constexpr int32_t Sword = 1, Bow = 2;

// Rows are left out on purpose: several tests use ids such as 404 to see what a holding does
// without its row.
struct HoldingsTest : ServerTimeTest {
    HoldingsTest() {
        master->SkillTable->items = {
            {.ID = 10, .Cost = 2, .RequireAnimas = {{Fire, 1}, {Dark, 0}}},
            {.ID = 11, .Cost = 7},
            {.ID = 20, .ConsumeAnimas = {{Water, 2}, {Types::Element(9), 1}}, .Cost = 4}};
        // From level 10 on skill 11 replaces the weapon's own skill 10. The -1 at level 20 names
        // no skill, so 11 stays in force.
        master->SkillLevelUpTable->items = {
            {1, "sword", {{.Level = 10, .SkillId = 11}, {.Level = 20, .SkillId = -1}}}};
        master->WeaponTable->items = {
            {.ID = Sword,
             .Element = Fire,
             .WeaponClass = WeaponClass::Sword,
             .FatalSkillId = 10,
             .FatalSkillLevelUpType = "sword",
             .WeaponDuplicateLimits = {{1, 2}, {10, 3}}},
            {.ID = Bow, .Element = Water, .WeaponClass = WeaponClass::Bow, .FatalSkillId = 20}};
        // The number after each enchant is the amount by which it lowers the cost. The second
        // names no weapon class and reaches beyond Fire, which the test of the job's passives
        // relies on.
        master->EnchantTable->mpReductionEnchants = {
            {{.ID = 1, .ApplyWeaponElements = {Water}, .ApplyWeaponClasses = {WeaponClass::Bow}}, 2},
            {{.ID = 2, .ApplyWeaponElements = {Fire}}, 3}};
        master->EnchantTable->additionMainWeaponClassEnchants = {
            {{.ID = 3, .ApplyWeaponClasses = {WeaponClass::Gun}}}};
        master->ExcelFoodTable->items = {{.ID = 1, .AvailableCount = 3}, {.ID = 2}};
        master->CommonParametersTable->intItems = {{"FOOD_AMOUNT_MAX", 99}};
        master->ExcelCollectToolTable->items = {{.ID = 1, .Durability = 10}, {.ID = 2, .Durability = 10}};
        // Accessory 2 points to a relic row that is not in the table below, so it can be looked up
        // but is no relic.
        master->ExcelAccessoryTable->items = {{.ID = 1, .DisplayInfoId = 1}, {.ID = 2, .DisplayInfoId = 2}};
        master->RelicInfoTable->items = {{.ID = 1}};
        master->MissionTable->items = {{.ID = 1, .MissionKind = MissionKind::Field, .MissionGroupId = 5},
                                       {.ID = 2, .MissionKind = MissionKind::Field, .MissionGroupId = 5},
                                       {.ID = 3, .MissionKind = MissionKind::Player},
                                       {.ID = 4, .MissionKind = MissionKind::Event, .MissionGroupId = 6}};
        master->ExcelMissionEventTable->items = {
            {.ID = 1, .TriggerKind = Types::QuestEventTriggerKind::JobLevel, .TargetId = 8}};
        // The rows are complete before OnLoaded is called, and the table is published last, so
        // nobody sees it half filled.
        master->OnLoaded();
        Data::MasterDataTable::Set(master);
    }
    // The table is global, so it is withdrawn here lest a later test read the rows of this one.
    ~HoldingsTest() override { Data::MasterDataTable::Set(nullptr); }

    const WeaponInfo::Row& Row(int32_t id) const { return *master->WeaponTable->Find(id); }
    // The record's id is 100 above that of its master row, so mission 101 belongs to row 1 and the
    // two cannot be mixed up unnoticed.
    static Types::ReleasedMission Mission(int64_t masterId, int64_t progress = 0) {
        return {100 + masterId, masterId, {1, progress}, MissionState::Progressing};
    }

    // Members are initialised before the constructor's body runs, so the body can fill this
    // although it is declared below it.
    const std::shared_ptr<Data::MasterDataTable> master = std::make_shared<Data::MasterDataTable>();
    const LogLines log;
};

TEST_F(HoldingsTest, AWeaponsSkillAndLimitFollowItsLevel) {
    // The cost goes by the last level reached, but the limit only by an exact match: levels 1 and
    // 10 allow 2 and 3 per deck, while 5 and 25 have no entry and fall back to 1.
    const struct {
        int level, cost, perDeck;
    } cases[] = {{1, 2, 2}, {5, 2, 1}, {10, 7, 3}, {25, 7, 1}};
    WeaponInfo weapon(Row(Sword), {});
    for (const auto& [level, cost, perDeck] : cases) {
        weapon.UpdateWeaponStatus(Row(Sword), {.Level = level});
        // The row of another weapon must be ignored, or its level 99 would spoil the checks that
        // follow.
        weapon.UpdateWeaponStatus(Row(Bow), {.Level = 99});
        EXPECT_EQ(weapon.RequireEp(), cost) << level;
        EXPECT_EQ(weapon.MaxCountPerDeck(), perDeck) << level;
    }
}

TEST_F(HoldingsTest, ADeckThatCameBeforeTheBagStillSeesItsWeaponsGrow) {
    IWeaponBagComponent bag;
    WeaponDeckInfo deck{.MainWeapon = bag.AddOrUpdateWeapon(Row(Sword), {.Id = 1, .Level = 1})};
    deck.LeadWeapons = {nullptr, deck.MainWeapon};
    // The list brings a new object for weapon 1, but the deck holds the old one. The bag must
    // carry the new level over into the old object, or the deck would stay at level 1.
    bag.SetBag({std::make_shared<WeaponInfo>(Row(Bow), Types::Weapon{.Id = 2}),
                std::make_shared<WeaponInfo>(Row(Sword), Types::Weapon{.Id = 1, .Level = 2})});
    EXPECT_EQ(deck.MainWeapon->Level(), 2);
    // An empty list does not empty the bag: two weapons are still counted after the next update.
    bag.SetBag({});
    bag.AddOrUpdateWeapon(Row(Sword), {.Id = 1, .Level = 3});
    EXPECT_EQ(bag.WeaponCount(), 2);
    // The empty first place is left out of the converted deck, so the lead weapon moves to index
    // 0.
    ASSERT_EQ(deck.ToGmclDeck().LeadWeapons.size(), 1u);
    EXPECT_EQ(deck.ToGmclDeck().LeadWeapons[0].Level, 3);
}

TEST_F(HoldingsTest, CorrectionsReachTheCardsOfLaterDecksButNoSpeciality) {
    IActiveWeaponDeckComponent deck;
    // Set before there is a deck, so the corrections must be kept and applied to the cards that
    // come later.
    deck.UpdateWeaponSkillCostCorrectionInfo({{WeaponClass::Sword, Fire, -3}, {WeaponClass::Bow, Water, -1}});
    deck.SetDeckInfo({.Hand = {std::nullopt, ActiveWeaponInfo{.MasterWeaponId = Bow}},
                      .MainWeapon = {.MasterWeaponId = Sword, .NormalSkillId = 50, .FatalSkillId = 51}},
                     1, {WeaponClass::Bow});
    ActivatableWeapon& main = *deck.MainWeapon;
    // The cost of 2 less 3 would be -1 and is held at 0. The bow's skill keeps its 4 in spite of
    // the correction of -1.
    EXPECT_EQ(main.FatalSkill.Cost, 0);
    EXPECT_FALSE(deck.Hand[0]);
    EXPECT_EQ(deck.Hand[1]->FatalSkill.Cost, 4);
    // Fire and Water are set. Dark stays unset, as skill 10 names it with an amount of 0.
    EXPECT_EQ(deck.AvailableAnimas, (std::array{false, true, true, false, false, false}));
    EXPECT_EQ(log.Count(), 1) << "of the element that there is not";
    EXPECT_EQ(main.TryGetSkill(50), &*main.NormalSkill);
    EXPECT_FALSE(main.TryGetSkill(52));

    // The reference to the main weapon is still in use, so the update has to change the card in
    // place. With a correction of 0 the cost is back at 2.
    deck.UpdateWeaponSkillCostCorrectionInfo({{WeaponClass::Sword, Fire, 0}});
    EXPECT_EQ(main.FatalSkill.Cost, 2);
    EXPECT_TRUE(!main.FatalSkill.IsCostReducted && main.IsCostReduced);
}

TEST_F(HoldingsTest, AJobsPassivesAddUpAndGoWithTheirList) {
    const Data::ExcelPassiveTable::Passive first{.MasterEnchantIds = {1, 3}}, second{.MasterEnchantIds = {2}};
    JobInfo job(Types::Job{});
    job.UpdateAvatarPassives({&first, &second});
    // A reference, so the checks after the second update see the job's table as it is then.
    const auto& costs = job.WeaponCostCorrectionTable;
    // Both enchants apply here and add up: 2 and 3 make -5. Staff and Dark get only the 3 of the
    // second.
    EXPECT_EQ(costs.TryGetCost(WeaponClass::Bow, Water), -5);
    EXPECT_EQ(costs.TryGetCost(WeaponClass::Staff, Dark), -3);
    EXPECT_FALSE(costs.TryGetCost(WeaponClass::None, Fire));
    EXPECT_EQ(job.AdditionMainWeaponClasses, WeaponClasses{WeaponClass::Gun});
    job.UpdateAvatarPassives({});
    EXPECT_TRUE(costs.IsEmpty() && job.AdditionMainWeaponClasses.empty());
}

TEST_F(HoldingsTest, AJobThatComesPiecemealAsksForTheWholeList) {
    IJobComponent jobs;
    // The job is unknown as yet, so the current one stays at -1.
    jobs.SetCurrentJob(4);
    EXPECT_EQ(jobs.CurrentMasterJobId, -1);
    // A deck for an unknown job makes an entry for that job, which is enough to select it but has
    // no level. The flag asks for the full list.
    jobs.AddOrUpdateDeck(std::make_shared<WeaponDeckInfo>(WeaponDeckInfo{.DeckId = 9, .MasterJobId = 4}));
    jobs.SetCurrentJob(4);
    EXPECT_TRUE(jobs.NeedUpdateJobInfos);
    // The record is for job 5 and must not be written into job 4, whose level stays at -1.
    jobs.CurrentJob()->UpdateJob({.MasterJobId = 5, .Level = 20});
    EXPECT_EQ(jobs.CurrentJob()->Level, -1);

    // The store gets its own list back, so it must not lose the entries while it takes them over.
    // Job 4 comes out of it with deck 9 still attached.
    jobs.SetJobs(jobs.Jobs);
    jobs.AddOrUpdateJob({.MasterJobId = 4, .Level = 2});
    EXPECT_FALSE(jobs.NeedUpdateJobInfos);
    EXPECT_EQ(jobs.CurrentJob()->Level, 2);
    EXPECT_EQ(jobs.CurrentJob()->DeckId(), 9);
}

TEST_F(HoldingsTest, AnAvatarTakesEachItemOnceAndOnlyIntoSlotsThatThereAre) {
    using Types::ArmorSlot;
    CharacterAvatarInformation avatar, saved{.AvatarDigest = "x", .SetId = 2};
    // The digest and the set id differ, but they do not count in the comparison; the armor does,
    // as the last check on the avatar shows.
    EXPECT_TRUE(avatar.IsSameAvatar(saved));
    EXPECT_TRUE(avatar.SetArmorId(ArmorSlot::Chest, 5, 3));
    // The slot already holds item 5, so the call is refused and the second number stays at 3. The
    // next call fails for another reason: there is no slot 4.
    EXPECT_FALSE(avatar.SetArmorId(ArmorSlot::Chest, 5, 7));
    EXPECT_FALSE(avatar.SetArmorId(ArmorSlot(4), 6, 6));
    EXPECT_EQ(avatar.GetArmorId(ArmorSlot::Chest), AvatarPartId(5, 3));
    EXPECT_FALSE(avatar.IsSameAvatar(saved));

    IRelicBagComponent relics;
    // Only the first makes a new entry. Accessory 2 lacks its relic row, 3 has no accessory row,
    // and the last raises the level of the first to 4.
    for (const Types::Accessory& relic : {Types::Accessory{1, 1}, {2, 1}, {3, 1}, {1, 4}})
        relics.AddOrUpdateRelic(relic);
    ASSERT_EQ(relics.Relics.size(), 1u);
    EXPECT_EQ(relics.FindRelic(1)->Level(), 4);
}

TEST_F(HoldingsTest, AFoodCardStaysWithinItsLimits) {
    // Amounts are held between 0 and 99. Food 1 has at most 3 available, whereas food 2 has no
    // such count and the unknown 404 no row, so there the whole amount is available, whatever was
    // passed.
    const struct {
        int food, amount, available, heldAmount, heldAvailable;
    } cases[] = {{1, 150, 5, 99, 3}, {2, 150, 5, 99, 99}, {1, -1, -1, 0, 0}, {404, 2, 0, 2, 2}};
    for (const auto& one : cases) {
        const ActivatableFood card({.MasterFoodId = one.food, .Amount = one.amount}, 0, one.available);
        EXPECT_EQ(card.Amount, one.heldAmount);
        EXPECT_EQ(card.AvailableAmount, one.heldAvailable);
    }
    const auto card = [](int available) {
        return std::make_shared<ActivatableFood>(Types::Food{.MasterFoodId = 1, .Amount = 5}, 0, available);
    };
    IActiveFoodDeckComponent deck;
    // The empty place is skipped, and the first card of food 1 has none available. The second card
    // with 2 is not asked.
    deck.SetDeckInfo({nullptr, card(0), card(2)});
    EXPECT_FALSE(deck.ContainsFood(1)) << "the first card decides";
}

TEST_F(HoldingsTest, ATicketLeavesTheBagOnlyWhenItsRecordSaysNone) {
    ITicketBagComponent bag;
    bag.SetTickets({{.Id = 50, .MasterTicketId = 1, .Amount = 2}});
    // An amount of 0 keeps the ticket in the bag. The -1 leaves it at 0, and the call for the
    // unknown ticket 2 adds nothing.
    bag.UpdateTicketNum(1, 0);
    bag.UpdateTicketNum(1, -1);
    bag.UpdateTicketNum(2, 5);
    ASSERT_EQ(bag.Tickets.size(), 1u);
    EXPECT_EQ(bag.FindTicket(1)->Amount, 0);
    // A full record without an amount removes the ticket. It is matched by the master id, as no Id
    // is given.
    bag.AddOrUpdateTicket({.MasterTicketId = 1});
    EXPECT_TRUE(bag.Tickets.empty());
}

TEST_F(HoldingsTest, AToolRecoversByTheServersClock) {
    constexpr int64_t last = 1'000'000;
    const HarvestToolInformation tool(
        1, {.Durability = 5, .LastRecoveredAt = last, .RecoverInterval = 60'000, .RecoverAmount = 2});
    // Only whole intervals count: 125'000 holds two, so 5 becomes 9 and the next recovery is due
    // at 180'000. A clock behind the last recovery gives nothing. The last case has 2^32
    // intervals, which would be lost in 32 bits, and must stop at the full 10.
    const struct {
        int64_t since, durability, next;
    } cases[] = {{-500'000, 5, 60'000},
                 {59'999, 5, 60'000},
                 {125'000, 9, 180'000},
                 {60'000LL << 32, 10, (60'000LL << 32) + 60'000}};
    for (const auto& [since, durability, next] : cases) {
        server->now = last + since;
        EXPECT_EQ(tool.Durability(), durability) << since;
        EXPECT_EQ(tool.NextRecoveredAt(), last + next) << since;
    }
    // Without a row there is no full durability to divide by, and the rate is 0.
    EXPECT_EQ(HarvestToolInformation(404, {}).CurrentDurabilityRate(), 0);

    IHarvestToolBagComponent bag;
    bag.AddOrUpdateHarvestTool({.MasterCollectToolId = 1, .LastUsedAt = 10});
    bag.AddOrUpdateHarvestTool({.MasterCollectToolId = 2, .LastUsedAt = 20});
    // Updates tool 1 last, but to a time before that of tool 2. The time of use decides, not the
    // order of the updates.
    bag.AddOrUpdateHarvestTool({.MasterCollectToolId = 1, .LastUsedAt = 15});
    EXPECT_EQ(bag.GetLastUseHarvestTool(Types::CollectMethod::Pick)->MasterHarvestToolId, 2);
}

TEST_F(HoldingsTest, MissionsAreAddedOnceAndWithoutTheirRowsNotAtAll) {
    IMissionRecordComponent store;
    // Row 404 does not exist, so that mission is left out with one line in the log, and the other
    // three are added.
    EXPECT_EQ(store.AddMissions({Mission(4), Mission(404), Mission(3, 4), Mission(1)}).size(), 3u);
    EXPECT_EQ(log.Count(), 1);
    EXPECT_TRUE(store.AddMissions({Mission(1, 2)}).empty());
    EXPECT_FALSE(store.AddOrUpdateMissions({Mission(1, 1)}).at(0)->IsProgress);

    std::vector<int64_t> ids;
    // The result is sorted by id and not by the order of the request, and the unknown 999 is
    // passed over.
    for (const auto& mission : store.GetMissions({104, 103, 999, 101})) ids.push_back(mission->Id);
    EXPECT_EQ(ids, (std::vector<int64_t>{101, 103, 104}));

    EXPECT_TRUE(store.JobLevelUp(9, 5).empty());
    // Just one of the three missions reacts to job 8. Its progress becomes the level itself, 5,
    // and it is marked as progressed.
    const auto raised = store.JobLevelUp(8, 5);
    ASSERT_EQ(raised.size(), 1u);
    EXPECT_TRUE(raised[0]->Progress == 5 && raised[0]->IsProgress);

    store.Clear();
    // Clear does not remove everything: one of the three missions remains.
    EXPECT_EQ(store.GetMissions({101, 103, 104}).size(), 1u);
}

TEST_F(HoldingsTest, AGroupCountsEachClearOnceAndHasARewardUntilTheLastIsTaken) {
    IMissionRecordComponent store;
    store.RefreshFieldMissions({.MasterMissionGroupId = 5}, {Mission(1), Mission(2)});
    // The group is held across the calls below, so each change has to show in this same object.
    const auto group = store.GetFieldMissionGroup(5);
    store.SucceedMission(101);
    store.SucceedMission(101);
    // One of two missions is cleared, and the repeated call must not make it two. The value 0.5 is
    // exact in binary, so it can be compared directly.
    EXPECT_EQ(group->AcheivementRate(), 0.5f);
    EXPECT_TRUE(group->CanReceiveReward);

    const auto received = store.RewardReceive({101, 999});
    EXPECT_EQ(received.at(0)->State, MissionState::RewardReceived);
    // Mission 102 is not cleared, so nothing is left to collect, and the rewarded mission also
    // leaves the list of the group.
    EXPECT_FALSE(group->CanReceiveReward);
    EXPECT_EQ(store.GetFieldMissions(5).size(), 1u);
}

}

}
