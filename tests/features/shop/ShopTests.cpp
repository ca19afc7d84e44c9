/*
 * Checks what the shops say and do when something is bought, from the arithmetic of waste up to
 * whole visits. The plain tests work out how much of a purchase is of use and turn the resulting
 * statuses into texts and into the permission to buy. The Shopping tests meet the same rules on
 * the screens, with a test server whose stock, schedules and answers can be changed. What a shop
 * shall show is set up before it is opened, and what shall lead to a refusal is changed while the
 * client still shows the old state.
 */
#include "features/shop/Histories.h"
#include "features/shop/OfferBanner.h"
#include "features/shop/ShopContentModel.h"
#include "features/shop/TownEntries.h"
#include "tests/features/shop/ShoppingTest.h"
#include "tests/ui/UiTest.h"
#include "tools/fingers/OpenContent.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using Types::ItemCategory;
using enum SetElementStatus;
using Calculator = ShopContentStatusCalculator;

TEST(ShopWaste, UnitsAreOfUseUntilTheLastLevel) {
    using Levels = std::vector<Data::ItemGrowthParameter>;
    // Each pair is a level and the experience it takes to the next one, and a 0 marks the last
    // level. The list withoutEnd lacks such an entry.
    const Levels three{{1, 10}, {2, 20}, {3, 0}}, one{{1, 0}}, withoutEnd{{1, 10}, {2, 20}};
    const struct {
        const char* what;
        Levels levels;
        int32_t level, experience, perUnit, amount;
        SetElementStatus status;
    } cases[] = {{"the item itself", one, 0, 0, 10, 1, Available},
                 {"more of what can't grow", one, 0, 0, 10, 3, SomeLostCollectionBonusLevel},
                 {"at its last level", three, 3, 0, 10, 1, ReachedCollectionBonusLevel},
                 {"there with the second", three, 2, 0, 10, 3, SomeLostCollectionBonusLevel},
                 {"there with the third", three, 1, 0, 10, 3, Available},
                 {"experience counts", three, 2, 10, 10, 2, SomeLostCollectionBonusLevel},
                 {"a level for each unit at most", three, 1, 0, 500, 2, Available},
                 {"units that bring nothing", three, 1, 0, 0, 99, Available},
                 {"no levels", {}, 1, 0, 10, 1, ReachedCollectionBonusLevel},
                 {"a level that is not listed", three, 7, 0, 10, 1, ReachedCollectionBonusLevel},
                 {"levels without a last one", withoutEnd, 1, 0, 10, 9, SomeLostCollectionBonusLevel}};
    for (const auto& c : cases) {
        // Level 2 takes 20, so at 10 a unit two of three units are useful and the third is lost.
        // From level 1 it takes 10 + 20 = 30, and all three count. A unit raises one level at
        // most, so two units of 500 are both useful.
        const auto growth = Calculator::CalcExp(c.level, c.experience, c.levels, c.perUnit, c.amount);
        // The useful count is set against the amount: all of it means available, a part means that
        // some is lost, and none means that the last level is reached.
        EXPECT_EQ(Calculator::CollectionBonusLevelStatus(growth.UsefulCount, c.amount), c.status) << c.what;
    }
}

TEST(ShopWaste, WhatIsCountedFitsUpToItsMaximum) {
    // 97 + 2 just fits into 99, 98 + 2 loses one, and at 99 nothing more fits.
    EXPECT_EQ(Calculator::ReachedPossessionItem(97, 2, 99), Available);
    EXPECT_EQ(Calculator::ReachedPossessionItem(98, 2, 99), SomeLostPossessionItem);
    EXPECT_EQ(Calculator::ReachedPossessionItem(99, 1, 99), ReachedPossessionItem);
}

TEST(TownEntry, TheLastChapterThatThePlayerHasDecides) {
    const MenuEntry::MentionParam table[] = {{1, 5}, {2, 0}, {3, 7}};
    const Types::QuestGroupSummary first{.MasterQuestGroupId = 1}, second{.MasterQuestGroupId = 2},
        other{.MasterQuestGroupId = 9};
    // The order of the table counts, not that of the chapters: chapter 2 is named first and still
    // gives its index 1.
    EXPECT_EQ(MenuEntry::ProgressIndex(table, std::vector{second, first}), 1u);
    // 0 is also the answer for a chapter that is not in the table and for an empty table, so it
    // does not prove that an entry exists.
    EXPECT_EQ(MenuEntry::ProgressIndex(table, std::vector{other}), 0u);
    EXPECT_EQ(MenuEntry::ProgressIndex({}, std::vector{first}), 0u);
}

class ShopWords : public UiTest {};

TEST_F(ShopWords, AWareSaysWhyItCannotBeBoughtAndWhatWouldBeLost) {
    const std::string levels = "コレクションレベルが最大になるため、一部が無駄になります。",
                      items = "持ちきれない分は失われます。";
    const struct {
        // A limit of -1 or 0 sets no bound: 0 bought of 0 is not sold out, whereas 3 of 2 is.
        int64_t bought, limit;
        // A single status of some use keeps the ware buyable. If there is none, a shared reason is
        // named and different ones give a general refusal. An empty list cannot be bought either.
        std::vector<SetElementStatus> statuses;
        std::string unavailable, waste;
    } cases[] = {
        {5, -1, {Available}, "", ""},
        {3, 2, {Available}, "売り切れ", ""},
        {0, 0, {}, "これ以上持てません", ""},
        {0, 0, {ReachedCollectionBonusLevel}, "コレクション\nレベル最大", levels},
        {0, 0, {ReachedPossessionItem, ReachedCollectionBonusLevel}, "購入できません", levels + "\n" + items},
        {0, 0, {Available, ReachedPossessionItem}, "", items},
        {0, 0, {SomeLostCollectionBonusLevel, SomeLostCollectionBonusLevel}, "", levels}};
    for (const auto& c : cases) {
        const ShopContentModel model{{1, c.bought, c.limit, {}, {.Amount = 100}, {}}, c.statuses};
        EXPECT_EQ(model.UnavailableText(), c.unavailable);
        // A kind of waste is named once however many statuses share it, and levels come before
        // items whatever the order of the statuses.
        EXPECT_EQ(model.WasteText(), c.waste);
        // The price is 100, so having exactly 100 is enough and 99 is not.
        EXPECT_EQ(model.CanBuy(100), c.unavailable.empty());
        EXPECT_FALSE(model.CanBuy(99));
    }
}

TEST_F(ShopWords, TheHistoryHasARowForEachThingAndAHundredAtMost) {
    const Types::ShopReceipt set{
        3,
        7,
        {{ItemCategory::Ticket, 1, 1},
         {ItemCategory::Food, 1, 5, 3, Types::ItemLostReason::ReachPossessionLimit}}};
    // Sixty receipts with two things each would make 120 rows, and the list stops at 100.
    const std::vector<HistoryEntry> rows = ToHistory(std::vector(60, set));
    ASSERT_EQ(rows.size(), 100u);
    EXPECT_EQ(rows[0].Title, "武器ガチャチケット");
    EXPECT_EQ(rows[1].Title, "冒険者のサンドイッチ×5");
    EXPECT_EQ(rows[1].Comment,
              "ギルドの交換所\n（はじめての冒険セットより）\n持ちきれなかったため\n"
              "冒険者のサンドイッチ×3は受け取れませんでした");
    const Types::ShopReceipt unknown{99, 999, {{ItemCategory::Ticket, 3, 1}}};
    // A receipt whose shop and ware are not known still gets its row, titled by the item itself.
    EXPECT_EQ(ToHistory(std::vector{unknown}).at(0).Title, "復活の羽");
}

class Shopping : public ShoppingTest {};

TOUR(Shopping, WaresAreBoughtWithAWarningOfWasteAndStandInTheHistory) {
    Give(ItemCategory::RozizIvuvo, 0, 700);
    // Fills the bag with the food that belongs to the set, so that buying the set brings the
    // warning of waste.
    Give(ItemCategory::Food, 1, 99);
    // Takes the time limits off the wares, so that the tour does not depend on the date.
    for (Server::Menus::ShopContent& ware : servers->Menus.Shops[2].Contents) ware.Schedule.reset();
    servers->Stage.SendTo(player, 1, Types::GmclPosition{.X = 4});
    Pass(1);
    WaitForField();
    // Tried before the stage is cleared: the entry is sealed and answers with a notification
    // instead of opening.
    Tap("Lock");
    WaitFor("Notification");
    NotePicture("shop: sealed");
    servers->Stage.MarkAllCleared(player);
    Tap("ショップ");
    NotePicture("shops", 1.5);

    Tap("特別な店");
    Tap("ギルドの交換所");
    NotePicture("a shop", 1.5);
    Tap("はじめての冒険セット");
    WaitFor("Caution");
    NotePicture("shop: a set");
    LookIntoTheStore();
    Tap("購入する");
    Answer(210030011, "キャンセル");
    // A cancelled dialog must leave the ware as it was, so the same purchase is started again.
    Tap("購入する");
    ASSERT_EQ(NextDialog(), 210030011);
    NotePicture("shop: buy");
    const glm::vec2 buy = PlaceOf("Dialog/購入する");
    // Two taps on one spot must buy once: 700 - 100 = 600 and a single receipt, both checked
    // below.
    Tap(buy);
    Tap(buy);
    NotePicture("shop: the reveal", 1.5);
    WaitFor("スキップ");
    Back();
    Tap("スキップ");
    WaitFor("売り切れ");
    WaitFor("600");
    NotePicture("shop: sold out");
    Tap("はじめての冒険セット");
    WaitFor("TextUnavailable");
    EXPECT_FALSE(Shows("あと0回"));
    NotePicture("shop: a set that is sold out", 1.5);
    BackSoon();

    // A relic has one level only.
    Give(ItemCategory::Accessory, 103, 1);
    Tap("一番星のかけら");
    WaitFor("TextUnavailable");
    NotePicture("shop: of no more use");
    Tap("くわしく見る");
    WaitFor("RelicDescription");
    NotePicture("shop: an item");
    BackSoon();
    // Taps the place of a button that cannot be pressed, and no dialog may follow.
    Tap(PlaceOf("購入する"));
    EXPECT_FALSE(HasDialogs());
    Tap("閉じる");
    BackSoon();
    Tap("購入履歴");
    WaitFor("武器ガチャチケット×3");
    NotePicture("shop: history");
    EXPECT_EQ(Kept().ShopReceipts.size(), 1u);
    BackSoon();
    WaitUntilGone("武器ガチャチケット×3");
    EXPECT_TRUE(Shows("ギルドの交換所")) << "the tab is kept";
    BackSoon();
    WaitUntilGone("購入履歴");
    EXPECT_FALSE(Shows("Return")) << "no back button is left over the field";
}

TEST_F(Shopping, OfASetThatIsBoughtEachPieceIsHeld) {
    servers->Stage.MarkAllCleared(player);
    Give(ItemCategory::GuildCoin, 0, 2000);
    Give(ItemCategory::Armor, 21, 1);
    OpenContent("Shop");
    Tap("よろず屋メイファ");
    Tap("防具");
    Tap("騎士の防具セット");
    EXPECT_NO_THROW(PlaceOf("Showcase/所持"));
    // The index counts from 0, so 1 asks for a second mark, which must not exist yet.
    EXPECT_ANY_THROW(PlaceOf("Showcase/所持", 1)) << "only the coat";
    NotePicture("shop: a set");
    Tap("購入する");
    // The dialog is the plain one, not the 210030011 of a wasteful purchase, although the coat is
    // owned already.
    Answer(210030010, "Dialog/購入する");
    Tap("スキップ");
    WaitUntilGone("スキップ");
    Pass(2);
    EXPECT_NO_THROW(PlaceOf("所持", 4)) << "the set and its four pieces";
}

TEST_F(Shopping, WhatTheBagsDoNotTellIsNeitherTooDearNorSoldAsAWaste) {
    servers->Stage.MarkAllCleared(player);
    servers->Tell("/ticket/list error 1\n/character/armor/list error 1");
    OpenContent("Shop");
    Tap("よろず屋メイファ");
    Tap("青のといし");
    WaitFor("Have/―");
    // An unknown amount is shown as a dash and must not be treated as zero, so the button stays
    // usable.
    EXPECT_TRUE(Need(WaitFor("購入する").GetAbove<UIButton>()).IsInteractable());
    BackSoon();
    WaitUntilGone("購入する");
    Tap("防具");
    Tap("騎士の上着");
    // Without the list of armor nobody can tell whether the purchase would be a waste, so the ware
    // does not open.
    WaitFor("読み込めませんでした");
    EXPECT_FALSE(Shows("購入する"));
    servers->Forget();
    // The tap asks again: with the trouble gone the same ware opens.
    Tap("騎士の上着");
    WaitFor("購入する");
}

TEST_F(Shopping, TheTabsOfAListThatIsLateHaveTheirNames) {
    servers->Stage.MarkAllCleared(player);
    servers->Tell("/shop/list late 12");
    OpenContent("Shop");
    WaitFor("読み込めませんでした", 12);
    Tap("特別な店");
    // The list arrives after the message, and the tab must then carry its name without the shops
    // being opened anew.
    WaitFor("ギルドの交換所");
}

TOUR(Shopping, ShopRefusalsAreToldAndSilenceLeadsOut) {
    servers->Stage.MarkAllCleared(player);
    // References to the server's own shops: a change made here is not yet known to the client,
    // which keeps what it has loaded.
    Server::Menus::Shop &meifa = servers->Menus.Shops[0], &toto = servers->Menus.Shops[1];
    toto.Schedule = {"2099-03-01", "2099-04-01"};
    meifa.Schedule = UntilMidnight();
    OpenContent("Shop");
    WaitFor("3/1（日） 0:00から");
    NotePicture("shops with schedules");
    Tap("トトの食材市場");
    Answer(210010010, "OK");

    Give(ItemCategory::Armor, 22, 1);
    Tap("よろず屋メイファ");
    NotePicture("a shop with tabs", 1.5);
    // The armor given above lies under another tab, so the first one must show no mark.
    EXPECT_FALSE(Shows("所持"));
    Tap("防具");
    WaitFor("所持");
    NotePicture("shop: what the player has");
    Tap("道具");
    Tap("Slot1/Reach");
    WaitFor("OtherDescription");
    NotePicture("shop: a currency");
    BackSoon();
    Tap("復活の羽");
    WaitFor("購入する");
    NotePicture("shop: a ware");
    PassADay();
    // The client was told the end earlier and refuses by it. Lifting it on the server lets the
    // shop be opened again further down.
    meifa.Schedule.reset();
    Tap("閉じる");
    Answer(210010010, "OK");
    WaitUntilGone("討伐チケット");

    // Goes as far as confirming the dialog. The server's answer is left to the caller, since it
    // differs from case to case.
    const auto buy = [&](const char* ware) {
        Tap(ware);
        Tap("購入する");
        Answer(210030010, "Dialog/購入する");
    };
    servers->Tell("/shop/content error 1");
    Tap("よろず屋メイファ");
    WaitFor("読み込めませんでした");
    BackSoon();
    servers->Troubles.Clear();
    Tap("よろず屋メイファ");
    WaitFor("復活の羽");
    // The contents change while the client shows the old ones, so the purchase is refused, and the
    // stopped ware can be seen afterwards.
    meifa.Contents.push_back({{.Stopped = true}, 2});
    buy("復活の羽");
    Answer(210021110, "OK");
    Tap("取り扱い停止中");
    Answer(210010030, "OK");

    // Now the whole shop stops, which has a refusal of its own and leads back to the list of
    // shops.
    meifa.Stopped = true;
    buy("討伐チケット");
    Answer(210021100, "OK");
    WaitFor("ただいま停止中");
    Tap("よろず屋メイファ");
    Answer(210010020, "OK");

    meifa.Stopped = false;
    servers->Tell("/shop error 1");
    Tap("購入履歴");
    // The purchases of this test were all refused, so there is nothing to list.
    WaitFor("買ったものは、まだありません");
    NotePicture("shop: an empty history");
    BackSoon();
    WaitFor("読み込めませんでした");
    // A failed load must not pass for an empty list.
    EXPECT_FALSE(Shows("表示できるショップがありません"));
    NotePicture("shops that could not be loaded");

    servers->Troubles.Clear();
    // The list and the shop still open under this trouble. It is the purchase that gets no answer
    // and ends in the time-out dialog.
    servers->Tell("Shop silent");
    BackSoon();
    OpenContent("Shop");
    Tap("よろず屋メイファ");
    buy("討伐チケット");
    EXPECT_EQ(NextDialog(), TimedOutDialogId);
}

}

}
