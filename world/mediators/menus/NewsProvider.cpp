/*
 * Answers the request for the list of news over HTTP, and passes the game server's publish
 * notifications on to the mediator. The two paths are separate: a notification brings at most the
 * time of the next reload, so a receiver that wants the articles has to send the request.
 */
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/menus/NewsMediator.h"

namespace World {

namespace {

using namespace Network;

void OnReceiveNewsArticleListRequest(NewsArticleListResponse success, FailedResponse failed) {
    NewsArticleListRequest().Send([=](const Network::NewsArticleListResponse& response) {
        // Data is read only past this check; on a failure the check has been given the failure
        // callback and the success callback is left alone.
        if (!SucceededUnlogged(response, failed)) return;
        success(OrEmpty(response.Data->NewsArticles), response.Data->NextReloadNewsArticlesAt);
    });
}

struct NewsProvider : Provider {
    explicit NewsProvider(NewsMediator& mediator) {
        mediator.RequestNewsArticleList = OnReceiveNewsArticleListRequest;
        Keep(Relay(GameServer::Instance().NewsProtocol().OnArticlePublishNotification,
                   mediator.NotifyNewsArticlePublish));
    }
};
PROVIDER(NewsProvider, NewsMediator);

}

}
