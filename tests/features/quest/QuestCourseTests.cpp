/*
 * Follows quests from their start to the return to town, with wins, losses, falls, revivals,
 * time-outs and broken connections on the way. The tests start and end quests through
 * `servers->Stage`, wait until the client shows the effect, and answer by touch as a player would.
 * A start is awaited through its banners, a win leads through the reveal to the result, and a loss
 * leads by a button or by itself to the town and its recommendations. The tests at the end open
 * single windows, or compute the time gauge, without playing a quest.
 */
#include "data/events/DialogEvents.h"
#include "features/quest/field/QuestTimeLimitView.h"
#include "features/quest/information/QuestLookups.h"
#include "foundation/EventBus.h"
#include "platform/system/System.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Sight.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/window/Input.h"
#include "server/Servers.h"
#include "server/Stage.h"
#include "server/belongings/Character.h"
#include "server/field/Realm.h"
#include "server/quests/Deeds.h"
#include "tests/features/rewards/Reveal.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"
#include "tests/world/player/PlayerTest.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/windows/SoloWindowView.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/mediators/quests/QuestBoardMediator.h"

namespace World {

namespace {

using Types::QuestState;

// Chosen for their course as well as their goals: Slimes plays without a story, Mushrooms opens
// with one, Goblins has several goals, and Guardian closes with a story.
constexpr int32_t Slimes = 202, Mushrooms = 302, Goblins = 303, Guardian = 305;
// It costs a ticket, and is for those who have reached level 5.
constexpr int32_t AngryLord = 1002;
// The creature whose kill is reported to the servers to reach the goal of Guardian.
constexpr int32_t GuardianHimself = 6;

// Gathers the waits that several tests need at the same points of a quest. They ask for words on
// screen, and for the area where a journey must have ended.
class QuestCourse : public PlayerTest {
  protected:
    // Reads the client's own state, not that of the servers. Empty means that no quest is held, as
    // must be so after the return to town.
    static std::optional<QuestState> QuestNow() {
        const auto quests = NodesDB().QueryNodes<QuestInProgressNode>();
        return quests.empty() ? std::nullopt : std::optional(quests[0].QuestState->CurrentState);
    }

    // Asks for no free screen, so it also finds banners that pass by while other things move.
    void See(const char* what) {
        HurryUntil([&] { return Fingers::Shows(what); }, what);
    }
    void Press(const char* what) {
        See(what);
        Fingers::Tap(what);
    }

    // Must be called before the start's banner is over, for it waits for both banners in their
    // order and then for the second to leave. What lies beneath can be touched afterwards.
    void WaitForPlay() {
        See("クエスト開始！");
        See("クリア条件");
        HurryUntil([] { return !Fingers::Shows("クリア条件"); }, "the banner's end");
    }

    void RevealTheRewards() { HurryUntil(RevealLeadsTo("クエストの報酬"), "the result"); }
    // Leaves the player in the field, where he may go again, look at the map or return.
    void PassTheResult() {
        RevealTheRewards();
        Fingers::Tap("CloseButton");
    }

    // Touches nothing until the town is reached, so it also serves where the player is taken home
    // by the end of a countdown. The lost quest must be offered by its name.
    void CloseTheRecommendations(int32_t lostQuest) {
        WaitForArea(Town);
        See(("もう一度：" + Data::Master().QuestTable->Find(lostQuest)->Name).c_str());
        Press("閉じる");
    }
    // The menu is opened as well as the quest looked for, since a state left over from the quest
    // could keep it shut while nothing shows.
    void ExpectToBeFreeInTown() {
        WaitForArea(Town);
        EXPECT_FALSE(QuestNow());
        EXPECT_FALSE(Fingers::Shows("TimeLeft"));
        Fingers::Tap("MenuButton");
        See("MainMenu");
    }
};

TOUR(QuestCourse, OneIsWonTakenAgainAndWonOnceMore) {
    servers->Stage.BringResidents();
    Enter();
    servers->Stage.MarkCleared(Player(), {201});
    servers->Stage.StartQuest(Player(), Slimes);
    See("クエスト開始！");
    NotePicture("a quest starts", 0.3);
    See("クリア条件");
    NotePicture("its goal", 0.5);
    HurryUntil([] { return !Fingers::Shows("クリア条件"); }, "the banner's end");
    EXPECT_TRUE(Fingers::Shows("スライム大発生"));
    EXPECT_TRUE(Fingers::Shows("0/5"));
    EXPECT_TRUE(Fingers::Shows("残り9分"));
    NotePicture("on a quest", 0);
    const glm::vec3 start = Place();
    Press("NavigationButton");
    HurryUntil([&] { return glm::distance(Place(), start) > 1; }, "the walk to the target");

    // Its window follows the quest, and closes with its end.
    Fingers::Tap("InformationButton");
    See("QuestInformation");
    TextElement& counter = Need(Fingers::WaitFor("Targets/Counter").Get<TextElement>());
    EXPECT_EQ(counter.Text(), "0/5");
    // One kill reported on the servers' side. The open window must follow without being opened
    // anew.
    Server::Count(Need(servers->Realm.Find(Player())), {{Types::QuestEventTriggerKind::KillCreature, 1}});
    HurryUntil([&] { return counter.Text() == "1/5"; }, "the first slime");
    const int64_t coins = servers->Stage.Of(Player()).GuildCoins;
    servers->Stage.WinQuest(Player());
    See("クエストクリア！");
    NotePicture("won");
    EXPECT_FALSE(Fingers::Shows("QuestInformation"));
    See("新しいジョブ：ウィザード");
    NotePicture("reveal: a new job", 1);
    RevealTheRewards();
    NotePicture("result", 3);
    TextElement& words = Need(Fingers::WaitFor("BalloonText").Get<TextElement>());
    // The comment of each quest in the data is put into the real balloon and measured. One that
    // needs more height than the balloon has fails, with its text as the message.
    for (const auto& quest : Data::Master().QuestTable->items) {
        words.SetText(quest.QuestRewardComment);
        EXPECT_LE(words.PreferredHeight(), words.GetRectangle().Height()) << quest.QuestRewardComment;
    }
    Fingers::Tap("CloseButton");
    EXPECT_GE(servers->Stage.Of(Player()).GuildCoins, coins + 200);
    // Nobody walks about behind the praise.
    See("QuestClear/Balloon");
    Pass(1);
    const glm::vec3 winner = Place();
    // A tap on open ground would set him walking. The places are compared exactly, for even a
    // small step would mean that the touch went through.
    Fingers::Tap(glm::vec2(150, 720));
    Pass(1);
    EXPECT_EQ(Place(), winner);
    See("FollowNumber");
    NotePicture("what next?");
    EXPECT_FALSE(Fingers::TryTap("MainCardSlot/WeaponCard"));
    Fingers::Tap("FollowButton");
    See("UnfollowButton");
    NotePicture("following", 0.2);
    // To the neighbour, who is not followed, and back again. The button has to belong to the
    // player shown, not to the window.
    Fingers::Tap("LeftArrowButton");
    See("FollowButton");
    Fingers::Tap("RightArrowButton");
    See("UnfollowButton");
    // Whoever has chosen this is not taken to town, however long the servers think.
    Pass(15, 0.25);
    // Fifteen seconds have already passed since the result, and the answers now take up to 6 and 9
    // more. The choice must stop the way home even if they arrive after its time.
    servers->Tell("/quest late 6\nQuest.QuestReaccept late 9");
    Fingers::Tap("ReacceptButton");
    HurryUntil([&] { return servers->Stage.Of(Player()).Follows.size() == 1; }, "the follow");

    WaitForPlay();
    servers->Forget();
    EXPECT_EQ(QuestNow(), QuestState::Play);
    // The second go counts from nothing, whatever the first had reached.
    EXPECT_TRUE(Fingers::Shows("0/5"));

    // It waits for whoever has opened another.
    Tovanel::UI::ShowWindow("GroupCreateUI");
    See("GroupCreate");
    servers->Stage.WinQuest(Player());
    // The win is known for twenty seconds but must stay untold while the other window is open.
    Pass(20, 0.25);
    EXPECT_FALSE(Fingers::Shows("クエストクリア！"));
    Fingers::Back();
    See("クエストクリア！");
    // The map's list gets no answer while the result is shown, and the result must pass without
    // it.
    servers->Tell("/quest/group/list silent");
    PassTheResult();
    servers->Forget();
    Press("NextButton");
    See("QuestMapNode_202");
    // The countdown waits behind the map.
    const double until = Clock::GameTime() + 32;
    HurryUntil([&] { return Clock::GameTime() > until; }, "the countdown's time", 40);
    EXPECT_EQ(QuestNow(), QuestState::ReAcceptWaiting);
    // Back is pressed on each poll until the question appears. The question is looked for first,
    // so that no further Back takes it away again, and the comma makes a poll that had to press
    // count as not yet there.
    HurryUntil([] { return Fingers::Shows("離れる") || (Fingers::Back(), false); }, "the question");
    NotePicture("leave?");
    Fingers::Tap("離れる");
    ExpectToBeFreeInTown();
}

TOUR(QuestCourse, WhoFallsGetsUpOrGivesUp) {
    Enter();
    servers->Stage.StartQuest(Player(), Goblins);
    WaitForPlay();
    Fingers::Tap("ExpandButton");
    See("Headline");
    NotePicture("several goals", 1.4);
    servers->Stage.SetHp(Player(), 0);
    See("ReviveButton");
    NotePicture("fallen");
    EXPECT_FALSE(Fingers::TryTap("MainCardSlot/WeaponCard"));
    Fingers::Tap("ReviveButton");
    NotePicture("get up?");
    Press("はい");
    // Both the unit in the field and the window must have changed; either could be ahead of the
    // other.
    HurryUntil([] { return !Field().IsUnitDead(Player()) && !Fingers::Shows("ReviveButton"); },
               "the revival");

    servers->Stage.SetHp(Player(), 0);
    // The servers refuse the retreat, so he must be told and left able to ask again. The second
    // time the question is called up with Back instead of the button.
    servers->Tell("Quest.QuestRetire error 5");
    Press("GiveupButton");
    Press("はい");
    See("うまくいきませんでした。もう一度お試しください");
    servers->Troubles.Clear();
    Pass(1);
    Fingers::Back();
    Press("はい");
    See("クエスト失敗…");
    NotePicture("lost");
    See("ReturnTownButton");
    NotePicture("after a loss");
    EXPECT_FALSE(Fingers::Shows("ReviveButton"));
    // Kept as a point for the second fall, where fingers land on this spot before they can know
    // that the button has come up.
    const glm::vec2 wayOut = Fingers::PlaceOf("ReturnTownButton");

    // The only way out stays until it has led out.
    servers->Tell("Quest.QuestAdvanceState error 5");
    Fingers::Tap("ReturnTownButton");
    See("うまくいきませんでした。もう一度お試しください");
    servers->Troubles.Clear();
    Fingers::Tap("ReturnTownButton");
    CloseTheRecommendations(Goblins);

    // The clock runs on while he lies there, and takes the offer away.
    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    servers->Stage.SetHp(Player(), 0);
    // Of ten minutes, 560 seconds go by, which leaves at most 40. The offer to get up must still
    // stand.
    Pass(560, 0.5);
    EXPECT_TRUE(Fingers::Shows("ReviveButton"));
    NotePicture("fallen, in the last minute");
    HurryUntil([] { return Fingers::Shows("ReturnTownButton"); }, "the end of the time", 60);
    EXPECT_FALSE(Fingers::Shows("ReviveButton"));
    // Nor does a finger leave that still fights.
    for (int i = 0; i < 8; ++i) {
        // Eight taps over 1.6 seconds, right where the way out has just appeared. They must not
        // take it.
        Fingers::Tap(wayOut);
        Fingers::Wait(0.2);
    }
    EXPECT_TRUE(Fingers::Shows("ReturnTownButton"));
    // No button has been tapped with effect here, so the town is reached by the countdown.
    CloseTheRecommendations(Slimes);
    ExpectToBeFreeInTown();
    EXPECT_EQ(servers->Stage.Of(Player()).Clears.Of(Slimes), 0);
}

TEST_F(QuestCourse, WhatTheServersTakeLongToDoIsNotToldAsAFailure) {
    servers->Stage.BringResidents();
    Enter();
    // The messages and the question that tell of a failure. They are static so that the
    // subscribers can name them without a capture, though the matchers take them by reference.
    static constexpr int32_t NotSaved = 10000001, NotLeft = 110090002, NotSent = 140010000,
                             NotContinued = 110010001;
    // Subscribed before anything is slow, so a false alarm at any later point fails the test, even
    // if it is gone from the screen before the next look.
    Foundation::EventBus::Subscribe<Tovanel::Events::SimpleNotificationEvent>([](auto& told) {
        EXPECT_THAT(told.MasterNotificationId, testing::Not(testing::AnyOf(NotSaved, NotLeft, NotSent)));
        return true;
    });
    Foundation::EventBus::Subscribe<Tovanel::Events::DialogEvent>([](auto& told) {
        EXPECT_NE(told.MasterDialogNotificationId, NotContinued);
        return true;
    });
    // Twelve seconds for each kind of change a player can ask for here, while the waits below go
    // up to 60.
    for (const char* change : {"PartyGroup", "RecruitmentChat", "Follow", "Quest.QuestContinue",
                               "Quest.QuestAdvanceState", "Quest.QuestRetire"})
        servers->Tell(Format("{0} late 12", change));

    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    Press("InformationButton");
    Press("DecideButton");
    Press("YesButton");
    HurryUntil([&] { return servers->Realm.Find(Player())->Quest->HasCalledForHelp; }, "the call", 40);
    // The servers have the call before the client has their answer, and until then touches are
    // blocked. A Back pressed earlier would go nowhere.
    HurryUntil([] { return !Tovanel::UI::TouchBlocker::IsBlocking(); }, "its answer");
    Fingers::Back();
    servers->Stage.SetHp(Player(), 0);
    Press("ReviveButton");
    Press("はい");
    HurryUntil([] { return !Field().IsUnitDead(Player()) && !Fingers::Shows("ReviveButton"); },
               "the revival");

    servers->Stage.WinQuest(Player());
    PassTheResult();
    Press("FollowButton");
    See("UnfollowButton");
    Press("NextButton");
    See("QuestMapNode_202");
    HurryUntil([] { return Fingers::Shows("離れる") || (Fingers::Back(), false); }, "the question", 60);
    Fingers::Tap("離れる");
    HurryUntil([] { return !Fingers::Shows("QuestMapNode_202"); }, "the map's end", 40);
    WaitForArea(Town);

    // A second quest, given up while standing, so that the slow retreat is met as well.
    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    Press("InformationButton");
    Press("LeaveButton");
    Press("はい");
    See("ReturnTownButton");
}

// The first fall of a session may come before it is known what he has.
TEST_F(QuestCourse, WhoIsNotKnownToLackTheFeatherMayGetUp) {
    Enter();
    // Two feathers for the two falls below. The list of tickets then fails, so the client doesn't
    // know that he has them and must let him try.
    servers->Stage.Give(Player(), Types::ItemCategory::Ticket, 3, 2);
    servers->Tell("/ticket/list error 1");
    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    for (int fall = 0; fall < 2; ++fall) {
        servers->Stage.SetHp(Player(), 0);
        Press("ReviveButton");
        Press("はい");
        HurryUntil([] { return !Field().IsUnitDead(Player()); }, "the revival");
    }
}

// Or the question of the cost would meet who is on his way to town.
TEST_F(QuestCourse, WhoWantsAnotherGoCanChooseNothingElseWhileHisTicketsAreCounted) {
    Enter();
    servers->Stage.MarkAllCleared(Player());
    servers->Tell("/ticket/list late 5");
    servers->Stage.StartQuest(Player(), AngryLord);
    WaitForPlay();
    servers->Stage.WinQuest(Player());
    PassTheResult();
    Press("ReacceptButton");
    // Two of the five seconds that the tickets take. The way to town must be shut in between, and
    // the question of the cost comes when they are known.
    Pass(2);
    EXPECT_FALSE(Fingers::TryTap("ReturnButton"));
    See("出発しますか？");
}

// Only the map names them before the price.
TEST_F(QuestCourse, WhoAgreesToThePriceReadsWhatElseIsAskedOfHim) {
    Enter();
    servers->Stage.MarkAllCleared(Player());
    servers->Stage.Give(Player(), Types::ItemCategory::Ticket, 2, 1);
    servers->Stage.StartQuest(Player(), AngryLord);
    WaitForPlay();
    servers->Stage.WinQuest(Player());
    PassTheResult();
    // Closing the conditions starts nothing and leaves him where he was. So one win is enough to
    // try the three ways: from the result, from the map and from the details.
    const auto readTheConditions = [&] {
        Press("QuestCondition/Close");
        Fingers::WaitUntilGone("QuestCondition");
    };
    Press("ReacceptButton");
    Press("はい");
    readTheConditions();
    Press("NextButton");
    // Here the conditions come with the first tap, without a question of the price before them.
    Press("QuestMapNode_1002/StartButton");
    readTheConditions();
    Press("DetailsButton");
    Press("DecideButton");
    Press("はい");
    readTheConditions();
}

TEST_F(QuestCourse, AfterTheWeeksQuestTheMapHasTheOneThatWasDrawnMeanwhile) {
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 1, 7, 14, 58}));
    Enter();
    servers->Stage.MarkCleared(Player(), {201, 202, 203, 204, 205});
    servers->Stage.StartQuest(Player(), 2001);
    WaitForPlay();
    // Set again because the start has used up some of the two minutes. 15:01 is one minute past
    // midnight in Japan, after the draw, and the map opened next must show the new quest under the
    // same id.
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 1, 7, 15, 1}));
    servers->Stage.WinQuest(Player());
    PassTheResult();
    Press("NextButton");
    See("QuestMapNode_2001/竜の寝言");
}

TEST_F(QuestCourse, WhoLosesTheWeeksQuestAfterItsWeekIsNotOfferedTheSameOnceMore) {
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 1, 7, 14, 50}));
    Enter();
    servers->Stage.MarkCleared(Player(), {201, 202, 203, 204, 205});
    // The first loss falls within the week, the second after the clock has leapt over its end. The
    // name in the offer tells the two apart.
    for (const bool isOver : {false, true}) {
        servers->Stage.StartQuest(Player(), 2001);
        WaitForPlay();
        if (isOver) {
            Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 1, 7, 15, 1}));
            // The client is told that it is no longer paused, so that it looks at the clock again
            // after the leap.
            Platform::System::OnPause.Raise(false);
        }
        servers->Stage.LoseQuest(Player());
        See(isOver ? "もう一度：今週の腹ごしらえ" : "もう一度：竜の寝言");
        Press("閉じる");
        Fingers::WaitUntilGone("もう一度");
    }
}

TEST_F(QuestCourse, InTheTownTheNextOneWaitsForItsEnd) {
    constexpr int32_t dish = 205;
    Enter();
    // Done beforehand so that the map opened later offers 202 as a quest that could be started,
    // were it not for the one under way.
    servers->Stage.MarkAllCleared(Player());
    servers->Stage.Give(Player(), Types::ItemCategory::Ticket, 3, 1);
    servers->Stage.StartQuest(Player(), dish);
    WaitForPlay();
    servers->Stage.SetHp(Player(), 0);
    Press("ReviveButton");
    Press("はい");
    HurryUntil([] { return !Field().IsUnitDead(Player()) && !Fingers::Shows("ReviveButton"); },
               "the revival");

    constexpr const char* words = "先に、挑戦中のクエスト";
    Receiver<QuestBoardMediator> board;
    board.Register();
    board->RequestOpenQuestMap(Slimes, {}, {});
    Press("QuestMapNode_202/StartButton");
    See(words);
    // The same words are expected again from the details. Had the first notice not gone, the
    // second check would find it and prove nothing.
    HurryUntil([&] { return !Fingers::Shows(words); }, "the notice's end");
    Press("DetailsButton");
    // He has got up once in the quest under way, and that takes nothing from what the other one
    // allows.
    See("復活できる回数：3");
    Press("DecideButton");
    See(words);
}

TEST_F(QuestCourse, ItsDetailsCountTheTimeDown) {
    Enter();
    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    Press("InformationButton");
    See("残り時間：9分");
    // Forty seconds before the end as the servers have it. Whole minutes are shown, so this is 0,
    // as just under ten minutes was 9.
    Clock::SetUtcMilliseconds(servers->Realm.Find(Player())->Quest->Record.EndAt - 40'000);
    Platform::System::OnPause.Raise(false);
    See("残り時間：0分");
    NotePicture("a quest's last minute", 0);
}

TEST_F(QuestCourse, ACallForHelpThatIsRefusedForItsWordsCanBeMended) {
    Enter();
    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    Press("InformationButton");
    Press("DecideButton");
    See("RecruitConfirm");
    Fingers::Tap("RecruitConfirm/InputField");
    Fingers::Type("まって");
    servers->Tell("RecruitmentChat error 2");
    Press("YesButton");
    See("使えない言葉が含まれているため");
    // The refusal is lifted before the window is opened again. It must open without the pause that
    // follows a call that was sent, and still hold what was typed.
    servers->Forget();
    // At once: nobody has read it.
    Press("DecideButton");
    See("まって");
}

TEST_F(QuestCourse, WhatItsWindowAsksEndsWithIt) {
    Enter();
    // Leads by the given taps to a question and then loses the quest under it. The question must
    // have gone by the time the way out appears. Each round ends in the town, so that the next can
    // start a quest of its own.
    const auto loseWhile = [&](std::initializer_list<const char*> taps, const char* question) {
        servers->Stage.StartQuest(Player(), Slimes);
        WaitForPlay();
        Press("InformationButton");
        for (const char* tap : taps) Press(tap);
        See(question);
        servers->Stage.LoseQuest(Player());
        See("ReturnTownButton");
        EXPECT_FALSE(Fingers::Shows(question));
        Press("ReturnTownButton");
        CloseTheRecommendations(Slimes);
    };
    loseWhile({"DecideButton"}, "に送りますか？");
    loseWhile({"ChangeRoomButton", "チャンネル2"}, "へ移動しますか？");

    // It doesn't outlast a closing story either.
    servers->Stage.StartQuest(Player(), Guardian);
    WaitForPlay();
    Press("InformationButton");
    Press("DecideButton");
    See("に送りますか？");
    servers->Stage.WinQuest(Player());
    See("SkipSkit");
    EXPECT_FALSE(Fingers::Shows("に送りますか？"));
    EXPECT_FALSE(Fingers::Shows("QuestInformation"));
}

TEST_F(QuestCourse, AnEndThatComesBehindTheBoardIsToldOnceThatIsClosed) {
    Enter();
    servers->Stage.MarkCleared(Player(), {201});
    Receiver<QuestBoardMediator> board;
    board.Register();
    // Quest, whether the map or else the board lies over it, and whether it is won. The middle one
    // has a closing story, so the end that waited must lead through the story too.
    for (const auto& [quest, isMap, isWon] :
         {std::tuple(Slimes, false, true), {Guardian, true, true}, {Slimes, true, false}}) {
        SCOPED_TRACE(Format("{0} {1} {2}", quest, isMap, isWon));
        servers->Stage.StartQuest(Player(), quest);
        WaitForPlay();
        if (isMap) {
            board->RequestOpenQuestMap(Slimes, {}, {});
        } else {
            board->RequestOpenQuestBoard({}, {});
        }
        See(isMap ? "QuestMapNode_202" : "QuestBanner_2");
        if (isWon) {
            servers->Stage.WinQuest(Player());
        } else {
            servers->Stage.LoseQuest(Player());
        }
        // Time for the end to arrive behind the window. On the map, a try to start another quest
        // must then be answered with the advice to close it.
        Pass(5);
        if (isMap) {
            Press("QuestMap/StartButton");
            See("マップを閉じて、結果を見ましょう");
            NotePicture("a quest has ended behind the map", 0.3);
        }
        Press(isMap ? "Leave" : "CloseButtonParent/Close");
        if (isWon) {
            // What it has brought doesn't come over a window that is opened as he learns of it.
            See("クエストクリア！");
            if (quest == Slimes) {
                // Opened at the moment the clear is announced. The rewards have to wait for ten
                // seconds behind it and come once it is closed.
                Tovanel::UI::ShowWindow("GroupCreateUI");
                Pass(10);
                EXPECT_FALSE(Fingers::Shows("RewardEffect"));
                Fingers::Back();
            } else {
                Press("SkipSkit");
            }
            PassTheResult();
            Press("ReturnButton");
            WaitForArea(Town);
        } else {
            // Nor does the way out count down behind one that is opened as he learns of it.
            See("クエスト失敗…");
            board->RequestOpenQuestBoard({}, {});
            // Long enough for the countdown to have run out, had it run behind the board. Three
            // seconds after the board has closed the button must still be there to tap.
            Pass(30, 0.25);
            Press("CloseButtonParent/Close");
            Pass(3);
            Press("ReturnTownButton");
            CloseTheRecommendations(Slimes);
        }
    }
}

TEST_F(QuestCourse, NoWarpLeadsAwayFromAnEndThatIsUntold) {
    Enter();
    const int64_t friendId = servers->Stage.AddPlayer("ミミ", Town);
    servers->Stage.StartQuest(Player(), Slimes);
    WaitForPlay();
    // Opened before the win, so the end comes up behind it while the warp can still be asked for.
    Tovanel::UI::ShowWindow("CharacterProfileUI", nullptr, friendId);
    See("WarpButton");
    servers->Stage.WinQuest(Player());
    Pass(5);
    Press("WarpButton");
    Press("DialogGraveButton");
    See("ワープできませんでした");
    Press("Dialog/OK");
    Fingers::WaitUntilGone("Dialog");
    // With the profile out of the way the withheld end is told, which shows that the refused warp
    // has not lost it.
    Fingers::Back();
    PassTheResult();
}

TEST_F(QuestCourse, ATimeOutAsThePlayerGivesUpIsNoRefusal) {
    Enter();
    Foundation::EventBus::Subscribe<Tovanel::Events::SimpleNotificationEvent>([](auto& told) {
        EXPECT_NE(told.MasterNotificationId, 110090002) << "nothing is left to try";
        return true;
    });
    // Once fallen, from the field's button, and once standing, from the quest's window. The two
    // questions are separate ways to the same request.
    for (const bool hasFallen : {true, false}) {
        servers->Stage.StartQuest(Player(), Slimes);
        WaitForPlay();
        if (hasFallen) servers->Stage.SetHp(Player(), 0);
        if (!hasFallen) Press("InformationButton");
        Press(hasFallen ? "GiveupButton" : "LeaveButton");
        See("はい");
        // The finger goes down while the quest still runs and is lifted after the loss. The step
        // between lets the press be taken in, so the release completes a tap on a question whose
        // quest is over.
        const int64_t finger = Platform::Input::Press(Fingers::PlaceOf("はい"));
        Step();
        // It arrives after the tap, and before the request does.
        servers->Stage.LoseQuest(Player());
        Platform::Input::Release(finger);
        See("ReturnTownButton");
        Press("ReturnTownButton");
        CloseTheRecommendations(Slimes);
    }
}

// Neither a login nor a friend's quest leads over the map, which tells how often it was won.
TEST_F(QuestCourse, ItsWindowPromisesWhatTheNextWinGives) {
    Enter();
    servers->Stage.MarkCleared(Player(), {201, Slimes});
    // Without delay the count of wins is likely known before the window opens; with twelve seconds
    // it comes in while the window is open. Either way one card must remain, the reward of a
    // repeated win.
    for (const char* trouble : {"/quest/group/list late 0", "/quest/group/list late 12"}) {
        SCOPED_TRACE(trouble);
        servers->Forget();
        servers->Tell(trouble);
        servers->Stage.StartQuest(Player(), Slimes);
        See("InformationButton");
        Press("InformationButton");
        See("RewardList/RewardCard");
        EXPECT_EQ(Platform::Sight::Find("RewardList/RewardCard").size(), 1u) << "the first win gave more";
        // The client starts over and has to learn the count anew, so the second round can't lean
        // on the first.
        RestartGame();
        Enter();
    }
}

// A story or a chest that the map holds keeps the menu and the rewards shut, and nobody calls twice.
TEST_F(QuestCourse, MenuAndRewardsOpenWithTheEndOfAStoryThatHeldThemShut) {
    Enter();
    Fingers::Tap("MissionTab");
    Fingers::Tap("PlayerKind");
    // Waits until there is something to receive, before the rewards are shut.
    Fingers::PlaceOf("ReceiveButton");
    IPlayerStateComponent& state = *NodesDB().TryGetSingletonNode<PlayerStateNode>()->State;
    state.SetCurrentState(PlayerState::UsingSkill);
    // A quest in its first story is made on the client alone; the servers know nothing of it. The
    // player's state changes before and after, so that whatever depends on both is reckoned with
    // the story in place.
    QuestInProgressNode& story = TheWorld().Get<QuestInProgressFactory>().Build(201);
    story.AcceptedQuest->SetupAcceptedQuest(*Data::Master().QuestTable->Find(201), nullptr, {}, {}, 0, {},
                                            {});
    story.QuestState->SetCurrentState(QuestState::FirstSkit);
    state.SetCurrentState(PlayerState::Idle);
    // The player is idle already, and nothing else follows. The end of the quest must therefore be
    // enough to open the rewards and the menu.
    story.RemoveEntity();
    Fingers::Tap("ReceiveButton");
    See("RewardEffect");
    // Tried again and again, for the button can be touched only once the reveal has run its
    // course.
    HurryUntil([] { return Fingers::TryTap("CloseButton"); }, "the reward's end");
    Fingers::WaitUntilGone("RewardEffect");
    Fingers::Tap("MenuButton");
    See("MainMenu");
}

TEST_F(QuestCourse, WhoHasFallenDoesNotGetUpByClosingTheGame) {
    Enter();
    const int64_t player = Player();
    servers->Stage.StartQuest(player, Goblins);
    WaitForPlay();
    servers->Stage.SetHp(player, 0);
    See("ReviveButton");
    // Closed twice, once while he lies and once after he has got up. Both times the game must come
    // back to what the servers hold, not to a fresh start.
    RestartGame();
    Enter();
    See("ReviveButton");
    Fingers::Tap("ReviveButton");
    Press("はい");
    HurryUntil([] { return !Field().IsUnitDead(Player()) && !Fingers::Shows("ReviveButton"); },
               "the revival");
    RestartGame();
    Enter();
    WaitForPlay();
    Pass(3);
    EXPECT_FALSE(Fingers::Shows("ReviveButton"));
}

// Its time runs on while the game is closed.
TEST_F(QuestCourse, WhatWasDoneBeforeTheGameWasClosedIsWonAnHourLater) {
    constexpr int32_t Search = 2003;
    // Guardian is won by a kill and interrupted in its closing story. For Search nothing is
    // counted at all: its time running out is itself the win.
    for (const int32_t quest : {Guardian, Search}) {
        SCOPED_TRACE(quest);
        ChangeDevice();
        Enter();
        const int64_t player = Player();
        servers->Stage.StartQuest(player, quest);
        See("残り");
        Pass(5);
        if (quest == Guardian) {
            Server::Count(Need(servers->Realm.Find(player)),
                          {{Types::QuestEventTriggerKind::KillCreature, GuardianHimself}});
            See("SkipSkit");
        }
        const int64_t now = Clock::UtcMilliseconds();
        RestartGame();
        // An hour from the moment before closing, far beyond the limit of either quest.
        Clock::SetUtcMilliseconds(now + 3'600'000);
        Enter();
        HurryUntil(
            [&] {
                // A story may come first after the return and would hold the win back, so it is
                // skipped whenever it shows. The wait ends with the count on the servers, not with
                // words on screen.
                if (Fingers::Shows("SkipSkit")) Fingers::TryTap("SkipSkit");
                return servers->Stage.Of(player).Clears.Of(quest) == 1;
            },
            "the win");
    }
}

TOUR(QuestCourse, AStoryComesFirstAndATimeOutUnderTheBannerLeadsHome) {
    Enter();
    servers->Stage.StartQuest(Player(), Mushrooms);
    See("SkipSkit");
    // The story can be on screen before the journey is over, so the state is asked once he has
    // arrived.
    HurryUntil([] { return State() != PlayerState::Teleporting; }, "the arrival");
    EXPECT_EQ(QuestNow(), QuestState::FirstSkit);
    // The quest's ten minutes have begun with the departure.
    Pass(30, 0.5);
    Fingers::Tap("SkipSkit");
    See("クリア条件");
    See("残り9分");
    servers->Stage.LoseQuest(Player());
    See("ReturnTownButton");
    NotePicture("out of time");
    // The button has been seen but is not tapped. The way home must lead on by itself.
    CloseTheRecommendations(Mushrooms);
    ExpectToBeFreeInTown();
}

TEST_F(QuestCourse, WhoHasLostASearchIsToldHowToFightAndNotOfGoals) {
    constexpr int32_t Search = 2003;
    Enter();
    servers->Stage.StartQuest(Player(), Search);
    See("残り");
    // A search isn't lost by time, so the reason is given here.
    servers->Stage.LoseQuest(Player(), Types::ReasonToFailQuest::FailureCondition);
    See("ReturnTownButton");
    See("カードの出番");
}

// A late yes would take him home before he has seen what he has found.
TEST_F(QuestCourse, TheQuestionWhetherToEndASearchGoesWithIt) {
    constexpr int32_t Search = 2003;
    Enter();
    servers->Stage.StartQuest(Player(), Search);
    See("残り");
    servers->Stage.SetHp(Player(), 0);
    Press("GiveupButton");
    See("探索を終える");
    servers->Stage.WinQuest(Player());
    // The win comes while the question is open and must take it away without an answer.
    HurryUntil([] { return !Fingers::Shows("探索を終える"); }, "the question's end");
}

TEST_F(QuestCourse, ItsTimeIsOverForTheServersToo) {
    Enter();
    servers->Stage.StartQuest(Player(), Mushrooms);
    See("SkipSkit");
    // Eleven minutes, one more than the quest has. The skip sends the next request, and by then
    // the servers must count the quest as lost.
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 11 * 60'000);
    Fingers::Tap("SkipSkit");
    See("クエスト失敗…");
}

TEST_F(QuestCourse, TheArrowLeadsPastGoalsThatAreReachedOrHaveNoPlace) {
    constexpr int32_t Spice = 402, Salt = 40201, Bats = 40202;
    Enter();
    servers->Stage.MarkCleared(Player(), {201, 202, 203, 204, 205, 301, 302, 303, 304, 305, 401});
    servers->Stage.StartQuest(Player(), Spice);
    // The distance shown belongs to the goal the arrow has chosen: 18m to the salt, 10m to what
    // comes after it.
    See("18m");
    const auto quest = NodesDB().QueryNodes<QuestInProgressNode>()[0].AcceptedQuest;
    // Three is what the salt asks for. Set back to nothing it must be chosen again, so the arrow
    // doesn't just move on.
    quest->UpdateProgress(Salt, 3);
    See("10m");
    quest->UpdateProgress(Salt, 0);
    See("18m");
    auto& salt =
        const_cast<Data::ExcelQuestEventTable::QuestEvent&>(*Data::Master().ExcelQuestEventTable->Find(Salt));
    salt.DestinationArea = 0;
    // The salt has lost its place in the data, and progress elsewhere lets the arrow choose anew.
    // Although the salt is still wanted, it is passed over.
    quest->UpdateProgress(Bats, 1);
    See("10m");
}

TEST_F(QuestCourse, OneThatBreaksOffInItsClosingStoryIsTakenUpAgain) {
    Enter();
    servers->Stage.StartQuest(Player(), Guardian);
    // Begins with the start's banners, because each break in the story leads back into the quest
    // and not into the story. It has to be won again every time.
    const auto winUntilTheStory = [&] {
        WaitForPlay();
        EXPECT_FALSE(Fingers::Shows("SkipSkit"));
        servers->Stage.WinQuest(Player());
        See("クエストクリア！");
        See("SkipSkit");
    };
    const auto reconnect = [&] {
        See("再接続");
        // The trouble is ended before the button is tapped, or the new connection would meet it
        // too.
        servers->Troubles.Clear();
        Fingers::Tap("再接続");
    };

    winUntilTheStory();
    // The line breaks while the story plays. The second time it is the request at the story's end
    // that is turned away, and the third time nothing stands in the way.
    servers->Tell("game hang-up");
    reconnect();

    winUntilTheStory();
    servers->Tell("Quest.QuestAdvanceState refuse");
    Fingers::Tap("SkipSkit");
    reconnect();

    winUntilTheStory();
    Fingers::Tap("SkipSkit");
    PassTheResult();
    See("ReturnButton");
    Pass(1);
    Fingers::Back();
    ExpectToBeFreeInTown();
}

using QuestWindows = Tovanel::UI::UiTest;

TOUR(QuestWindows, TheRecommendationsGoAfterTenSeconds) {
    using Tovanel::UI::Door, Tovanel::UI::SoloWindowView;
    Need(SoloWindowView::Instantiate(Door{.window = "ui/quest/QuestFailRecommend"})).Open(true, nullptr);
    // As in the field, where he walks already.
    for (int i = 0; i < 4; ++i) {
        Fingers::Wait(0.3);
        Fingers::Tap(glm::vec2(540, 60));
    }
    // With the four waits of 0.3 this makes 8.2 seconds, and the window must still be there. It
    // then has three more to go, which covers ten. Taps outside must neither close it nor start
    // its time afresh.
    Fingers::Wait(7);
    NotePicture("recommendations", 0);
    EXPECT_TRUE(Fingers::Shows("ガチャで武器を手に入れよう"));
    Fingers::WaitUntilGone("QuestFailRecommend", 3);
}

TOUR(QuestWindows, AListOfConditionsScrollsOnlyWhereTheWindowCanGrowNoMore) {
    using namespace Tovanel::UI;
    for (const size_t lines : {1, 30}) {
        QuestConditionOrder order{.ConditionType = QuestConditionType::Accept};
        // Equal requirements, none of them met; only their number matters. One line must give a
        // window under 600 that doesn't scroll, and thirty a taller one that scrolls and still
        // stays within the screen's 1920.
        order.QuestAcceptanceCondition.QuestAcceptanceRequirements.assign(lines, {1, false});
        const SceneObject& window =
            Open("ui/quest/QuestCondition", order, "QuestConditionTransition").Object();
        EXPECT_EQ(window.GetBelow<ScrollView>()->vertical, lines > 1);
        const float height = Fingers::WaitFor("QuestCondition/ScrollWindow").Get<Rectangle>()->Height();
        EXPECT_EQ(height < 600, lines == 1);
        EXPECT_LT(height, 1920);
        NotePicture("conditions of acceptance");
        Fingers::Back();
        Fingers::WaitUntilGone("QuestCondition");
    }
}

TEST(QuestTimeLimit, TheGaugeRunsDownAlsoAcrossMidnight) {
    // A midnight in UTC, twenty thousand days after the epoch, in milliseconds. The limit of 600
    // seconds lies half before it and half after.
    constexpr int64_t Midnight = 20'000LL * 86'400'000;
    const QuestTimeLimitData limit{600, Midnight - 300'000, Midnight + 300'000};
    // Seconds from midnight and the part left. At -150 there are 450 of 600 to go, which is 0.75,
    // and at 150 there are 150, which is 0.25. At -400 the time has not begun and at 400 it is
    // over, so the gauge stays at 1 and at 0.
    for (const auto& [seconds, part] : {std::pair{-400, 1.0f}, {-150, 0.75f}, {150, 0.25f}, {400, 0.0f}})
        EXPECT_FLOAT_EQ(Tovanel::UI::QuestTimeLimitView::PartLeft(limit, Midnight + seconds * 1000), part);
}

}

}
