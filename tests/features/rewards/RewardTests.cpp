/*
 * Checks how obtained items become a sorted list of rewards, which gauges and unlocks follow from
 * them, and how windows and cards present them. Most of it rests on pairs of a state before and
 * after, from which the code tells what is new, what grew and what was lost. The tests on lists
 * and levels call the functions directly. Those on windows hand over an order of item sets, follow
 * the cards by waits and take a value in exit as the window's end.
 */
#include "features/rewards/CoRewardEffect.h"
#include "features/rewards/RewardCardView.h"
#include "features/rewards/UniversalRewardEffect.h"
#include "tests/ui/cards/CardTest.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"
#include "ui/widgets/UIPreloadResources.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using Types::ItemCategory;

// Builds a weapon's change from one level to another. A before of 0 leaves BeforeWeapon unset,
// which marks the weapon as new.
Types::ObtainedWeapon Weapon(int64_t id, int64_t before, int64_t after) {
    Types::ObtainedWeapon obtained{.AfterWeapon = {.MasterWeaponId = id, .Level = after}};
    if (before) obtained.BeforeWeapon = Types::Weapon{.MasterWeaponId = id, .Level = before};
    return obtained;
}

class Rewards : public CardTest {
  protected:
    // The resources may still be loading after the call, so the constructor waits for them before
    // a test body builds a window or card.
    Rewards() {
        UIPreloadResources::Initialize();
        WaitUntil(&UIPreloadResources::IsLoaded, "the shared resources");
    }
};

TEST_F(Rewards, WhatIsNewComesLastAndTheRarestFirstWithoutWhatIsUnknown) {
    const Types::Job job{.MasterJobId = 2, .Level = 1},
        grown{.MasterJobId = 2, .Level = 1, .ExperiencePoint = 3};
    std::vector<Types::ObtainedJob> exps;
    // Eight entries go in and six come out: weapon 99999 is unknown, and the second pair of jobs
    // is the same before and after.
    const auto items = RewardItemUtility::CreateRewardItems(
        {.ObtainedFoods = {{.AfterFood = {.MasterFoodId = 1, .Amount = 2}}},
         .ObtainedWeapons = {Weapon(101, 1, 1), Weapon(99999, 0, 1), Weapon(103, 1, 2)},
         .ObtainedJobs = {{job, grown}, {job, job}},
         .ObtainedNewJobs = {{job, job}},
         .ObtainedGuildCoin = Types::ObtainedGuildCoin{0, 5}},
        &exps);
    std::vector<ItemCategory> order;
    for (const RewardItem& item : items) order.push_back(item.ItemCategory);
    using enum ItemCategory;
    // Ends the test on a mismatch, since the lines below index into the list.
    ASSERT_EQ(order, (std::vector{GuildCoin, ItemCategory::Weapon, ItemCategory::Weapon, Exp, Job, Food}));
    EXPECT_EQ(items[1].As<Types::ObtainedWeapon>()->AfterWeapon.MasterWeaponId, 103);
    EXPECT_EQ(items[4].Priority, 0x1D702);
    // Just the pair whose experience rose to 3 is reported as grown.
    EXPECT_EQ(exps.size(), 1u);
}

TEST(RewardGauge, RunsThroughEveryLevelThatRequiresExperience) {
    using Runs = std::vector<ExperienceGaugeAnimation::Run>;
    const auto required = [](int32_t level) { return int64_t(level < 4 ? 100 : 0); };
    // The arguments are the levels before and after, then the experience before and after. From
    // level 1 with 50 of 100 to level 3 with 25 the gauge runs from .5 to 1, from 0 to 1 and from
    // 0 to .25.
    EXPECT_EQ((ExperienceGaugeAnimation{1, 3, 50, 25, required}.Runs()),
              (Runs{{1, .5f, 1}, {2, 0, 1}, {3, 0, .25f}}));
    // Going from 3 to 5 gives a single run, as level 4 requires 0 and has no gauge to fill.
    EXPECT_EQ((ExperienceGaugeAnimation{3, 5, 0, 0, required}.Runs()), (Runs{{3, 0, 1}}));
}

TEST_F(Rewards, OnlyTheLevelsThatWereGainedUnlockAnything) {
    const auto armor = [](int64_t before, int64_t after) {
        return CoRewardEffect::CheckStatus(
            {0, ItemCategory::Armor, Types::ObtainedArmor{Types::Armor{31, before}, {31, after}}});
    };
    EXPECT_NE(CoRewardEffect::CheckStatus({0, ItemCategory::Weapon, Weapon(101, 0, 1)}).StatusUp, 0);
    EXPECT_EQ(CoRewardEffect::CheckStatus({0, ItemCategory::Weapon, Weapon(101, 1, 1)}).StatusUp, 0);
    // From 0 to 3 the levels 1, 2 and 3 are gained, from 1 to 3 just 2 and 3. The passive comes in
    // the first case alone, so it belongs to level 1.
    EXPECT_EQ(armor(0, 3).AvatarPassives.at(0).MasterJobIds, (std::vector<int64_t>{2, 3}));
    EXPECT_TRUE(armor(1, 3).AvatarPassives.empty());
}

TEST_F(Rewards, AWindowRevealsCardByCardUntilItIsSkipped) {
    OpenByKey(UniversalRewardEffectsOrder::WindowKey,
              UniversalRewardEffectsOrder{
                  {.ObtainedWeapons = {Weapon(103, 1, 3), Weapon(101, 1, 1), Weapon(102, 0, 1)},
                   .ObtainedGuildCoin = Types::ObtainedGuildCoin{100, 600}}});
    // 100 coins before and 600 after are shown as the 500 gained.
    WaitFor("ギルドコイン ×500");
    EXPECT_FALSE(Shows("ExpBar") || Shows("NewBadgeObject"));
    // Back moves on to the next card here instead of closing the window.
    Back();
    WaitFor("Lv.1", 1.2);
    WaitFor("Lv.3");
    WaitFor("TextText");
    Tap("スキップ");
    // The check inside the condition runs at each poll: weapon 102 is new, yet its badge must not
    // flash up after the skip.
    WaitUntil(
        [&] {
            EXPECT_FALSE(Shows("NewBadgeObject"));
            return exit.has_value();
        },
        "the window's end", 2);
}

TEST_F(Rewards, OnlyARecipeThatCanGrowNoMoreCountsAsLost) {
    const auto again = [](int64_t id, int64_t before, int64_t after) {
        return Types::ObtainedFoodRecipe{Types::FoodRecipe{.MasterFoodRecipeId = id, .Level = before},
                                         {.MasterFoodRecipeId = id, .Level = after}};
    };
    const int32_t golden = 9, common = 1;
    OpenByKey(
        UniversalRewardEffectsOrder::WindowKey,
        UniversalRewardEffectsOrder{{.ObtainedFoodRecipes = {again(golden, 1, 2), again(common, 5, 5)}}});
    WaitFor(UiCommonText::Reference(10061004));
    Back();
    // The common recipe goes from 5 to 5 and is reported as lost, with its name and the amount 1.
    // The golden one grew from 1 to 2.
    const std::string name = UiItem::ToName(ItemCategory::FoodRecipe, common);
    WaitFor(UiCommonText::Format(10061002, UiCommonText::Format(10063008, name), 1));
}

TEST_F(Rewards, ARevealStaysUntilItHasToldAllThatWasUnlocked) {
    OpenByKey(UniversalRewardEffectsOrder::WindowKey,
              UniversalRewardEffectsOrder{{.ObtainedArmors = {{{}, {31, 3}}}}});
    WaitFor("PassiveNameText");
    WaitFor("ReasonText", 10);
    WaitUntilGone("ReasonText");
    // No tap is made in this test, so the window has to tell the passive and its reason and then
    // close by itself.
    WaitUntil([&] { return exit.has_value(); }, "the window's end", 2);
}

TEST_F(Rewards, ACardShowsItsLatestItemAndHandsItOnAtATapOrAHold) {
    auto& card = *Make("ui/cards/RewardCard", &Show(R"({"fill": 0})")).Get<RewardCardView>();
    std::vector<ItemCategory> clicked, pressed;
    card.OnClick += [&](const std::shared_ptr<ItemModel>& item) { clicked.push_back(item->ItemCategory()); };
    card.OnPress += [&](const std::shared_ptr<ItemModel>& item) { pressed.push_back(item->ItemCategory()); };

    // Four setups are started without waiting for one another, and the coins must win. The first
    // weapon is overtaken and leaves no new mark, while the unknown weapon and the tool must not
    // replace the coins.
    card.Start(card.SetupReward(ItemCategory::Weapon, 101, 1, true));
    card.Start(card.SetupReward(ItemCategory::GuildCoin, -1, 5'000'000'000));
    card.Start(card.SetupReward(ItemCategory::Weapon, 99999, 1));
    card.Start(card.SetupReward(ItemCategory::CollectTool, 1, 1));
    WaitFor("5000000000");
    EXPECT_FALSE(Shows("NewMarkImage"));
    Tap("Background");
    // Waits as long as the hold below lasts, so that a tap which also counted as a press would
    // show up.
    Wait(1.2);
    EXPECT_EQ(clicked, std::vector{ItemCategory::GuildCoin});
    EXPECT_TRUE(pressed.empty());

    Finish(card.SetupReward(RewardItem{0, ItemCategory::Weapon, Weapon(101, 0, 1)}));
    EXPECT_TRUE(Shows("NewMarkImage") && !Shows("LevelUpImage"));
    Hold("Background", 1.2);
    EXPECT_EQ(pressed, std::vector{ItemCategory::Weapon});

    Finish(card.SetupReward(ItemCategory::SubDeckSlot, -1, 1));
    // An added slot is shown with a plus and takes no taps.
    EXPECT_TRUE(Shows("+1") && !card.Interactable());
}

}

}
