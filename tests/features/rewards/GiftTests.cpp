/*
 * Plays the login calendar, the gift box and the reward windows in a running game, and checks some
 * smaller conversions of data directly. The town tests steer the game by taps and waits and change
 * the test server's state beside it. What the login shall meet is set before Enter, while later
 * changes have to be noticed by the client. Rewards can also be raised straight on the mediator,
 * which goes past the server and needs a registered receiver.
 */
#include "account/PurchaseUtil.h"
#include "app/session/AccountAgent.h"
#include "features/rewards/RewardViewInfo.h"
#include "features/rewards/RewardViewModel.h"
#include "features/rewards/gifts/GiftHistory.h"
#include "features/rewards/gifts/LoginBonusModel.h"
#include "server/belongings/Character.h"
#include "tests/TestGame.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"
#include "world/mediators/menus/RewardViewMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using Types::ItemCategory;

class TownGifts : public TestGame {};

TOUR(TownGifts, TheDaysBonusIsShownOnceAndGiftsAreReceivedByTheirButton) {
    servers->GivesLoginBonuses = true;
    Enter();
    const int64_t player = App::AccountAgent::CurrentCharacterId();
    WaitFor("ようこそ、ルルカへ！");
    WaitFor("今日");
    EXPECT_TRUE(Shows("/01/01 00:00 ～"));
    NotePicture("login calendar");
    Back();
    WaitFor("ギルドコイン ×500");
    NotePicture("the day's reward");
    Tap("RewardEffect");
    WaitFor("あした");
    EXPECT_TRUE(Shows("GoDone"));
    NotePicture("login calendar, stamped");
    Tap("ViewCard", 5);
    WaitFor("WeaponDescription");
    Pass(1);
    NotePicture("a day's card", 0);
    Back();
    WaitUntilGone("WeaponDescription");
    Pass(1);
    Tap(glm::vec2(540, 60));
    WaitUntilGone("ようこそ、ルルカへ！");

    NotePicture("a gift waits");
    // The gift is still with the server here: showing the button has not received it, the tap
    // below does.
    EXPECT_EQ(servers->Stage.Of(player).Gifts.size(), 1u);
    Tap("プレゼント");
    WaitFor("ようこそ、港町ルルカへ！");
    WaitFor("竜晶石×300");
    Pass(1);
    NotePicture("gifts", 0);
    Back();
    WaitUntilGone("プレゼント履歴");
    EXPECT_FALSE(Shows("GiftButton"));

    // A purchase has brought another.
    auto& gifts = const_cast<Server::Character&>(servers->Stage.Of(player)).Gifts;
    gifts.push_back({"いつもありがとう", {ItemCategory::Food, 1, 2}});
    // The gift went straight into the server's character, so this callback is what makes the
    // client look for it.
    App::PurchaseUtil::GiftCheckCallBack();
    Tap("プレゼント");
    WaitFor("いつもありがとう");
    Pass(1);
    Back();

    // Leaving the town and coming back on the same day must not bring the calendar again.
    for (const int area : {2, 1}) {
        servers->Stage.SendTo(player, area);
        Pass(1);
        WaitForField();
    }
    Pass(1);
    EXPECT_FALSE(Shows("ログインボーナス"));

    // A new day begins while he stands in the town, which the game's clock learns within 30 seconds.
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 86'400'000);
    // The jump is 24 × 60 × 60 × 1000 ms, and 31 seconds outlast the 30 that the clock may take to
    // learn of it.
    Pass(31, 0.5);
    // Opens the menu, stays there for the given time and goes back. The calendar of the new day is
    // due by now and has to hold back meanwhile.
    const auto lookAtTheMenu = [this](double seconds) {
        Tap("MenuButton");
        WaitFor("WeaponDeckEditCard");
        Pass(seconds);
        EXPECT_FALSE(Shows("今日")) << "no calendar lies over a menu";
        Back();
    };
    lookAtTheMenu(0);
    lookAtTheMenu(3);
    WaitFor("今日");
}

TEST_F(TownGifts, AGiftThatCouldNotBeAskedForAtTheLoginShowsLater) {
    // Told before Enter, so that the login's own question about gifts already fails.
    servers->Tell("/gift/box/check error 1");
    Enter();
    Pass(3);
    EXPECT_FALSE(Shows("GiftButton"));
    servers->Forget();
    // Nothing is tapped here: the client has to ask again by itself within 20 seconds.
    WaitFor("GiftButton", 20);
}

TEST_F(TownGifts, TwoGrantsAtOnceAreShownAndHiddenInTheirOrder) {
    Enter();
    World::Receiver<World::RewardViewMediator> receiver;
    // Ends the test on failure, because the next line dereferences the receiver.
    ASSERT_TRUE(receiver.Register());
    auto& view = const_cast<World::RewardViewMediator&>(*receiver.operator->());
    std::vector<World::RewardViewInfoPtr> shown, hidden;
    view.NotifyHideReward = [&](const World::RewardViewInfoPtr& info) { hidden.push_back(info); };
    // Both rewards are raised before either is closed, so the second has to wait for its turn.
    for (const int64_t coins : {70, 80}) {
        shown.push_back(std::make_shared<World::RewardViewInfo>(
            RewardItemUtility::CreateRewardItems({.ObtainedGuildCoin = {{0, coins}}})));
        view.NotifyShowReward.Raise(shown.back());
    }

    // A reward has two stages, the reveal and then the result with its close button. The second
    // reveal may come once the first result is closed.
    for (const char* reveal : {"ギルドコイン ×70", "ギルドコイン ×80"}) {
        WaitFor(reveal);
        EXPECT_FALSE(Shows("CloseButton")) << "no reveal lies over a result";
        Tap("RewardEffect");
        Tap("CloseButton");
    }
    StepUntil([&] { return hidden.size() == 2; });
    // The elements are shared pointers, so the same objects must come back in the same order, not
    // merely equal ones.
    EXPECT_EQ(hidden, shown);
    Tap("MenuButton");
}

TEST_F(TownGifts, TapsThatWereMeantForAFightLeaveARewardUntilItHasBeenSeen) {
    Enter();
    World::Receiver<World::RewardViewMediator> receiver;
    ASSERT_TRUE(receiver.Register());
    const_cast<World::RewardViewMediator&>(*receiver.operator->())
        .NotifyShowReward.Raise(std::make_shared<World::RewardViewInfo>(
            RewardItemUtility::CreateRewardItems({.ObtainedGuildCoin = {{0, 70}}})));
    constexpr glm::vec2 card(540, 280);
    const auto tapFor = [&](double seconds) {
        // Taps every quarter of a second of real time, so half a second gives about two taps and
        // five seconds about twenty.
        for (const double end = Clock::RealTime() + seconds; Clock::RealTime() < end; Fingers::Wait(0.25))
            Tap(card);
    };
    WaitFor("RewardEffect");
    tapFor(0.5);
    EXPECT_TRUE(Shows("ギルドコイン ×70"));
    tapFor(5);
    Fingers::Wait(1);
    // A single tap after a pause must leave the result open as well; its close button ends it.
    Tap(card);
    Fingers::Wait(1);
    EXPECT_TRUE(Shows("獲得した報酬"));
    Tap("CloseButton");
    WaitUntilGone("獲得した報酬");
}

TEST(LoginBonusCalendar, HasEachDayOnceAndInOrder) {
    Data::LoginBonusTable::LoginBonusRecord record;
    // The input repeats 1 and has a 3 behind the 4. A day that does not exceed the one before it
    // is dropped, which leaves 1, 2 and 4. With a login count of 2 day 1 is done, and day 2 itself
    // is still open.
    for (const int day : {1, 1, 2, 4, 3}) record.Rewards.push_back({.LoginCount = day});
    std::vector<std::pair<int, bool>> days;
    for (const auto& day : ToLoginBonusContents(record, 2)) days.emplace_back(day.LoginCount, day.Done);
    EXPECT_EQ(days, (std::vector<std::pair<int, bool>>{{1, true}, {2, false}, {4, false}}));
}

class GiftHistory : public UiTest {};

TEST_F(GiftHistory, TellsWhatBecameOfAGiftThatDidNotFit) {
    // Zero becomes an absent object, which is how a gift says that nothing was obtained, lost or
    // replaced.
    const auto coins = [](int64_t amount) {
        return amount ? std::optional(Types::DistributableObject{ItemCategory::GuildCoin, {}, amount})
                      : std::nullopt;
    };
    // The numbers are what was obtained, lost and given instead. 5'000'000'000 does not fit into
    // 32 bits and must be printed in full.
    const std::tuple<int64_t, int64_t, int64_t, const char*> cases[] = {
        {3, 2, 0, "ギルドコイン×3だけ受け取り、残りは持ちきれませんでした"},
        {3, 0, 4, "ギルドコイン×3と、残りのかわりにギルドコイン×4を受け取りました"},
        {0, 2, 5'000'000'000, "かわりにギルドコイン×5000000000を受け取りました"},
        {0, 2, 0, "持ちきれず、受け取れませんでした"}};
    for (const auto& [obtained, lost, replaced, note] : cases)
        EXPECT_EQ(GiftNote({.Result = Types::GiftReceiptResult::ReachLimit,
                            .Obtained = coins(obtained),
                            .Lost = coins(lost),
                            .Replaced = coins(replaced)}),
                  note);
    EXPECT_EQ(GiftNote({}), "");
}

TEST_F(GiftHistory, SaysSoWhereNobodyAnswers) {
    OpenByKey("GiftHistoryUI");
    // A list that could not be loaded must not pass for an empty one.
    EXPECT_TRUE(Shows("読み込めませんでした") && !Shows("受け取ったプレゼントは、まだありません"));
}

}

}
