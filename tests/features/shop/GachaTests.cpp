/*
 * Checks drawing in a gacha, from its arithmetic up to whole visits. The plain tests cover rates,
 * refusal dialogs, weighted draws and the joining of several notifications into one order, and the
 * movie tests feed short or damaged files to the player. The Drawing tests walk through the
 * screens: they clear the stage, give the player something to pay with, set up the server and then
 * tap. Several of them alter the server while the client still shows the old state, so the order
 * of change and tap decides what a step tests.
 */
#include <set>

#include "assets/AssetSystem.h"
#include "features/shop/gacha/Gacha.h"
#include "features/shop/gacha/GachaEffectOrder.h"
#include "features/shop/gacha/GachaEffectSequence.h"
#include "features/shop/gacha/MoviePlayers.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "tests/features/shop/ShoppingTest.h"
#include "tests/platform/sound/MadeMedia.h"
#include "tests/ui/cards/CardTest.h"
#include "tests/whole/Tour.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using Types::ItemCategory;
using Types::ObtainedItemSet;
using Types::ObtainedReason;

TEST(GachaRates, AreRoundedHalfUp) {
    // Values are ten-thousandths: 1250 is 0.125 and becomes 0.13, 99999 is 9.9999 and carries over
    // to 10.00. More than four digits add nothing, so 1234 with five of them stays 0.1234.
    const std::tuple<int64_t, int32_t, const char*> cases[] = {
        {1234, 2, "0.12"},   {1250, 2, "0.13"}, {99999, 2, "10.00"},
        {7, 3, "0.001"},     {4, 3, "0.000"},   {0, 2, "0.00"},
        {1234, 5, "0.1234"}, {10000, 0, "1"},   {1'000'000, 4, "100.0000"}};
    for (const auto& [value, digits, text] : cases)
        EXPECT_EQ(Gacha::ProbabilityStr10000(value, digits), text);
}

TEST(GachaRefusal, HasADialogWhateverItsCode) {
    // The dialog number may contain the code, as with 1007, or be unlike it, as with 1100. An
    // arbitrary code such as 4711 still gets a dialog.
    for (const auto& [code, dialog] : {std::pair(1007, 150021007), {1100, 150010010}, {4711, 150021000}})
        EXPECT_EQ(Gacha::RefusalDialogId(Types::GachaResultCode(code)), dialog);
}

TEST(GachaLots, OnlyWhatHasWeightIsDrawn) {
    std::set<size_t> drawn;
    // The draw is random, so it takes many rounds to see both indexes. If the weights 1 and 3 mean
    // chances of 1/4 and 3/4, missing index 1 in 200 rounds is practically impossible.
    for (int i = 0; i < 200; ++i) drawn.insert(GachaEffectSequence::LotIndex(std::vector{0, 1, 0, 3}));
    EXPECT_EQ(drawn, (std::set<size_t>{1, 3}));
    // Without any weight the answer is index 0 and not a failure.
    EXPECT_EQ(GachaEffectSequence::LotIndex(std::vector{0, 0}), 0u);
}

TEST(GachaLots, MarkedFilesAreDrawnFromTheSpecialOnesOrLeftOut) {
    Data::GachaSpecialEffectTable special;
    // In the first entry "never" has weight 0, so "dragon" is the sole outcome. The second has two
    // weights but one name, and its weights pick index 1, for which there is no name.
    special.items = {{1001, {0, 1}, {"never", "dragon"}}, {2, {0, 1}, {"too few"}}};
    special.OnLoaded();
    std::vector<std::string> files(34, "plain");
    files[1] = files[33] = "1_001";
    files[2] = "7";
    files[3] = "2";
    // The mask 0b1110 marks files 1, 2 and 3. "1_001" finds entry 1001 and turns into "dragon";
    // "7" has no entry and "2" draws a missing name, so both are left out and 34 files become 32.
    // File 33 counts as marked too, because the mask repeats after 32 bits and 33 falls on bit 1.
    const auto movies = GachaEffectSequence::Playlist({1, {{1, files, 0b1110, ""}}}, {}, special).Movies;
    ASSERT_EQ(movies.size(), 32u);
    EXPECT_EQ(movies[1], "dragon");
    EXPECT_EQ(movies.back(), "dragon");
}

TEST(GachaGrant, KeepsItsSetsOverSeveralNotificationsAndListsWhatWasGained) {
    const ObtainedItemSet prize{.ObtainedReason = ObtainedReason::Gacha},
        bonus{.ObtainedReason = ObtainedReason::GachaOmake,
              .ObtainedGuildCoin = {{500, 500}},
              .ObtainedTickets = {
                  {Types::Ticket{.MasterTicketId = 2, .Amount = 1}, {.MasterTicketId = 2, .Amount = 4}}}};
    GachaEffectOrder order;
    order.Add(&prize, nullptr, nullptr);
    order.Add(nullptr, &bonus, nullptr);
    // The second call passes null for the draw, which must not erase what the first one brought.
    EXPECT_TRUE(order.ObtainedDraw);
    const auto items =
        GachaObtainedItem::ToGachaObtainedItemList(order.ObtainedAppendix, order.ObtainedOmake);
    // Coins of 500 before and 500 after are no gain and drop out. The ticket went from 1 to 4 and
    // is listed with 3.
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(std::tuple(items[0].Category, items[0].Id, items[0].Amount),
              std::tuple(ItemCategory::Ticket, 2, 3));
}

class GachaMovies : public CardTest {
  protected:
    using Finish = SequentialMoviePlayer::Finish;

    SequentialMoviePlayer::Movie Write(const std::string& name, const std::string& bytes) {
        const std::string path = Folders::Cache() + "/" + name;
        EXPECT_TRUE(Files::MakeFolder(Folders::Cache()) && Files::WriteAll(path, bytes));
        return {path, name};
    }
    SequentialMoviePlayer& player = Need(Make("ui/shop/gacha/MoviePart").GetBelow<SequentialMoviePlayer>());
};

TEST_F(GachaMovies, PlayBackToBackAndTellTheirEndOnce) {
    const auto movie = Write("grey.mp4", *Tests::MakeFilm(32, 64, {.Seconds = 0.4}));
    player.renderTextureSize = {16, 16};
    player.Setup({movie, movie}, 8);
    WaitUntil([&] { return player.IsPrepared(); }, "the movies");
    std::vector<Finish> ends;
    player.Play(1, [&](Finish end) { ends.push_back(end); });
    // Two films of 0.4 seconds last 0.8. After 0.6 the second is still running, after 1.2 both are
    // over.
    Wait(0.6);
    EXPECT_TRUE(ends.empty());
    Wait(0.6);
    // Stopping a player that has already finished must not report another end.
    player.Stop(true);
    EXPECT_EQ(ends, std::vector{Finish::Completed});
}

TEST_F(GachaMovies, AreGivenUpWhenDamagedOrMissing) {
    const auto damaged = Write("damaged.mp4", "no film");
    player.Setup({damaged}, 4);
    // A damaged file is tried repeatedly: right after the setup nothing has failed yet, and with a
    // limit of 4 the fourth error gives up.
    EXPECT_FALSE(player.IsFailedPrepare());
    WaitUntil([&] { return player.IsFailedPrepare(); }, "the fourth error");

    player.Setup({{"nowhere", "missing"}, damaged}, 8);
    // A missing file fails at once, without errors having to add up to the limit of 8.
    EXPECT_TRUE(player.IsFailedPrepare());
    Wait(0.2);
    EXPECT_TRUE(player.IsFailedPrepare()) << "a further error does not wrap the count";
}

class GachaPresentation : public CardTest {};

TOUR(GachaPresentation, ThePrizeIsShownWithoutItsMovies) {
    Make("ui/shop/gacha/EffectTest");
    Tap("Gacha Effect");
    WaitFor("Before");
    Back();
    WaitFor("星うちの弓");
    NotePicture("developer: a draw without films");
    Tap("閉じる");
    WaitUntilGone("星うちの弓");
}

TEST_F(GachaPresentation, ADrawWithoutAWeaponShowsWhatThereIs) {
    const ObtainedItemSet coins{.ObtainedReason = ObtainedReason::GachaOmake, .ObtainedGuildCoin = {{0, 70}}};
    // The order holds extra coins but no draw. The window must still show them and come to its
    // end.
    OpenByKey(GachaEffectOrder::WindowKey, GachaEffectOrder{.Id = 1, .ObtainedOmake = coins});
    WaitFor("ギルドコイン ×70");
    Tap("閉じる");
    WaitUntil([&] { return exit.has_value(); }, "its end");
}

class Drawing : public ShoppingTest {};

TEST_F(Drawing, ADamagedFilmIsLeftOutAndFetchedAnew) {
    // Other tests play the films of the common cache.
    Folders::SetCache(folder + "/cache");
    // Asked for after the cache folder was changed, because the path lies inside it.
    const std::string film = Foundation::AssetSystem::GetCachedAssetPath("films/gacha_calm.webm");
    const std::string whole =
        *Files::ReadAll(Folders::Content() + "-server/Android/" + film.substr(film.rfind('/') + 1));
    // Other bytes of the same length, so the size alone does not give the damage away.
    ASSERT_TRUE(Files::WriteAll(film, std::string(whole.size(), 'x')));
    servers->Stage.MarkAllCleared(player);
    Give(ItemCategory::RozizIvuvo, 0, 800);
    Tap("ガチャ");
    Tap("武器ガチャ");
    Tap("100で引く");
    WaitFor("閉じる", 20);
    // The draw has already been shown without the film. The file must in time equal the server's
    // copy again.
    WaitUntil([&] { return *Files::ReadAll(film) == whole; }, "the film");
}

TEST_F(Drawing, WhatBeginsAnewIsOfferedAgainWhileItsListIsOpen) {
    servers->Stage.MarkAllCleared(player);
    const auto goToTheEndOfTheRound = [&] {
        // Goes to 20 seconds before the end of the round. The end is read anew at each call, not
        // kept from the first.
        Platform::Clock::SetUtcMilliseconds(servers->Menus.Gachas[3].ScheduleRecord()->EndAt - 20'000);
        // Raised as if the game came back from the background, so that the client takes notice of
        // the changed clock.
        Platform::System::OnPause.Raise(false);
        Wait(1);
    };
    Give(ItemCategory::RozizIvuvo, 0, 150);
    Tap("ガチャ");
    WaitFor("竜の宝箱ガチャ");
    EXPECT_FALSE(Shows("あと")) << "only its first draw comes back, it doesn't end";
    Tap("竜の宝箱ガチャ");
    Tap("150で引く");
    WaitFor("閉じる", 20);
    Tap("閉じる");
    WaitFor("あと0回");
    goToTheEndOfTheRound();
    // The 30 seconds span the 20 that are left of the round. Nothing is tapped, so the open list
    // has to renew the offer itself.
    WaitFor("あと1回", 30);

    goToTheEndOfTheRound();
    Tap("StoreButton");
    WaitFor("PurchaseProduct/あと0分");
    WaitFor("PurchaseProduct/あと6日", 30);
    BackSoon();
    WaitUntilGone("PurchaseProduct");

    Server::Menus::Product& product = servers->Menus.Products[0];
    // Without rounds and with an end at midnight the product does not begin anew: once the day has
    // passed it must vanish from the open list.
    product.RoundDays = 0;
    product.Schedule = UntilMidnight();
    Tap("StoreButton");
    WaitFor("おまけ付きの商品");
    PassADay();
    WaitUntilGone("おまけ付きの商品");
    EXPECT_TRUE(Shows("販売終了"));
}

TEST_F(Drawing, AWeaponThatIsBuiltUpFromItsRevealHasGrown) {
    servers->Stage.MarkAllCleared(player);
    servers->Menus.Gachas[0].Lots = {{Types::Rarity::Rainbow, 500'000}};
    Give(ItemCategory::RozizIvuvo, 0, 100);
    Give(ItemCategory::ExperienceMaterial, 5, 1);
    Tap("ガチャ");
    Tap("武器ガチャ");
    Tap("100で引く");
    WaitFor("閉じる", 20);
    Tap("くわしく見る");
    Tap("WeaponDescription/BuildupButton");
    Tap("WeaponBuildup/BuildupButton");
    WaitFor("LvexpBefore/2", 20);
    Tap("WeaponBuildup/CloseButton");
    // Closing the build-up uncovers the description opened before it, which must show the grown
    // weapon and not its state at the draw.
    WaitFor("次の経験値でレベルアップ");
}

TEST_F(Drawing, AListThatIsLateIsShownWhenItComesAndWhatIsNotCountedYetCanBePaidWith) {
    servers->Stage.MarkAllCleared(player);
    // Two troubles in one text, one on each line: the list comes 12 seconds late, and the tickets
    // cannot be counted.
    servers->Tell("/gacha/list late 12\n/ticket/list error 1");
    Tap("ガチャ");
    WaitFor("読み込めませんでした", 12);
    // Late is not empty, so the list must not claim that there are no gachas.
    EXPECT_FALSE(Shows("表示できるガチャがありません"));
    Tap("武器ガチャ");
    WaitFor("所持数：―");
    // PlaceOf throws when it finds nothing, so the bare call checks that the draw is offered
    // although the count is unknown.
    PlaceOf("1で引く");
}

TEST_F(Drawing, ALateGachaOpensWithTheNextTap) {
    servers->Stage.MarkAllCleared(player);
    servers->Tell("/gacha/get late 12");
    Tap("ガチャ");
    Tap("武器ガチャ");
    WaitFor("読み込めませんでした", 12);
    // The second tap has to open the gacha within 4 seconds, well under the delay of 12.
    Tap("武器ガチャ");
    WaitFor("100で引く", 4);
}

TOUR(Drawing, ADrawIsShownAndPaidOnceAndRefusalsAndSilenceLeadOut) {
    servers->Stage.MarkAllCleared(player);
    Give(ItemCategory::RozizIvuvo, 0, 800);
    // A reference to the server's own list: changes below take effect there at once, while the
    // client keeps what it has loaded.
    std::vector<Server::Menus::Gacha>& gachas = servers->Menus.Gachas;
    // By the arithmetic of the rates 500'000 reads 50.0000%, the text that is tapped below, while
    // the rarity as a whole reads 100.0000%.
    gachas[3].Lots = {{Types::Rarity::Rainbow, 500'000}};
    servers->Menus.DrawEffects = {{Types::Rarity::Rainbow, 1}};
    Tap("ガチャ");
    NotePicture("gachas", 1.5);
    Tap("竜の宝箱ガチャ");
    WaitFor("竜の夢");
    NotePicture("a gacha");
    const glm::vec2 pickup = PlaceOf("Pickups");
    Drag(pickup, pickup - glm::vec2(300, 0), 0.07);
    WaitUntilGone("竜の夢");
    EXPECT_TRUE(Shows("星うちの弓"));

    LookIntoTheStore();
    Tap("提供割合");
    WaitFor("レインボー：100.0000%");
    NotePicture("gacha: rates");
    Tap("50.0000%");
    WaitFor("WeaponDescription");
    NotePicture("gacha: a weapon of the rates");
    BackSoon();
    BackSoon();

    // The places are noted while the buttons are visible, so that both can be tapped in one go.
    // Just the first draw may be paid: 800 - 150 = 650, which is checked after the reveal.
    const glm::vec2 sale = PlaceOf("150で引く"), plain = PlaceOf("500で引く");
    Tap(sale);
    Tap(plain);
    WaitFor("スキップ");
    NotePicture("gacha: the film");
    WaitFor("After", 20);
    WaitFor("閉じる");
    NotePicture("gacha: the reveal", 2);
    EXPECT_TRUE(Shows("さらに青のといし×1"));
    Tap("くわしく見る");
    WaitFor("WeaponDescription");
    BackSoon();
    Tap("閉じる");
    WaitFor("あと0回");
    NotePicture("gacha: an offer is used up");
    EXPECT_TRUE(Shows("650"));
    // Taps the spot of an offer that is used up: it must tell the reason and open no dialog.
    Tap(PlaceOf("150で引く"));
    WaitFor("引ける回数が残っていません");

    Tap("500で引く");
    // Kept as a place, since the later taps go there whether the button still stands or not.
    const glm::vec2 skip = PlaceOf("スキップ");
    Back();
    Tap(skip);
    WaitFor("さらにギルドコイン×300");
    Tap(skip);
    Wait(1.5);
    Tap("Reveal");
    WaitUntilGone("Reveal");
    // Of the 650 the second draw took 500, so 150 are left: the sale is used up and the plain draw
    // too dear. Neither tap may pay, which the two receipts below confirm.
    Tap(sale);
    Tap(plain);
    Tap(PlaceOf("500で引く"));
    WaitFor("竜晶石が足りません");
    NotePicture("gacha: too dear");
    BackSoon();
    Tap("ガチャ履歴");
    WaitFor("ギルドコイン+300");
    NotePicture("gacha: history");
    EXPECT_EQ(Kept().GachaReceipts.size(), 2u);
    EXPECT_FALSE(HasDialogs()) << "what is used up or too dear can't be pressed";
    BackSoon();

    Tap("武器ガチャ");
    WaitFor("100で引く");
    NotePicture("gacha: two ways to pay");
    // The client still offers the draw, so it is the server that refuses it, and the list then
    // marks the gacha as stopped.
    gachas[0].Stopped = true;
    gachas.pop_back();
    Tap("100で引く");
    Answer(150010010, "OK");
    WaitFor("ただいま停止中");
    NotePicture("gachas: one is stopped");

    // Removing the first entry moves the guild gacha to the front, so gachas[0] means another
    // gacha from here on.
    gachas.erase(gachas.begin());
    gachas[0].Schedule = UntilMidnight();
    servers->Tell("Gacha.HistoryList silent");
    Tap("ガチャ履歴");
    WaitFor("NotLoaded", 15);
    servers->Troubles.Clear();
    BackSoon();
    Tap("ギルドガチャ");
    WaitFor("300で引く");
    NotePicture("gacha: for coins");
    PassADay();
    // The server's limit is lifted before the tap, so the refusal rests on the end that the client
    // was told earlier. It also lets the gacha be opened again below.
    gachas[0].Schedule.reset();
    Tap("300で引く");
    Answer(150010020, "OK");
    WaitUntilGone("300で引く");

    servers->Tell("/gacha/get error 1");
    Tap("ギルドガチャ");
    WaitFor("読み込めませんでした");
    servers->Troubles.Clear();
    Tap("ギルドガチャ");
    // Told once the gacha is open: the draw itself stays without an answer and must end in the
    // time-out dialog.
    servers->Tell("Gacha silent");
    Tap("300で引く");
    EXPECT_EQ(NextDialog(), TimedOutDialogId);
}

}

}
