/*
 * Checks how items are described, from the pure text and grouping functions up to the windows that
 * show them. The grouping cases use a small table made by hand, while the windows take their rows
 * from the master data. The popup's fixture puts an item on a component, opens the window for it
 * and keeps track of whether it has ended. Its tests give items on the servers and then compare
 * what an owner, a non-owner and a player with a failed or late list get to see.
 */
#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/AvatarPassiveList.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionUtility.h"
#include "features/items/details/EllipsisText.h"
#include "server/Stage.h"
#include "tests/TestGame.h"
#include "tests/ui/cards/CardTest.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/windows/SoloWindowView.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

namespace {

namespace Words = DescriptionTextReference;
using Category = Types::ItemCategory;

// Each case flattens the groups into one string, so that their order, counts, kind of change, next
// level and jobs are all compared at once.
TEST(Descriptions, AvatarPassivesAreGroupedByWhatBecomesOfThem) {
    constexpr int32_t A = 1, B = 2, C = 3, Unknown = 9;
    Data::AvatarPassiveTable table;
    table.avatarPassiveDuplicateRecordsRecords = {{A, "A", ""}, {B, "B", ""}, {C, "C", ""}};
    // An entry holds a level, a job and that job's passives with their counts. Unknown has no
    // record among the duplicates, and it must drop out of the groups without disturbing A beside
    // it.
    table.avatarPassiveRecords = {{1,
                                   "Set",
                                   {
                                       {2, 1, {{A, 1}, {Unknown, 1}}},
                                       {2, 2, {{A, 1}}},
                                       {4, 1, {{A, 2}}},
                                       {4, 2, {{A, 1}, {B, 1}}},
                                       {6, 1, {{C, 1}}},
                                       {6, 2, {{A, 1}, {B, 1}, {C, 1}}},
                                   }}};
    // From level 2 to 4, job 1 goes from A1 to A2, which is a Strengthen, while job 2 keeps A1 and
    // gets B1, which is an Add. At level 5 job 1 is about to lose A for C, a Change. At level 6
    // nothing follows, and C1 is shared by both jobs.
    const std::pair<int32_t, std::string> cases[] = {
        {1, "(A1 Add@2 12) "},
        {2, "A1 Strengthen@4 1, (A1 @4 2) B1 Add@4 2, "},
        // Beside a change, what is added goes unmentioned.
        {5, "A2 Change@6 1, (A1 @6 2) (B1 @6 2) "},
        {6, "C1 @6 12, A1 @6 2, B1 @6 2, "},
    };
    for (const auto& [level, expected] : cases) {
        std::string written;
        for (const BonusContentGroup& group : DescriptionUtility::GroupAvatarPassives(table, "Set", level)) {
            // The job numbers are written without a gap, so "12" means the jobs 1 and 2.
            std::string jobs;
            for (const int32_t job : group.JobIds) jobs += std::to_string(job);
            // Brackets mark the groups whose Released is false; the others end with a comma.
            written += Format(group.Released ? "{0}{1} {2}@{3} {4}, " : "({0}{1} {2}@{3} {4}) ",
                              group.DuplicateRecord->Name, group.DuplicateCount, group.LevelUpType,
                              group.NextLevel, jobs);
        }
        EXPECT_EQ(written, expected) << level;
    }
}

// Takes values on both sides of each border: 9999 is still written out, while 10000 becomes 9999+.
// Bonuses that are zero are left out of the text.
TEST_F(UiTest, DescriptionsChangeTheirWordsAtTheRightValues) {
    EXPECT_EQ(Words::AmountAtoB(9999, 10000), "9999 → 9999+");
    EXPECT_EQ(Words::CollectionBonusParameterDescription({.Attack = 5, .Critical = 2}),
              "攻撃力+5/クリティカル+2");
    EXPECT_EQ(Words::WeaponClass(Types::WeaponClass::None), Words::EmptyMark());
    // The same number serves as the size of the area and as the reach, so each row checks two
    // scales: 2 is the lowest step, 4 the middle and 5 the highest.
    const std::tuple<float, const char*, const char*> reaches[] = {
        {2, "範囲：小", "近距離"}, {4, "範囲：中", "中距離"}, {5, "範囲：大", "遠距離"}};
    for (const auto& [x, area, range] : reaches) {
        const Words::Skill skill{
            .AOE = {x, 0, 0}, .Range = {x, 0, 0}, .Scope = Types::SkillTargetScope::Range};
        EXPECT_EQ(Words::SkillMainTarget(skill), area);
        EXPECT_EQ(Words::SkillRange(skill), range);
    }
    // Only a new highest limit counts. The limits 1, 1, 2, 1, 2, 3 rise at level 3 and at level 6;
    // the fall at level 4 and the return to 2 at level 5 are passed over.
    const auto rises =
        DescriptionUtility::DistinctWeaponDuplicateLimit({{1, 1}, {2, 1}, {3, 2}, {4, 1}, {5, 2}, {6, 3}});
    ASSERT_EQ(rises.size(), 2u);
    EXPECT_EQ(rises[1].Level, 6);
}

TEST_F(CardTest, AWeaponIsSecretUntilItIsOwnedAndComparesWithAnother) {
    // Without a level the model gets no WeaponInfo, and that is what makes the weapon count as not
    // owned. The record is built anyway, but then goes unused.
    const auto weapon = [](int32_t id, std::optional<int64_t> level) {
        const auto card = Cards().GetWeaponCardModel(id);
        const Types::Weapon record{.MasterWeaponId = id, .Level = level.value_or(0)};
        return std::make_shared<WeaponItemModel>(
            card, level ? std::make_shared<World::WeaponInfo>(card->WeaponStatus, record) : nullptr);
    };
    // The first weapon is the one described and the second the one it is compared with. As the
    // first isn't owned, neither its element nor a comparison may appear.
    OpenByKey("WeaponDescriptionUI", WeaponOrder{weapon(103, {}), weapon(101, 1)});
    EXPECT_TRUE(Fingers::Shows("まだ持っていません"));
    EXPECT_FALSE(Fingers::Shows("火属性"));
    EXPECT_FALSE(Fingers::Shows("Up"));
    Fingers::Tap("CloseButton");
    // The first window has to end before the same one is opened again, or the checks could find
    // its parts.
    Fingers::WaitUntil([&] { return exit.has_value(); }, "the window's end");

    OpenByKey("WeaponDescriptionUI", WeaponOrder{weapon(103, 10), weapon(101, 1)});
    EXPECT_TRUE(Fingers::Shows("Up"));
    EXPECT_TRUE(Fingers::Shows("ExpMaxLabel"));
    EXPECT_FALSE(Fingers::WaitFor("BuildupButton").Get<UIButton>()->IsInteractable());

    // A text that is cut can be read whole.
    std::string story;
    // Twelve times seven characters make 84, more than the skill's field shows. The search for the
    // whole text therefore fails until the full view is opened.
    for (int i = 0; i < 12; ++i) story += "むかしむかし、";
    Fingers::WaitFor("NormalSkill").GetBelow<TextElement>()->SetText(story);
    EXPECT_FALSE(Fingers::Shows(story));
    Fingers::Tap("AllTextButton");
    Fingers::WaitFor(story);
}

// The list points into the table's own rows, which needs at least two of them. With something to
// list, the text for an empty list must stay hidden.
TEST_F(CardTest, TheWindowOfAvatarPassivesListsThem) {
    const auto& passives = Data::Master().ExcelPassiveTable->items;
    Open("ui/items/AvatarPassive", AvatarPassiveList{&passives[0], &passives[1]},
         "OpenAvatarPassiveDescriptionTransition");
    EXPECT_TRUE(Fingers::Shows(passives[1].Description));
    EXPECT_FALSE(Fingers::Shows("NoneText"));
}

// The popup asks its opener for the item through this interface. The item must therefore be set
// before the window opens.
struct Shelf final : Component, IItemDetailPopupLookup {
    std::shared_ptr<ItemModel> GetItemModel() override { return Item; }
    std::shared_ptr<ItemModel> Item;
};

class ItemPopup : public TestGame {
  protected:
    void Describe(Category category, int32_t masterId) {
        Shelf& shelf = *Create("Shelf")->Add<Shelf>();
        shelf.Item = ItemModel::Create(category, masterId, 1);
        // Set before the window opens, because an item without a window may end the popup during
        // Open. Setting it afterwards would overwrite that end.
        _isOpen = true;
        SoloWindowView::Instantiate(
            Door{.window = "ui/common/ItemPopup", .in = "OpenItemDetailPopupTransition", .useBlocker = false})
            ->Open(true, &shelf, {}, [this](const WindowExit&) { _isOpen = false; });
        Settle();
    }
    // Waits until no blocker takes the touches, since a tap made during a transition would be
    // lost.
    void Settle() {
        HurryUntil([] { return !TouchBlocker::IsBlocking(); }, "free touches");
    }
    // Settles on both sides: the first wait lets Back reach the window, the second lets the
    // closing finish before the next step.
    void Back() {
        Settle();
        Fingers::Back();
        Settle();
    }
    void ExpectClosed() {
        HurryUntil([this] { return !_isOpen; }, "the popup's end", 3);
    }

  private:
    bool _isOpen = false;
};

// Looks at the recipe before anything is given, then gives the items and goes through the kinds.
// The order matters, as the same recipe must be unknown at first and described with its mastery
// later.
TEST_F(ItemPopup, EveryKindOpensItsWindowWithWhatThePlayerOwns) {
    Enter();
    const int64_t me = App::AccountAgent::CurrentCharacterId();
    // He has flour, but can't make it yet.
    Describe(Category::FoodRecipe, 101);
    EXPECT_TRUE(Fingers::Shows("レシピをまだ持っていません"));
    Back();
    ExpectClosed();

    for (const auto& [category, id, amount] : {std::tuple{Category::Weapon, 1202, 1},
                                               {Category::Armor, 31, 1},
                                               {Category::FoodRecipe, 101, 1},
                                               {Category::FoodMaterial, 16, 37}})
        servers->Stage.Give(me, category, id, amount);
    // Leaves the client a moment to hear of the gifts before the next popup asks for them.
    Pass(0.3);

    // Its price in the hands of a swordsman is the deck editor's affair.
    Describe(Category::Weapon, 101);
    EXPECT_TRUE(Fingers::Shows("EpCost/2"));
    Back();
    ExpectClosed();

    Describe(Category::Weapon, 1202);
    EXPECT_TRUE(Fingers::Shows("ExpGauge"));
    EXPECT_FALSE(Fingers::Shows("BuildupButton"));
    Fingers::Tap("FatalSkillButton");
    Fingers::WaitFor("スキルの効果");
    Back();
    // Scrolls the window, so that the button for the bonus comes within reach.
    Fingers::Drag({540, 500}, {540, 1500});
    Pass(1);
    Fingers::Tap("BonusDescriptionButton");
    Fingers::WaitFor("Lv.1のボーナス");
    // The first Back closes the bonus, the second the popup below it.
    Back();
    Back();
    ExpectClosed();

    // The third value is a text or the name of a part that must be on the screen. The 37 is the
    // amount given above; the accessory and recipe 10 were not given.
    const std::tuple<Category, int32_t, const char*> cases[] = {
        {Category::Armor, 31, "ExpGauge"},
        {Category::Accessory, 7, "まだ持っていません"},
        {Category::Relic, 103, "レリック"},
        {Category::Food, 2, "エリアごと"},
        {Category::FoodMaterial, 16, "37"},
        // Its id is not that of its product.
        {Category::FoodRecipe, 101, "熟練度"},
        {Category::FoodRecipe, 10, "レシピをまだ持っていません"},
        {Category::GuildCoin, -1, "TextHaveAmount"},
    };
    for (const auto& [category, id, shown] : cases) {
        Describe(category, id);
        EXPECT_TRUE(Fingers::Shows(shown)) << NameOf(category) << id;
        Back();
        ExpectClosed();
    }

    // What has no window leaves the player where they were.
    for (const Category category : {Category::SubDeckSlot, Category::RozizIvuvo}) {
        Describe(category, -1);
        ExpectClosed();
    }
}

// Tells apart what is not owned and what is not known yet. While a list fails or is late, the
// popup must show a dash and must not claim that the player lacks the item.
TEST_F(ItemPopup, WhatThePlayerHasOfARewardIsADashUntilItIsKnown) {
    Enter();
    const int64_t me = App::AccountAgent::CurrentCharacterId();
    servers->Stage.Give(me, Category::Armor, 31, 1);
    servers->Stage.Give(me, Category::FoodMaterial, 16, 37);
    // The material's case disturbs the list of recipes, not of materials: its amount has to wait
    // for that list as well.
    const struct {
        Category category;
        int32_t id;
        const char *bag, *unknown, *known;
    } cases[] = {{Category::Weapon, 101, "/character/weapon/list", "LevelRoot/―", "LevelRoot/1"},
                 {Category::Armor, 31, "/character/armor/list", "LevelRoot/―", "LevelRoot/1"},
                 {Category::FoodMaterial, 16, "/character/food_recipe/list", "Have/―", "Have/37"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.bag);
        // The leading blank belongs to the order, which is joined as "/character/armor/list late
        // 12".
        for (const char* trouble : {" error 1", " late 12"}) {
            servers->Tell(std::string(c.bag) + trouble);
            Describe(c.category, c.id);
            EXPECT_TRUE(Fingers::Shows(c.unknown)) << trouble;
            EXPECT_FALSE(Fingers::Shows("まだ持っていません")) << trouble;
            // Compared as a string_view, because two plain pointers would be compared by address.
            // Only the late list brings the known value in the end; after an error there is
            // nothing to wait for.
            if (trouble == std::string_view(" late 12")) Fingers::WaitFor(c.known, 12);
            Back();
            ExpectClosed();
            // The trouble must be lifted before the next one, or it would still be in force then.
            servers->Forget();
        }
    }
}

}

}
