/*
 * Tests how telop articles are put in order and how they reach the screen. One test hands articles
 * straight to the scheduler and compares the order and times that come out. The others set the
 * server's articles, enter the game, change them and publish, so that the client has to replace or
 * withdraw what it was showing.
 */
#include "features/notices/Telop.h"
#include "platform/core/Format.h"
#include "server/content/Menus.h"
#include "server/shop/News.h"
#include "tests/TestGame.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"

namespace Tovanel::UI {

namespace {

using enum Types::TelopPriority;

TEST(TelopSchedule, NoArticleHidesOneOfAHigherRank) {
    // The second argument stands at 5. A Realtime article cuts a Scheduled one short: 9-12 ends at
    // 10 when the other starts there, and nothing of it returns after 11. In the last case 1-4 is
    // over by 5 and 9-9 has no length, so 2-8 alone remains.
    const std::pair<std::vector<Types::TelopArticle>, const char*> cases[] = {
        {{{1, "a", 9, 12, Scheduled}, {2, "b", 10, 11, Realtime}}, "a9-10 b10-11 "},
        {{{1, "a", 9, 12, Scheduled}, {2, "b", 9, 11, Scheduled}}, "b9-11 a11-12 "},
        {{{1, "a", 9, 10, Scheduled}, {2, "b", 9, 11, Scheduled}}, "b9-11 a9-10 "},
        {{{1, "a", 1, 4, Realtime}, {2, "b", 2, 8, Scheduled}, {3, "c", 9, 9, Realtime}}, "b2-8 "}};
    for (const auto& [articles, expected] : cases) {
        std::string schedule;
        for (const Types::TelopArticle& article : ScheduleTelops(articles, 5))
            schedule +=
                Platform::Format("{0}{1}-{2} ", article.Message, article.PublishedAt, article.PublishedEndAt);
        EXPECT_EQ(schedule, expected);
    }
}

class Telop : public TestGame {};

TEST_F(Telop, WhatIsPublishedSinceTheListWasAskedForHolds) {
    servers->Menus.Telops = {{.Id = 1, .Message = "これから", .From = "2000-01-01", .To = "2100-01-01"}};
    // The list is held back so that the text changes while the first answer is outstanding; the
    // newer text has to win.
    servers->Tell("/telop/article/list late 5");
    Enter();
    servers->Menus.Telops[0].Message = "中止です";
    Server::PublishNews(*servers);
    Pass(8, 0.25);
    EXPECT_TRUE(Fingers::Shows("中止です"));
}

TOUR(Telop, ATelopShowsItsLinesUntilItIsWithdrawnAndNewsLeadToTheirPage) {
    servers->Menus.Telops = {
        {.Id = 1, .Message = "一行目\r\n二行目", .From = "2000-01-01", .To = "2100-01-01"}};
    servers->Tell("/news/article/list error 1");
    Enter();
    Fingers::WaitFor("一行目");
    NotePicture("telop", 3);
    Pass(10, 0.25);
    EXPECT_TRUE(Fingers::Shows("二行目"));
    servers->Menus.Telops.clear();
    Server::PublishNews(*servers);
    Fingers::WaitUntilGone("TelopItem", 1);

    Fingers::Wait(1);
    EXPECT_TRUE(Fingers::Shows("お知らせを読み込めませんでした"));
    // The trouble has to end before the tab is opened again, since the news are expected to load
    // on that visit.
    servers->Forget();
    Fingers::Tap("MissionTab");
    Fingers::Tap("NewsTab");
    Fingers::WaitFor("港町ルルカ、開港！");
    NotePicture("news");
    Fingers::Tap("ButtonGo");
    Fingers::WaitFor("WebView");
    NotePicture("news: its page");
    Fingers::Tap("冒険のはじめかた");
    Fingers::WaitFor("動かしかた");
    NotePicture("news: a link");
    Fingers::Tap("Close");
    Fingers::WaitUntilGone("WebView");
}

}

}
