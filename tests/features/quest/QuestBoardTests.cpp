/*
 * Plays the quest board, its chapter maps and the quest windows by touch in a running game, and
 * checks what the screen then shows. The other side of the play is set directly through `servers`:
 * which quests are cleared, when chapters are open, and which answers come late, fail or stay out.
 * That state is usually laid down before the board is opened, so that its first answers already
 * hold it. Tests of days and weeks set the clock in UTC, where 15:00 is midnight in Japan, and
 * then let the game run across that moment.
 */
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/map/QuestMapView.h"
#include "foundation/EventBus.h"
#include "platform/scene/Search.h"
#include "platform/system/Device.h"
#include "platform/window/Input.h"
#include "server/Servers.h"
#include "server/content/Menus.h"
#include "tests/TestGame.h"
#include "tests/features/rewards/Reveal.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;
using namespace Fingers;

// Holds what the board's tests share: a way in with a chosen history, and waits that count a thing
// as seen once the screen is free for the next touch.
class QuestBoard : public TestGame {
  protected:
    // The quests that lead as far as the events.
    static inline const std::vector<int64_t> EventsAreOpen = {201, 202, 203, 204, 205, 301, 302, 1001};

    // The order matters: the character's id is asked for after Enter, and the clears are marked
    // before the button is tapped, so that the board opens on them. A test that needs the town
    // first, or another way to the board, repeats the first lines itself instead of calling this.
    void Begin(const std::vector<int64_t>& cleared) {
        Enter();
        SetStep([this] { Step(0.05); });
        servers->Stage.MarkCleared(AccountAgent::CurrentCharacterId(), cleared);
        Tap("QuestBoardButton");
    }
    // The step holds `this`, so it is taken back before the fixture is gone; a step called later
    // would reach into a dead object.
    ~QuestBoard() override { SetStep({}); }

    // Both are needed: the picture can already be bright while touches are still held back, and a
    // tap made then would be lost.
    static bool IsClear() {
        return UIManagerUtility::GetFadeView()->IsAlreadyFadeIn() && !TouchBlocker::IsBlocking();
    }
    // In the meadow, with nothing over it.
    void WaitForPlay() {
        // The quest's state is asked through the mediator, since the banners on screen can't tell
        // Play from a state just before it. The map must be gone as well, or a departure that left
        // it open would pass.
        World::Receiver<World::QuestBoardMediator> board;
        board.Register();
        HurryUntil(
            [&] {
                const auto quest = board->RequestTryGetCurrentQuestState();
                return quest && quest->QuestState == Types::QuestState::Play && IsClear() &&
                       !Find<QuestMapView>();
            },
            "the quest");
        EXPECT_EQ(AccountAgent::CurrentMasterAreaId(), 2);
    }
    // Stricter than Shows alone: the words must be there while nothing fades or blocks, so a Tap
    // may follow at once. Waits for slow answers or long scenes pass more than the ten seconds.
    static void See(const char* what, double seconds = 10) {
        WaitUntil([&] { return IsClear() && Shows(what); }, what, seconds);
    }
};

// Goes in by the menu's card instead of the town's button, which is why Begin isn't used. Nothing
// is cleared beforehand, so 201 still has its story to tell and 202 opens through it.
TOUR(QuestBoard, FromTheMenuAStoryOpensTheFirstQuestAndThePlayerSetsOut) {
    Enter();
    SetStep([this] { Step(0.05); });
    Tap("MenuButton");
    Wait(1);
    Drag({20, 1500}, {20, 700}, 2);
    Wait(1.5);
    Tap("QuestBoardCard/Title");
    See("QuestBanner_2");
    NotePicture("board: story");
    Tap("QuestBanner_2");
    WaitFor("ChapterStart");
    NotePicture("a chapter begins", 1);
    Tap("QuestMapNode_201");
    NotePicture("map: a story");
    Tap("物語を見る");
    WaitFor("スキップ");
    NotePicture("story", 3);
    Tap("スキップ");
    See("出発する", 20);

    // The story lies at the panel's edge now. Its button does not stay beneath.
    Tap("QuestMapNode_201");
    PlaceOf("もう一度見る");
    Tap("QuestMapNode_202");
    Tap("出発する");
    Wait(1);
    // Looked at one second after the departure. Both must hold together, as either a dark fade or
    // the loading screen would hide the figure while it sets out.
    EXPECT_TRUE(UIManagerUtility::GetFadeView()->IsAlreadyFadeIn() &&
                !LoadingScreenController::Get()->IsShowing())
        << "the figure's pose is seen";
    WaitForPlay();
}

// The board itself is skipped on the way back, so the mark has to go without the board being seen
// again.
TEST_F(QuestBoard, WhoLeavesTheMapStraightForTheTownFindsNoMarkOnTheBoardForWhatHeHasSeen) {
    Enter();
    SetStep([this] { Step(0.05); });
    See("QuestBoardButton/NewMark");
    Tap("QuestBoardButton");
    Tap("QuestBanner_2");
    See("QuestMapNode_201");
    Tap("Leave");
    See("MenuButton");
    WaitUntilGone("QuestBoardButton/NewMark");
    // The mark would also be gone if the whole button were, so the button is looked for too.
    EXPECT_TRUE(Shows("QuestBoardButton"));
}

// With 201 cleared, one of the chapter's six quests is done: 1/6 is 16.67%, shown as 16%. The part
// is cut off, not rounded.
TOUR(QuestBoard, LeadsOverTheMapAndItsWindowsIntoAQuest) {
    Begin({201});
    // Scenario comes last because the banners tapped next lie under that tab.
    for (const char* tab : {"Hunter", "Special", "Scenario"}) {
        Tap(tab);
        NotePicture(Format("board: {0}", tab), 1);
    }
    // A chapter that is closed tells what opens it.
    Tap("QuestBanner_3");
    See("「はじめてのごちそう」をクリア");
    NotePicture("a closed chapter");
    Back();
    Tap("QuestBanner_2");
    See("16%");
    NotePicture("map", 2);

    // So does a quest, and leads to what is to be done first.
    Drag({540, 1100}, {540, 500}, 1);
    Tap("QuestMapNode_203");
    NotePicture("a locked quest");
    Tap("OpenReleaseConditionButton");
    See("「スライム大発生」をクリア");
    NotePicture("what opens it");
    Tap("見る");
    See("出発する");
    // The way led from the locked 203 to 202, which can be played, so no sign of a locked quest
    // may remain.
    EXPECT_FALSE(Shows("UnreleasedQuest"));

    Tap("DetailsButton");
    See("制限時間：10分");
    NotePicture("details");
    // Touched at its place and not by its name. Before the departure the button answers with a
    // notice that the channel can be changed afterwards.
    Tap(PlaceOf("ChangeRoomButton"));
    See("出発すると、チャンネルを移動できます");
    Tap("Targets/Target");
    See("QuestTarget");
    NotePicture("a target");
    Back();
    Tap("RewardList/RewardCard", 2);
    See("OtherDescription");
    NotePicture("a reward");
    Back();
    Tap("RewardList/RewardCard", 0);
    See("JobInformation");
    NotePicture("a job as a reward", 1.5);
    Back();
    Tap("DropTab");
    See("DropPage");
    NotePicture("drops");
    Back();
    // The window was closed on its drops and opens on them again, for the same quest. The quest's
    // tab has to be chosen before DecideButton can be tapped.
    Tap("DetailsButton");
    See("DropPage");
    See("QuestInformation/スライム大発生");
    Tap("QuestTab");
    Tap("DecideButton");
    HurryUntil([] { return LoadingScreenController::Get()->IsShowing(); }, "the teleport");
    NotePicture("loading", 0.4);
    WaitForPlay();
}

// The window's size is set before the game is entered. Half of 1366 is 683, and the node may lie
// up to 200 to either side, since the path winds; a map held at the left edge would fall outside.
TEST_F(QuestBoard, HasTheMapInTheMiddleOfAWideWindow) {
    Device::SetScreen({.Width = 1366, .Height = 768});
    Begin({201});
    Tap("QuestBanner_2");
    See("16%");
    Pass(2);
    EXPECT_NEAR(PlaceOf("QuestMapNode_201").x, 683, 200);
}

TOUR(QuestBoard, FirstClearsArePerformedUpToTheChaptersEnd) {
    // What has been stopped is no news.
    Server::Menus::Chapter& weekend = servers->Menus.Chapters[1];
    weekend.Schedule.reset();
    weekend.Stopped = true;
    Begin(EventsAreOpen);
    Tap("Special");
    See("あと1日");
    NotePicture("board: an event");

    // The town's board keeps its mark until the last new chapter has been opened.
    struct Badge : Alive {
        bool OnEvent(Events::QuestButtonBadgeEvent& event) {
            IsShown = event.NewBadge;
            return true;
        }
        // Begins as true because the subscription comes after the board has opened and no event
        // need arrive before the check. What is caught there is an event that takes the mark away
        // too early.
        bool IsShown = true;
    } badge;
    Foundation::EventBus::Subscribe<Events::QuestButtonBadgeEvent>(Bind<&Badge::OnEvent>(&badge));
    Tap("QuestBanner_20");
    WaitFor("ChapterStart");
    See("QuestMapNode_2001");
    NotePicture("map of an event", 3);
    EXPECT_TRUE(badge.IsShown);
    Back();
    WaitUntil([&] { return !badge.IsShown; }, "the mark's end");
    Tap("CloseButtonParent/Close");
    See("MenuButton");

    World::Receiver<World::QuestBoardMediator> board;
    World::Receiver<World::QuestInformationMediator> information;
    World::Register(board, information);
    std::vector<int32_t> firstCleared;
    // The receiver hands out a const mediator, so the two requests are replaced through a cast.
    // The test then plays the one who knows which quests were cleared for the first time. Both
    // lambdas hold `firstCleared` by reference, and it must live as long as the map may ask.
    auto& records = const_cast<World::QuestInformationMediator&>(*information.operator->());
    records.TryGetFirstClearedMasterQuestIds = [&](int32_t) { return std::optional(firstCleared); };
    records.RequestQuestIdsRemove = [&](int32_t) { firstCleared.clear(); };
    // The clear is put on the servers and into `firstCleared` before the map is opened, as a
    // return from the quest would leave it. When the map has performed a clear it asks for its
    // removal, which empties the list.
    const auto comeBackFrom = [&](int32_t questId) {
        servers->Stage.MarkCleared(AccountAgent::CurrentCharacterId(), {questId});
        firstCleared = {questId};
        board->RequestOpenQuestMap(questId, nullptr, nullptr);
    };

    // A side route has appeared, the lock has opened, and the figure has gone on along the main route.
    comeBackFrom(303);
    See("番人は、ひとりでは手ごわい。", 30);
    EXPECT_TRUE(Shows("QuestMapNode_306"));
    EXPECT_TRUE(Shows("QuestMapNode_303/ClearStamp"));
    EXPECT_FALSE(Shows("QuestMapNode_305/Lock"));
    // 301, 302 and 303 of eight: 3/8 is 37.5%, shown as 37%.
    EXPECT_TRUE(Shows("37%"));
    NotePicture("map: a side route");
    Tap("Leave");
    See("MenuButton");

    // 304 is marked on the servers alone and not put into `firstCleared`, so what is performed
    // next is the clear of 305.
    servers->Stage.MarkCleared(AccountAgent::CurrentCharacterId(), {304});
    comeBackFrom(305);
    See("番人の足元に、古い宝箱が残っていた。", 30);
    EXPECT_TRUE(Shows("QuestMapNode_308/StartButton")) << "nobody is sent away before the chest is taken";
    NotePicture("the chapter's chest");
    // The map is already open, so comeBackFrom is of no use here. The chest's clear is laid ready
    // before the tap that takes it.
    firstCleared = {308};
    Tap("StartButton");
    HurryUntil(RevealLeadsTo("クエストの報酬"), "the chest");
    Tap("CloseButton");
    WaitFor("ChapterEnd");
    EXPECT_TRUE(Shows("次は、クエストボードの第3章「眠り竜のシチュー」へ！"));
    NotePicture("a chapter ends", 1);
    See("MenuButton", 30);
    Tap("QuestBoardButton");
    See("QuestBanner_4");
    EXPECT_TRUE(Shows("QuestBanner_4/NewMark"));
    EXPECT_FALSE(Shows("QuestBanner_3/NewMark")) << "one that was entered past the board";
    NotePicture("the next chapter", 1);
}

// The quest is started from the servers' side, without the board, and 202 is under way when its
// window is opened.
TOUR(QuestBoard, OnAQuestItsWindowCallsForHelpAndGivesUp) {
    Enter();
    SetStep([this] { Step(0.05); });
    servers->Stage.StartQuest(AccountAgent::CurrentCharacterId(), 202);
    WaitForPlay();
    Tap("InformationButton");
    See("LeaveButton");
    NotePicture("the running quest");

    Tap("DecideButton");
    See("RecruitConfirm");
    NotePicture("a call for help");
    // The field comes filled with three lines: the plea, the chapter with the quest's name, and
    // the goal. They are compared whole, so a change of any of these words in the data shows here.
    EXPECT_EQ(WaitFor("RecruitConfirm").GetBelow<Utility::InputField>()->Text(),
              "だれか手伝って！\n第1章「スライム大発生」\nスライムを倒す");
    Tap("YesButton");

    WaitUntilGone("RecruitConfirm");
    Wait(1);
    // A second call is tried one second after the first. The button is still there to be touched,
    // and tells how long to wait instead of asking again.
    Tap(PlaceOf("DecideButton"));
    See("IntervalText");
    NotePicture("too soon for another");
    Tap("OK");
    Tap("LeaveButton");
    NotePicture("give up?");
    Tap("はい");
    WaitUntilGone("QuestInformation");
}

// Four of six quests give 66%. Were the shop's place counted as a seventh, it would be 57%.
TOUR(QuestBoard, APlaceThatIsNoQuestLeadsToTheShop) {
    Begin({201, 202, 203, 204});
    Tap("QuestBanner_2");
    See("QuestMapNode_90201");
    EXPECT_TRUE(Shows("66%")) << "it is nothing to be cleared";
    const auto next = QuestUtility::ClearRewards(202);
    // An assertion, not an expectation, because the next line reads through `next`. As 202 is
    // already cleared, its first reward is gone and one reward of 60 remains.
    ASSERT_TRUE(next && next->size() == 1) << "the first reward is given once";
    EXPECT_EQ(next->front().RewardAmount, 60);
    Tap("QuestMapNode_90201");
    See("行ってみる");
    NotePicture("map: a way to the shop", 1);
    Tap("StartButton");
    See("購入履歴");
    NotePicture("from the map to the shop", 1);
    // The town's menu must not show, since the shop lies over the map; closing it leads back to
    // the same place, still chosen.
    EXPECT_FALSE(Shows("MenuButton"));
    Tap("ExitButtonHolder/Close");
    See("QuestMapNode_90201/StartButton");
    EXPECT_FALSE(Shows("購入履歴"));
    NotePicture("back on the map", 1);
}

// No quest of ours gives so much yet.
TEST_F(QuestBoard, TheMapShowsAllThatAQuestGives) {
    Begin({201});
    // The row is changed in the loaded master data before the map is opened, as the map reads it
    // there. Copies of the last reward fill the list up to eight, which makes 7 the last index and
    // its description that of the last real reward.
    auto& rows =
        const_cast<Data::QuestRewardTable::QuestRewards&>(*Data::Master().QuestRewardTable->Find(202));
    auto& rewards = rows.ClearRewards.front().Rewards;
    rewards.resize(8, rewards.back());
    Tap("QuestBanner_2");
    See("QuestMapNode_202");
    Tap("QuestMapNode_202");
    Wait(1);
    const glm::vec2 list = PlaceOf("RewardList/RewardCard");
    NotePicture("map: many rewards");
    Drag(list + glm::vec2(400, 0), list, 0.5);
    Wait(1);
    NotePicture("map: the last of many rewards");
    Tap("RewardList/RewardCard", 7);
    See("OtherDescription");
}

// Chapter 1 lacks only 206 and the next lacks only 306. Taking 306 first makes that one whole, so
// when 206 ends chapter 1, the following one is passed over and the third is named.
TEST_F(QuestBoard, AChestIsOfferedOnceAndAChapterThatIsWholeIsNotNext) {
    Begin({201, 202, 203, 204, 205, 301, 302, 303, 304, 305, 307, 308});
    // Closed first, because `take` asks for the map from the town.
    Tap("CloseButtonParent/Close");
    See("MenuButton");
    World::Receiver<World::QuestBoardMediator> board;
    board.Register();
    const auto take = [&](int32_t chest) {
        board->RequestOpenQuestMap(chest, nullptr, nullptr);
        See("受け取る");
        Tap("受け取る");
        HurryUntil(RevealLeadsTo("クエストの報酬"), "the chest");
        Tap("CloseButton");
    };
    take(306);
    See("100%");
    EXPECT_FALSE(Shows("RewardList/RewardCard"));
    Tap("Leave");
    See("MenuButton");
    take(206);
    WaitFor("次は、クエストボードの第3章「眠り竜のシチュー」へ！");
}

TOUR(QuestBoard, AWeekendsChapterOpensAsSaturdayBegins) {
    // A minute before, in Japan.
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2027, 8, 6, 14, 59}));
    Begin(EventsAreOpen);
    Tap("Special");
    See("8/7（土） 0:00から");
    NotePicture("board: before the weekend");
    Wait(60);
    // The open board has to turn the banner by itself as midnight passes. A little less than two
    // days of the weekend are left then, and they are shown as one.
    See("QuestBanner_21/あと1日");
    Tap("QuestBanner_21");
    See("QuestMapNode_2101");
    Tap("QuestMapNode_2101");
    NotePicture("map of the weekend", 3);
    Tap("出発する");
    WaitForPlay();
}

TEST_F(QuestBoard, AConditionLeadsToTheMapOfAnotherChapter) {
    Begin({201, 202, 203, 204, 205, 301});
    auto& condition = const_cast<Data::QuestReleaseConditionTable::QuestReleaseCondition&>(
        *Data::MasterDataTable::Get()->QuestReleaseConditionTable->Find(1));
    // Quest 202 normally waits for one of its own chapter. Its condition is bent to 302 before the
    // map opens, and 301 is cleared so that 302 can be started when the way leads there.
    condition.TargetIds = {302};
    Tap("QuestBanner_2");
    See("QuestMapNode_202");
    Tap("QuestMapNode_202");
    Tap("DetailsButton");
    Tap("OpenReleaseConditionButton");
    Tap("見る");
    See("QuestMapNode_302/StartButton");
    EXPECT_FALSE(Shows("QuestInformation"));
    EXPECT_FALSE(Shows("QuestMapNode_202"));
    // Nothing of the first map keeps this one shut.
    Back();
    See("QuestBanner_3");
}

TEST_F(QuestBoard, WhatHasNoConditionOfItsOwnWasOpenedWithItsChapter) {
    Begin(EventsAreOpen);
    Tap("Special");
    Tap("QuestBanner_20");
    Tap("QuestMapNode_2001");
    Tap("DetailsButton");
    Tap("OpenReleaseConditionButton");
    // The same words as on the closed chapter's banner: a quest without a condition falls back on
    // that of its chapter.
    See("「はじめてのごちそう」をクリア");
}

TEST_F(QuestBoard, WhatTheWeeksQuestOpenedStaysSoWhenAnotherIsDrawn) {
    std::vector<int64_t> cleared = EventsAreOpen;
    cleared.push_back(2001);
    Begin(cleared);
    Tap("Special");
    Tap("QuestBanner_20");
    See("QuestMapNode_2002");
    Tap("QuestMapNode_2002");
    Tap("DetailsButton");
    Tap("OpenReleaseConditionButton");
    See("「今週の腹ごしらえ」をクリア");
    // The condition must be named and ticked although the place 2001 can hold another quest in
    // another week.
    EXPECT_TRUE(Shows("QuestCondition/Check"));
}

TEST_F(QuestBoard, ASecretPlaceTellsOnlyTheWayToIt) {
    Begin({201, 202, 203, 204, 205, 301, 302, 303, 304, 305, 401});
    Tap("QuestBanner_4");
    See("QuestMapNode_402");
    Wait(2);
    Drag({540, 1100}, {540, 500}, 1);
    Drag({540, 1100}, {540, 500}, 1);
    Tap("QuestMapNode_406");
    See("「なべの底」をクリア");
    // Neither the tap nor the window may give the name away; the condition is told in its stead.
    EXPECT_FALSE(Shows("みんなの見た夢"));
}

TEST_F(QuestBoard, ADrawnQuestIsGoneWithItsDay) {
    // A minute before the next lottery, which comes every seventh day.
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 1, 7, 14, 59}));
    Begin(EventsAreOpen);
    Tap("Special");
    Tap("QuestBanner_20");
    See("QuestMapNode_2001");
    Tap("QuestMapNode_2001");
    Tap("出発する");
    See("この挑戦は、最後まで遊べます");
    // Midnight passes while the question of departure is open. Agreeing to it then comes too late,
    // and the player is asked to open the map anew.
    Wait(60);
    Tap("OK");
    See("マップを開き直してください");
    Tap("OK");

    Tap("Return");
    See("日付が変わりました");
    // Declining leaves the map where it was, so the second Return asks again, and this time
    // agreeing leads to the board.
    Tap("いいえ");
    Tap("Return");
    Tap("はい");
    // Midnight in Japan brings news, wherever the player is.
    See("QuestBanner_20/NewMark");
}

TEST_F(QuestBoard, TheWeeksQuestIsNewsUntilItIsSeenAndCountsDownToTheNext) {
    // Noon in Japan on the day of a draw, in a spring before a leap year.
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2027, 4, 22, 3}));
    Begin(EventsAreOpen);
    Tap("Special");
    // The draw was at midnight, so at noon six and a half days remain, shown as 6.
    See("QuestBanner_20/次の週替わりまで、あと6日");
    See("QuestBanner_20/NewMark");
    Tap("QuestBanner_20");
    See("QuestMapNode_2001");
    Tap("Return");
    See("QuestBanner_20");
    EXPECT_FALSE(Shows("QuestBanner_20/NewMark"));
}

TEST_F(QuestBoard, ALockedChapterCountsDownToNothing) {
    // A Saturday in Japan, on which both special chapters would be open.
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2027, 8, 7, 3}));
    Begin({201});
    Tap("Special");
    See("QuestBanner_21/Lock");
    // Every countdown on the board has these letters, so the short word rules them all out at
    // once.
    EXPECT_FALSE(Shows("あと"));
}

TEST_F(QuestBoard, AnEventGoesOnIntoItsNextRoundAndWhatHasClosedIsNoNewsAnyMore) {
    // The last minutes of a weekend, with which a round ends.
    servers->Menus.Chapters[0].RoundDays = 60;
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 3, 1, 14, 58}));
    Begin({201, 202, 203, 204, 205});
    Tap("Special");
    See("QuestBanner_21/NewMark");
    // From 23:58 in Japan it is two minutes to midnight, hence 120 seconds. The notice of the end
    // must come and go before the banner is judged.
    WaitFor("開催終了", 120);
    WaitUntilGone("開催終了");
    See("QuestBanner_21");
    EXPECT_FALSE(Shows("QuestBanner_21/NewMark"));
    Tap("QuestBanner_20");
    See("QuestMapNode_2001");
}

TEST_F(QuestBoard, ARoundThatEndsUnderAnotherTabBeginsAnew) {
    // Leaves the round sixty seconds, which pass under the tab the board opens with. The tab
    // chosen afterwards must not show the list as it was before the end.
    Clock::SetUtcMilliseconds(servers->Menus.Chapters[0].ScheduleRecord()->EndAt - 60'000);
    Begin(EventsAreOpen);
    See("QuestBanner_2");
    Wait(60);
    Tap("Special");
    See("QuestBanner_20");
}

TEST_F(QuestBoard, ChaptersThatComeLateAreNotNone) {
    Enter();
    SetStep([this] { Step(0.05); });
    servers->Stage.MarkCleared(AccountAgent::CurrentCharacterId(), EventsAreOpen);
    for (const int late : {4, 12}) {
        servers->Forget();
        servers->Tell(Format("/quest/group_summary/list late {0}", late));
        Tap("QuestBoardButton");
        // The wait grows with the delay: 9 seconds for 4, and 17 for 12. Until then the board may
        // be empty but must not settle for that.
        See("QuestBanner_2", late + 5);
        Tap("Special");
        See("QuestBanner_20", late + 5);
        Tap("Scenario");
        See("QuestBanner_2");
        Tap("CloseButtonParent/Close");
        See("QuestBoardButton");
    }

    // What was refused is asked for when its tab is chosen.
    servers->Forget();
    servers->Tell("/quest/group_summary/list error 1");
    Tap("QuestBoardButton");
    See("Failed", 20);
    // The error is lifted while the board stays open, so the tap on the tab has to be what asks
    // again.
    servers->Forget();
    Tap("Special");
    See("QuestBanner_20");
}

TEST_F(QuestBoard, WhatOpensAChapterIsNotToldBeforeItIsKnown) {
    Begin({201});
    See("QuestBanner_3");
    // First the answer is an error, and no window of conditions may open with nothing to tell.
    // Then answers are merely slow, and the same tap must lead to the condition.
    servers->Tell("/quest/release_condition/get error 1");
    Tap("QuestBanner_3");
    See("クエストの情報を読み込めませんでした");
    EXPECT_FALSE(Shows("QuestCondition"));
    servers->Forget();
    servers->Tell("/quest late 4");
    Tap("QuestBanner_3");
    See("「はじめてのごちそう」をクリア");
}

TEST_F(QuestBoard, AMapOpensHoweverLateItsAnswersAre) {
    Begin(EventsAreOpen);
    See("QuestBanner_2");
    // Chosen by the word on it; elsewhere the same tab is tapped by the name of its object.
    Tap("特別");
    // One request gets no answer, the other gets one after 14 seconds. In both cases the mark of
    // waiting must appear and the map must open within 20.
    for (const char* trouble : {"Quest.RandomQuestLot silent", "/quest/group/list late 14"}) {
        See("QuestBanner_20");
        servers->Tell(trouble);
        Tap("QuestBanner_20");
        WaitFor("ProcessingScreen/Mark");
        See("QuestMapNode_2001", 20);
        servers->Forget();
        Tap("ReturnButtonParent");
    }
}

TEST_F(QuestBoard, OnASlowLineTheMapShowsThatItAwaitsWhatAStoryHasChanged) {
    Begin({});
    Tap("QuestBanner_2");
    See("QuestMapNode_201");
    Tap("QuestMapNode_201");
    servers->Tell("all late 2");
    Tap("物語を見る");
    WaitFor("スキップ", 20);
    Tap("スキップ");
    // `marked` is the last moment the mark was seen, `longest` the longest stretch without it,
    // both in real time. If the mark is seen at 3.0 and next at 3.6, `longest` comes close to 0.6.
    // The count begins with the skip, so a mark that never comes fails as well.
    double marked = Clock::RealTime(), longest = 0;
    const auto hasChanged = [&] {
        if (Shows("ProcessingScreen/Mark")) marked = Clock::RealTime();
        longest = std::max(longest, Clock::RealTime() - marked);
        return !Shows("物語を見る");
    };
    WaitUntil(hasChanged, "the map", 30);
    EXPECT_LT(longest, 1);
}

TEST_F(QuestBoard, NothingSeemsToBeAwaitedWhileTheClearOfAStoryIsSeen) {
    const auto watchTheClear = [] {
        Tap("スキップ");
        WaitFor("クエストクリア！");
        // Looks on every poll while the words of the clear are shown, because a mark that flickers
        // for one frame would escape a single check at the end.
        const auto hasEnded = [] {
            EXPECT_FALSE(Shows("ProcessingScreen/Mark"));
            return !Shows("クエストクリア！");
        };
        WaitUntil(hasEnded, "its end");
    };
    Begin({});
    Tap("QuestBanner_2");
    See("QuestMapNode_201");
    Tap("QuestMapNode_201");
    Tap("物語を見る");
    watchTheClear();
    See("出発する", 20);
    Tap("Leave");
    See("MenuButton");
    // The same story once more, started in the town without the map, where the clear is shown
    // along another way.
    servers->Stage.StartQuest(AccountAgent::CurrentCharacterId(), 201);
    watchTheClear();
}

TEST_F(QuestBoard, NoTroubleLeavesThePlayerInTheDark) {
    Begin({201});
    See("QuestBanner_2");
    // An error and an answer after 24 seconds must end alike: the map is there for a while, then
    // gives way to a board that can be used again.
    for (const char* trouble : {"/quest/group/list error 1", "/quest/group/list late 24"}) {
        servers->Tell(trouble);
        Tap("QuestBanner_2");
        HurryUntil([] { return Find<QuestMapView>(); }, trouble);
        HurryUntil([] { return !Find<QuestMapView>() && IsClear() && Shows("QuestBanner_2"); }, trouble);
    }
    servers->Troubles.Clear();
    Tap("QuestBanner_2");
    // No frame of the way into the dark lets the back key take the board away.
    WaitUntil(
        [] {
            Input::PressKey({Key::Escape});
            return Find<QuestMapView>() != nullptr;
        },
        "the map");
    Tap("QuestMapNode_202");

    // 1000 leaves the player on the map, free to try again, while 1009 below says that the quest
    // has been stopped and takes him back to the board.
    servers->Tell("Quest.QuestAccept error 1000");
    Tap("出発する");
    See("出発できませんでした。もう一度お試しください", 20);

    // A quest that has been stopped leads back to the board, which now can't be filled either.
    servers->Tell("Quest.QuestAccept error 1009\n/quest/group_summary/list error 1");
    Tap("出発する");
    WaitFor("停止中");
    Tap("OK");
    See("Failed");

    // Whoever asks for a map now is told that none comes.
    World::Receiver<World::QuestBoardMediator> board;
    board.Register();
    bool isRefused = false;
    board->RequestOpenQuestMap(202, nullptr, [&](int64_t) { isRefused = true; });
    // Checked directly after the call with no step between, so the refusal has to come within the
    // request itself.
    EXPECT_TRUE(isRefused);

    // A story waits for the board to close, and the loading screen does not wait for the story.
    servers->Troubles.Clear();
    servers->Stage.StartQuest(AccountAgent::CurrentCharacterId(), 302);
    HurryUntil([] { return LoadingScreenController::Get()->IsShowing(); }, "the teleport");
    // The board still lies open over the arrival. The loading screen must go nevertheless, and the
    // story shows once the board is closed.
    HurryUntil([] { return !LoadingScreenController::Get()->IsShowing() && IsClear(); }, "its end");
    Tap("CloseButtonParent/Close");
    See("SkipSkit");
}

}

}
