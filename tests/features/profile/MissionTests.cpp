/*
 * Tests the mission and news tabs, from small rules on dates and addresses up to whole tours
 * through the screens. The tours tap as a player would, while progress and trouble are brought
 * about directly on the servers' side. Results are checked on the screen and, for received
 * rewards, in what the servers have stored. A trouble set with Tell is meant to hold until Forget,
 * so the order of these calls and of RestartGame and Enter decides which requests it meets.
 */
#include "features/notices/SimpleNotificationView.h"
#include "features/profile/missions/MissionRows.h"
#include "features/profile/news/NewsRules.h"
#include "server/content/Menus.h"
#include "server/field/Realm.h"
#include "server/quests/Deeds.h"
#include "server/shop/News.h"
#include "tests/features/rewards/Reveal.h"
#include "tests/features/social/SocialTest.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"

namespace Tovanel::UI {

namespace {

using Phase = MissionSchedule::Phase;

constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;
// The first of March, 9:00 in Japan.
constexpr int64_t Now = 1'772'323'200'000;

class MissionSchedules : public UiTest {};

TEST_F(MissionSchedules, SayWhereAnEventStands) {
    const auto open = [](int64_t left) { return MissionSchedule{.Now = Now, .TimeLeft = left}; };
    const auto closed = [](int64_t start, std::optional<int64_t> receiptEnd, bool isAnnounced) {
        return MissionSchedule{Now, {}, start, receiptEnd, isAnnounced};
    };
    // Time left is told in its largest whole unit, rounded down: 2 days and 5 hours read as 2
    // days, half a minute as 0 minutes. The end of the receipt is given in Japan's time: a day and
    // five minutes after 3/1 9:00 is 3/2 9:05. A receipt that ends exactly at Now is already over.
    // Before the start, the announcement flag decides between Announced and Over with an empty
    // text.
    const std::tuple<MissionSchedule, Phase, std::string> cases[] = {
        {open(2 * Day + 5 * Hour), Phase::Open, "あと2日"},
        {open(3 * Hour + 20 * Minute), Phase::Open, "あと3時間"},
        {open(Minute / 2), Phase::Open, "あと0分"},
        {closed(Now - Day, Now + Day + 5 * Minute, true), Phase::Receipt, "報酬は日本時間 3/2 9:05まで"},
        {closed(Now - Day, Now, true), Phase::Over, "終了しました"},
        // Between two windows the period of receipt has not begun.
        {closed(Now + Hour, Now + Day, true), Phase::Announced, "日本時間 3/1 10:00から"},
        {closed(Now + Hour, Now + Day, false), Phase::Over, ""},
    };
    for (const auto& [schedule, phase, text] : cases) {
        EXPECT_EQ(schedule.Text(), text);
        EXPECT_EQ(schedule.CurrentPhase(), phase) << text;
    }
}

class MissionTab : public SocialTest {
  protected:
    // Reads the state from the servers' record and not from the screen, so a row that merely
    // vanished doesn't pass for a received reward. A mission missing from the record counts as
    // Unreleased.
    Types::MissionState StateOf(int64_t masterMissionId) const {
        for (const Types::ReleasedMission& it : servers->Stage.Of(me).Missions)
            if (it.MasterMissionId == masterMissionId) return it.State;
        return Types::MissionState::Unreleased;
    }

    // Counts a deed for the player on the servers without playing it; the client has to learn of
    // the progress from them.
    void Do(const Server::Deed& deed) { Server::Count(Need(servers->Realm.Find(me)), {deed}); }

    // Goes through the reveal of a reward until its close button can be had, then waits for the
    // result to go, so that the next tap doesn't land on it. Without a caption no pictures are
    // taken.
    void PassTheReveal(const char* caption = nullptr) {
        if (caption) NotePicture(caption + std::string(": reveal"), 2);
        HurryUntil(RevealLeadsTo("CloseButton"), "the result");
        if (caption) NotePicture(caption + std::string(": result"));
        Fingers::Tap("CloseButton");
        Fingers::WaitUntilGone("CloseButton");
    }
};

TOUR(MissionTab, MissionsAreBrowsedAndTheirRewardsReceivedOneByOneOrAllAtOnce) {
    constexpr const char *FirstHunt = "「はじめての討伐」をクリア", *LevelFive = "ソードマンをレベル5にする";
    Fingers::Tap("MissionTab");
    Fingers::Tap("FieldKind");
    Fingers::WaitFor("MissionRow/NewMark");
    // A look at the news leaves the mark; another kind of missions, or the groups, end it.
    Fingers::Tap("NewsTab");
    Fingers::Tap("MissionTab");
    Fingers::WaitFor("MissionRow/NewMark");
    Fingers::Tap("GroupListButton");
    NotePicture("missions: groups of fields");
    Fingers::Tap("ルルカ島の腕だめし");
    Fingers::WaitFor("スライムを10匹倒す");
    NotePicture("missions: of a field");
    Fingers::Tap("RewardCard");
    Fingers::PlaceOf("OtherDescription/Close");
    NotePicture("missions: a reward");
    Fingers::Back();
    Fingers::Tap("EventKind");
    Fingers::Tap("FieldKind");
    Fingers::WaitFor("スライムを10匹倒す");
    EXPECT_FALSE(Fingers::Shows("MissionRow/NewMark"));

    // A refused receipt brings the row back.
    Fingers::Tap("PlayerKind");
    NotePicture("missions: the player's");
    // The refusal is set before the tap and lifted before the second one, which has to succeed
    // with the very same row.
    servers->Tell("Mission refuse");
    Fingers::Tap("ReceiveButton");
    Fingers::WaitFor("うまくいきませんでした");
    Fingers::WaitFor(FirstHunt);
    servers->Forget();
    Fingers::Tap("ReceiveButton");
    PassTheReveal("a mission's reward");
    EXPECT_EQ(StateOf(1001), Types::MissionState::RewardReceived);
    EXPECT_FALSE(Fingers::Shows(FirstHunt));

    // Level 5 completes mission 1010 while the player's page is open. This time the reward is
    // taken through the badge instead of the row.
    servers->Stage.RaiseToLevel(me, 5);
    Fingers::WaitFor("MissionStateBadge");
    Fingers::Wait(2);
    Fingers::Tap("BadgeReceiveButton");
    PassTheReveal();
    EXPECT_EQ(StateOf(1010), Types::MissionState::RewardReceived);
    Fingers::WaitUntilGone(LevelFive, 1);
    EXPECT_FALSE(Fingers::Shows("MissionStateBadge"));

    // The other two kinds: all at once from the list of groups, and one from within its group.
    Fingers::Tap("EventKind");
    // Both deeds are counted while the events are shown. Ten kills fulfil the field mission for 10
    // slimes, which is why the other tab gets a mark, and five meals fulfil the event's mission,
    // whose count runs to 5.
    Do({Types::QuestEventTriggerKind::KillCreature, 1, 10});
    Do({Types::QuestEventTriggerKind::CreateFood, 1, 5});
    Fingers::WaitFor("FieldKind/NewMark");
    Fingers::WaitFor("竜のごちそうシチューを作る");
    NotePicture("missions: of an event");
    Fingers::Tap("GroupListButton");
    Fingers::WaitFor("GroupRow/あと");
    NotePicture("missions: groups of events");
    Fingers::Tap("BadgeReceiveButton");
    PassTheReveal();
    EXPECT_EQ(StateOf(2001), Types::MissionState::RewardReceived);
    EXPECT_FALSE(Fingers::Shows("EventKind/NewMark"));
    Fingers::Tap("FieldKind");
    Fingers::Tap("ReceiveButton");
    PassTheReveal();
    EXPECT_EQ(StateOf(101), Types::MissionState::RewardReceived);
    EXPECT_FALSE(Fingers::Shows("MissionStateBadge"));

    Fingers::Tap("NewsTab");
    // The tab is already open, so the new article has to appear through the publication alone,
    // without another tap.
    servers->Menus.News.push_back({.Id = 3, .Title = "号外", .From = "2026-02-01", .Link = "news"});
    Server::PublishNews(*servers);
    Fingers::WaitFor("号外");
    Fingers::Tap("くわしく");
    Fingers::WaitFor("WebViewPopup");
    Fingers::Tap("WebViewPopup/Close");

    // The next ones come out while the list of these is on its way.
    servers->Http.Spoil(
        [this, isOut = false](const Server::HttpRequest& request, Server::HttpAnswer& answer) mutable {
            // The path is tested first, so other requests don't use up the flag. The flag lives on
            // in the mutable lambda and lets one list request through to the lines below; without
            // it, each later request would add the article and publish again.
            if (!request.Path.ends_with("/news/article/list") || std::exchange(isOut, true)) return;
            answer.Delay = 2;
            servers->Menus.News.push_back({.Id = 4, .Title = "続報", .From = "2026-02-01"});
            Server::PublishNews(*servers);
        });
    // This publication makes the client ask for the list, and the handler above publishes once
    // more during that request. The second article shows only if the client asks again.
    Server::PublishNews(*servers);
    Fingers::WaitFor("続報", 20);
}

TEST_F(MissionTab, WhoWatchesAnEventsRoundEndHasTheMissionsOfTheNext) {
    RestartGame();
    // The clock is set between the restart and the login, half a minute before the round ends,
    // which leaves time to count 3 of 5 first.
    Clock::SetUtcMilliseconds(servers->Menus.MissionEvents.at(0).ScheduleRecord()->EndAt - Minute / 2);
    Enter();
    Fingers::Tap("MissionTab");
    Fingers::Tap("EventKind");
    Do({Types::QuestEventTriggerKind::CreateFood, 1, 3});
    Fingers::WaitFor("3/5");
    // The round ends within the 40 seconds allowed, and the count starts anew. The 2 meals that
    // follow must give 2/5; had the old 3 been carried over, it would be 5/5. The restart shows
    // that the servers count the same.
    Fingers::WaitFor("0/5", 40);
    Do({Types::QuestEventTriggerKind::CreateFood, 1, 2});
    Fingers::WaitFor("2/5");
    RestartGame();
    Enter();
    Fingers::Tap("MissionTab");
    Fingers::Tap("EventKind");
    Fingers::WaitFor("2/5");
}

TEST_F(MissionTab, NoPageTurnsWhenItsMissionsComeLate) {
    RestartGame();
    servers->Tell("/mission late 8");
    Enter();
    Fingers::Tap("MissionTab");
    // The kinds are switched before the missions have come. The last tap leaves the player's page
    // open, which is the one checked after the wait.
    for (const char* kind : {"PlayerKind", "EventKind", "PlayerKind"}) Fingers::Tap(kind);
    Fingers::Wait(1);
    EXPECT_FALSE(Fingers::Shows("0%"));
    Fingers::Wait(40);
    EXPECT_TRUE(Fingers::Shows("「はじめての討伐」をクリア"));
    Fingers::Tap("EventKind");
    EXPECT_TRUE(Fingers::Shows("イベントミッション")) << "no group has opened by itself";
}

TEST_F(MissionTab, MissionsThatCouldNotBeHadAtTheLoginComeLater) {
    RestartGame();
    servers->Tell("/mission error 1");
    Enter();
    Fingers::Tap("MissionTab");
    Fingers::WaitFor("読み込めませんでした");
    Fingers::Wait(1);
    // The failure is told by a single notice on the screen, not by several at once.
    EXPECT_EQ(std::ranges::count_if(FindAll<SimpleNotificationView>(), &Component::IsActiveAndEnabled), 1);
    Fingers::Tap("PlayerKind");
    Fingers::Wait(5);
    // An empty list may not be claimed while the missions are unknown. After Forget they have to
    // arrive by themselves, without a tap.
    EXPECT_FALSE(Fingers::Shows("ここにミッションはありません"));
    servers->Forget();
    Fingers::WaitFor("「はじめての討伐」をクリア", 20);
    Fingers::WaitFor("MissionStateBadge", 20);
    Fingers::Tap("FieldKind");
    Fingers::WaitFor("ルルカ島の腕だめし");

    // By now the tries are far between, but for who looks.
    RestartGame();
    servers->Tell("/mission error 1");
    Enter();
    Fingers::Tap("MissionTab");
    // The long wait lets the pauses between tries grow. Leaving the tab and coming back must then
    // bring the groups within 3 seconds.
    Fingers::Wait(65);
    Fingers::Tap("NewsTab");
    servers->Forget();
    Fingers::Tap("MissionTab");
    Fingers::WaitFor("GroupRow", 3);

    RestartGame();
    // Here just the player's missions fail. The badge has to stay away until they are known and
    // then appear with no tab opened.
    servers->Tell("/mission/player error 1");
    Enter();
    Fingers::Wait(1);
    EXPECT_FALSE(Fingers::Shows("MissionStateBadge"));
    servers->Forget();
    Fingers::WaitFor("MissionStateBadge", 20);
}

TEST(News, AnArticleIsShownFromItsFirstMomentUntilBeforeItsLast) {
    // The moment asked for is 100. Article 1 starts at 100 and is shown, 2 starts at 101 and is
    // not; 3 ends at 100 and is gone, 4 ends at 101 and still stands.
    const auto shown = PublishedArticles({{.Id = 1, .PublishedAt = 100},
                                          {.Id = 2, .PublishedAt = 101},
                                          {.Id = 3, .PublishedEndAt = 100},
                                          {.Id = 4, .PublishedEndAt = 101}},
                                         100);
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown[0].Id, 1);
    EXPECT_EQ(shown[1].Id, 4);
}

TEST(News, AddressesFromTheServerAreNotTrusted) {
    EXPECT_EQ(AnnouncedPictureSize("https://a.example/p.png?v=2&nasz=640x360&w"), glm::vec2(640, 360));
    // No size comes from a text outside the query, from a missing height, from an empty value or
    // from a number too large to hold. The result is then empty rather than zero.
    for (const char* url :
         {"https://a.example/nasz=640x360", "?nasz=640x", "?nasz=", "?nasz=99999999999999x1"})
        EXPECT_FALSE(AnnouncedPictureSize(url)) << url;
    // The scheme is compared without regard to case; other schemes, plain words and an empty text
    // are refused.
    EXPECT_TRUE(IsWebUrl("HTTPS://a.example/"));
    for (const char* url : {"file:///etc/passwd", "mailto:a@a.example", "Olga", ""})
        EXPECT_FALSE(IsWebUrl(url)) << url;
}

}

}
