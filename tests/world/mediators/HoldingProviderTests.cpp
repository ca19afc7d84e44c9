/*
 * Checks the mediators for what the player holds: looks, food, jobs, weapons, rewards and quests.
 * Most cases hand a grant, a list of item sets each marked with a reason, to the joined mediators
 * and compare what each of them tells and in which order. Others send a single notification, or
 * script the answer to a request and look at what was sent. Master tables are filled and loaded
 * before a mediator has to resolve ids through them.
 */
#include "app/session/analytics/AdSdk.h"
#include "app/session/analytics/MobileServicesManager.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "platform/system/Json.h"
#include "tests/world/mediators/ScriptedServers.h"
#include "world/mediators/equipment/AvatarBagMediator.h"
#include "world/mediators/equipment/JobMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"
#include "world/mediators/food/FoodDeckMediator.h"
#include "world/mediators/quests/MissionRecordMediator.h"
#include "world/mediators/quests/QuestProgressMediator.h"
#include "world/mediators/shops/GachaMediator.h"
#include "world/mediators/shops/ShopMediator.h"
#include "world/mediators/units/CharacterViewMediator.h"

using namespace Types;
using namespace World;

namespace {

using HoldingProviders = ScriptedServers;

// Slots for the lead deck default to 3, so a job adds a slot only where a test passes another
// number.
Job JobAt(int64_t id, int64_t level, int64_t leadSlots = 3) {
    return {.MasterJobId = id, .Level = level, .LeadDeckSlotCount = leadSlots};
}

}

// An armour id is resolved in two steps, from its row to the display row that holds the slot. Each
// armour here breaks or passes a different step, and the rest of the look must survive.
TEST_F(HoldingProviders, ALookLosesOnlyWhatMasterDataLacks) {
    masters->WeaponTable->items = {{.ID = 101, .DisplayInfoId = 201}};
    masters->ExcelArmorTable->items = {{.ID = 1, .DisplayInfoId = 11},
                                       {.ID = 2, .DisplayInfoId = 12},
                                       {.ID = 3, .DisplayInfoId = NoSuchRow},
                                       {.ID = 4, .DisplayInfoId = 14}};
    masters->ArmorTable->items = {{.ID = 11, .ArmorSlot = ArmorSlot::Chest},
                                  {.ID = 12, .ArmorSlot = ArmorSlot::Chest},
                                  {.ID = 14, .ArmorSlot = ArmorSlot(9)}};
    masters->ExcelAccessoryTable->items = {{.ID = 5, .DisplayInfoId = 15}};
    masters->AccessoryInfoTable->items = {{.ID = 15, .Slot = AccessorySlot::Hip}};
    masters->OnLoaded();
    const Heard looks(Join<CharacterViewMediator>().NotifyCharacterAvatarUpdate);
    const CharacterShape shape{1, 2, 3, 4, 5};
    // Armours 1 and 2 share the chest, and the later one wins. The unknown id fails at the first
    // step and armour 3 at the second, both with a log entry. Armour 4 resolves to slot 9 and is
    // not in the set saved further down.
    Send(game.Character->OnAvatarUpdateNotification, Other, "",
         {Race::Big, shape, {1, NoSuchRow, 2, 3, 4}, {5}, 101, "d"});

    CharacterAvatarInformation look = std::get<1>(looks.at(0));
    EXPECT_EQ(look.MainWeaponId, AvatarPartId(101, 201));
    EXPECT_EQ(look.GetArmorId(ArmorSlot::Chest), AvatarPartId(2, 12));
    EXPECT_EQ(std::tie(look.AvatarDigest, look.SetId), std::tuple("d", -1));
    EXPECT_LOGGED("Missing MasterArmorId<404> in excelArmorTable");
    EXPECT_LOGGED("Missing ArmorVisulKitId<404> MasterArmorId<3>");

    AvatarSet saved;
    game.Character->SendAvatarSetUpdateRequest.Handler = [&](auto&, const AvatarSet& set, auto&...) {
        saved = set;
    };
    // A look from the server has no set, shown as -1, so a set is chosen before saving. What is
    // sent holds master ids again: armour 2 alone and accessory 5. Comparing as JSON covers all
    // the fields it writes.
    look.SetId = 2;
    EXPECT_TRUE(AnswerTo(Join<AvatarBagMediator>().RequestPlayerUpdateAvatar, look));
    EXPECT_EQ(ToJson(saved), ToJson(AvatarSet{2, "", Race::Big, shape, {2}, {5}}));
}

TEST_F(HoldingProviders, TheFoodDeckHasThreeSlotsWhateverIsSent) {
    masters->ExcelFoodTable->items = {{.ID = 1}};
    masters->OnLoaded();
    const auto slot = [](int32_t number, int64_t masterId) {
        return GmclFoodDeckSlot{number, GmclFoodSkill{{.MasterFoodId = masterId}, number}};
    };
    auto& deck = Join<FoodDeckMediator>();
    const Heard decks(deck.NotifyActiveFoodDeck);
    // Slots arrive out of order and numbered from 1. Numbers 0 and 4 are outside the deck and
    // dropped, and the unknown food leaves slot 2 empty. The skill id equals the slot number, so
    // 1, 0, 3 shows each card in its place, with 0 written by the test for an empty one.
    Send(game.Food->OnDeckNotification,
         {{slot(3, 1), slot(4, 1), slot(2, NoSuchRow), slot(0, 1), slot(1, 1)}});
    std::vector<int64_t> skills;
    for (const auto& card : decks.at(0)) skills.push_back(card ? card->SkillId : 0);
    EXPECT_EQ(skills, (std::vector<int64_t>{1, 0, 3}));

    std::vector<FoodDeckSlotForUpdate> sent;
    game.Food->SendDeckUpdateRequest.Handler = [&](auto&, const auto& slots, auto&) { sent = slots; };
    // Only two foods are given, but all three slots are sent, the empty ones without an id, so
    // that the server's deck is replaced as a whole.
    EXPECT_TRUE(AnswerTo(deck.RequestUpdateActiveFoodDeck, CarriedFoods{std::nullopt, Food{.Id = 50}}));
    EXPECT_EQ(ToJson(sent), ToJson(std::vector<FoodDeckSlotForUpdate>{{1, {}}, {2, 50}, {3, {}}}));
}

// The handlers append to one string, which makes the order between different events part of the
// check.
TEST_F(HoldingProviders, AGrantOfJobsIsToldInItsOrder) {
    auto& jobs = Join<JobMediator>();
    std::string heard;
    const auto note = [&](const char* what) {
        return [&heard, what](const ObtainedJob& job) {
            heard += Format("{0}{1} ", what, job.AfterJob.MasterJobId);
        };
    };
    jobs.NotifyPlayerObtainedJob += note("job");
    jobs.NotifyDebugPlayerJobLevelUp += note("up");
    jobs.NotifyDebugPlayerJobExpGain += note("exp");
    jobs.NotifyDeckUpdate += [&](const JobWithDeck& with) { heard += Format("deck{0} ", with.Job.Level); };
    jobs.NotifyPlayerObtainedJobLevelUpReward += [&](const auto&) { heard += "rewards "; };
    jobs.NotifyPlayerCurrentJobStatusUpdate +=
        [&](const auto&, const auto& limit) { heard += limit ? "status+limit " : "status "; };

    using enum ObtainedReason;
    const ObtainedJob same{JobAt(1, 4), JobAt(1, 4)}, risen{JobAt(2, 4), JobAt(2, 5)},
        risenAgain{JobAt(2, 5), JobAt(2, 6)};
    // An unchanged job in a debug grant counts as a gain of exp, but as a level-up once a Levelup
    // set comes with it; the rewards are then told once, right after the first level-up. New jobs
    // are told before those already held. The deck is paired with the first entry for its job,
    // which gives level 5 and not the later 6.
    const std::pair<std::vector<ObtainedItemSet>, const char*> cases[] = {
        {{{.ObtainedReason = BattleDrop, .ObtainedJobs = {same}}}, "job1 "},
        {{{.ObtainedReason = Levelup}}, "rewards status+limit "},
        {{{.ObtainedReason = Debug, .ObtainedJobs = {same}}}, "job1 exp1 "},
        {{{.ObtainedReason = Debug, .ObtainedJobs = {risen, same}}, {.ObtainedReason = Levelup}},
         "job2 job1 up2 rewards up1 status+limit "},
        {{{.ObtainedJobs = {risen, risenAgain},
           .ObtainedNewJobs = {{{}, JobAt(3, 1)}},
           .DeckResult = Deck{.MasterJobId = 2}}},
         "job3 job2 job2 deck5 status+limit "},
    };
    for (const auto& [sets, expected] : cases) {
        heard.clear();
        Grant(sets);
        EXPECT_EQ(heard, expected);
    }

    heard.clear();
    // A status from the server counts only for the player, and comes without a limit.
    for (const int64_t who : {Other, Me}) Send(game.Character->OnStatusUpdateNotification, who, 0, {}, {});
    EXPECT_EQ(heard, "status ");
}

// Rewards are listed by kind, weapons first, whatever their order in the set.
TEST_F(HoldingProviders, TheRewardsOfALevelComeKindByKind) {
    const Heard rewards(Join<JobMediator>().NotifyPlayerObtainedJobLevelUpReward);
    Grant({{.ObtainedReason = ObtainedReason::Levelup,
            .ObtainedArmors = {{Armor{.Level = 1}, {.MasterArmorId = 11, .Level = 2}}},
            .ObtainedFoods = {{Food{.Amount = 1}, {.MasterFoodId = 1, .Amount = 4}}},
            .ObtainedWeapons = {{.AfterWeapon = {.MasterWeaponId = 101}}},
            .ObtainedJobs = {{JobAt(1, 1), JobAt(1, 2)}, {JobAt(1, 2), JobAt(1, 3, 4)}},
            .ObtainedGuildCoin = {{10, 10}}}});
    std::vector<std::string> told;
    for (const auto& reward : rewards.at(0)) {
        told.push_back(Format("{0} {1} x{2}{3}{4}", reward.ItemCategory, reward.MasterId, reward.Amount,
                              reward.IsFirstObtained ? " new" : "", reward.IsItemLevelUp ? " up" : ""));
    }
    // Food shows the amount held afterwards, 4, and not the gain of 3. A lead slot is listed only
    // for the second job entry, which goes from 3 slots to 4. Coins that stay at 10 are still
    // listed, with an amount of 0.
    EXPECT_EQ(told, (std::vector<std::string>{"Weapon 101 x0 new", "Armor 11 x0 up", "Food 1 x4",
                                              "LeadDeckSlot 0 x1", "GuildCoin 0 x0"}));
}

TEST_F(HoldingProviders, EachTakesItsOwnSetOfAGrant) {
    // Reads the coins without checking for them, so a set that reaches a handler must have some;
    // null is written as 0.
    const auto coins = [](const ObtainedItemSet* set) {
        return set ? set->ObtainedGuildCoin->AfterGuildCoin : 0;
    };
    std::string heard;
    Join<QuestProgressMediator>().NotifyQuestRewardObtainItem +=
        [&](const auto& set) { heard += Format("quest {0}, ", coins(&set)); };
    Join<MissionRecordMediator>().NotifyMissionRewardObtainItem +=
        [&](const auto& set, const auto&) { heard += Format("mission {0}, ", coins(&set)); };
    Join<ShopMediator>().NotifyShopObtainedItem +=
        [&](const auto& set) { heard += Format("shop {0}, ", coins(&set)); };
    Join<GachaMediator>().NotifyGachaObtainedItem += [&](auto* draw, auto* omake, auto* appendix) {
        heard += Format("gacha {0} {1} {2}", coins(draw), coins(omake), coins(appendix));
    };
    using enum ObtainedReason;
    // A set with a reason that none of the four handle; it must add nothing to the string.
    Grant({{.ObtainedReason = LoginBonus}});
    std::vector<ObtainedItemSet> sets;
    for (const ObtainedReason reason : {QuestReward, QuestReward, MissionReward, MissionReward, Shop, Shop,
                                        Gacha, Gacha, RozizIvuvoGachaAppendix}) {
        // The size is read before the new set is added, so the coins number the sets from 1 and
        // tell which one was picked.
        sets.push_back({.ObtainedReason = reason, .ObtainedGuildCoin = {{0, std::ssize(sets) + 1}}});
    }
    Grant(sets);
    // Quests and missions take the first set of their reason, the shop and the gacha draw the
    // last. The gacha event combines the draw with the appendix in one call and passes null for
    // the omake that was not granted.
    EXPECT_EQ(heard, "quest 1, mission 3, shop 6, gacha 8 0 9");
}

TEST_F(HoldingProviders, MilestonesAreReportedOnceAndNotByAWorldThatHasGone) {
    masters->WeaponTable->items = {{.ID = 101, .Rarity = Rarity::Gold}};
    masters->OnLoaded();
    // Both services are created and given a step before any mediator joins, so that there is
    // something to report to.
    Create("Services")->Add<App::MobileServicesManager>()->InitCheck(true);
    Create("Ads")->Add<App::AdSdk>();
    Step();
    const Heard before(Join<WeaponBagMediator>().NotifyPlayerGetNewWeapons);
    // Ends the first set of mediators. The listener from before stays alive to show that it hears
    // nothing of the grant below.
    EndProviders();
    const Heard now(Join<WeaponBagMediator>().NotifyPlayerGetNewWeapons);

    Grant({{.ObtainedWeapons = {{.AfterWeapon = {.MasterWeaponId = 101}}}},
           {},
           {.ObtainedWeapons = {{.AfterWeapon = {.MasterWeaponId = NoSuchRow}}}}});
    // The two sets with weapons are heard and the empty one is not. Only one milestone is
    // recorded: the unknown weapon adds none, and the ended mediators do not report the gold one a
    // second time.
    EXPECT_EQ(before.size(), 0u);
    EXPECT_EQ(now.size(), 2u);
    EXPECT_EQ(App::MobileServices::Get().Events.size(), 1u);
}

TEST_F(HoldingProviders, QuestIdsAreCutTo32BitsAndOnlyTheFirstPriceIsOffered) {
    auto& quests = Join<QuestProgressMediator>();
    const Heard states(quests.NotifyQuestStateUpdate);
    // Only the low 32 bits of the quest id are kept, so 4294967296 + 5 arrives as 5.
    Send(game.Quest->OnQuestStateUpdateNotification, (int64_t(1) << 32) + 5, QuestState::Play);
    EXPECT_EQ(states.at(0), std::tuple(5, QuestState::Play));

    // The handler echoes the price as the count, with -1 for no price, so the answer shows what
    // was sent. Of two prices the first goes out; an empty list still sends the request, without a
    // price.
    game.Quest->SendQuestContinueRequest.Handler = [](auto&, const auto& price, auto&, int32_t& count,
                                                      auto&) { count = price ? int32_t(price->Amount) : -1; };
    using Prices = std::vector<QuestContinueResource>;
    EXPECT_EQ(AnswerTo(quests.RequestQuestContinue, Prices{{.Amount = 1}, {.Amount = 2}}).Value(), 1);
    EXPECT_EQ(AnswerTo(quests.RequestQuestContinue, Prices()).Value(), -1);
}
