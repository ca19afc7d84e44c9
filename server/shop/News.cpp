/*
 * Gives the game its news articles and the telops, both built from the menus anew at each request
 * and measured against the present time. PublishNews reaches the heroes in the realm without being
 * asked: for news they get only a notice with the time, for telops the whole list.
 */
#include "server/shop/News.h"

#include <algorithm>

#include "data/masterdata/EventScheduleExtensions.h"
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "server/Subjects.h"
#include "server/content/Menus.h"
#include "server/field/Realm.h"

namespace Server {

using namespace Network;

namespace {

// In milliseconds, like the moments it is added to.
constexpr int64_t OneDay = 24 * 3'600'000;

// Those that are out, the newest first.
std::vector<NewsArticle> NewsOf(const Servers& servers) {
    std::vector<NewsArticle> news;
    for (const Menus::Article& article : servers.Menus.News) {
        // A start is required, as value() throws without one; the end may be missing.
        NewsArticle record{.Id = article.Id,
                           .Icon = article.Icon,
                           .Title = article.Title,
                           .Message = article.Message,
                           .PublishedAt = Menus::MomentOf(article.From).value(),
                           .PublishedEndAt = Menus::MomentOf(article.To)};
        // An article whose end is exactly now is still out.
        if (record.PublishedAt > Now() || record.PublishedEndAt.value_or(Now()) < Now()) continue;
        if (!article.Link.empty()) {
            record.LinkUrl = servers.Url() + "/pages/" + article.Link;
            record.LinkOpenWay = NewsLinkOpenWay::Webview;
        }
        news.push_back(record);
    }
    // The id decides between articles published at the same moment, the higher one first.
    std::ranges::sort(news, std::greater(),
                      [](const NewsArticle& it) { return std::pair(it.PublishedAt, it.Id); });
    return news;
}

// When the next one comes out.
std::optional<int64_t> NextNews(const Menus& menus) {
    std::optional<int64_t> next;
    for (const Menus::Article& article : menus.News) {
        const int64_t at = Menus::MomentOf(article.From).value();
        // For the first one found, value_or compares the moment with itself; later ones replace it
        // only when they are earlier.
        if (at > Now()) next = std::min(at, next.value_or(at));
    }
    return next;
}

// A telop with several open periods gives one record for each, all with the same id.
std::vector<TelopArticle> TelopsOf(const Menus& menus) {
    std::vector<TelopArticle> telops;
    for (const Menus::Telop& telop : menus.Telops) {
        const EventSchedule schedule{.StartAt = Menus::MomentOf(telop.From).value(),
                                     .EndAt = Menus::MomentOf(telop.To).value_or(INT64_MAX),
                                     .OpenPeriods = Menus::OpenPeriodsOf(telop.Hours)};
        // Also those that begin while they play.
        for (const auto& [from, end] :
             Data::EventScheduleExtensions::StartDateTimeList(schedule, Now(), Now() + OneDay)) {
            int64_t to = end;
            // The time to show runs from the start, or from now if that has passed. With 30
            // seconds, a period from 10:00 to 12:00 asked for at 11:00 ends at 11:00:30, and each
            // later request within the period begins the 30 seconds anew.
            if (telop.Seconds) to = std::min(to, std::max(from, Now()) + *telop.Seconds * 1000);
            // Leaves out what is already over and what begins only after a day.
            if (to > Now() && from < Now() + OneDay)
                telops.push_back({telop.Id, telop.Message, from, to,
                                  telop.Urgent ? TelopPriority::Realtime : TelopPriority::Scheduled});
        }
    }
    return telops;
}

}

void PublishNews(Servers& servers) {
    for (const auto& hero : servers.Realm.Heroes()) {
        // The games are to fetch them now.
        hero->Tell(servers.Game.News->OnArticlePublishNotification, std::optional(Now()));
        hero->Tell(servers.Game.Telop->OnArticlesPublishNotification, TelopsOf(servers.Menus));
    }
}

void AnswerNews(Servers& servers) {
    // The moment of the next article goes along with the list, and is empty when none is to come.
    servers.Api.Answer<NewsArticleList>(
        [&servers](const auto&, auto& answer) { answer = {NewsOf(servers), NextNews(servers.Menus)}; });
    servers.Api.Answer<TelopArticleList>(
        [&servers](const auto&, auto& answer) { answer.TelopArticles = TelopsOf(servers.Menus); });
}

}
