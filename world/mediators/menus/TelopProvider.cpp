/*
 * Brings the ticker's articles to the mediator in two ways: over HTTP when they are asked for, and
 * by the game server's notification when they are published. The notification carries the articles
 * themselves, so no request has to follow it.
 */
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/menus/TelopMediator.h"

namespace World {

namespace {

using namespace Network;

void OnReceiveTelopArticleListRequest(TelopArticleListResponse success, FailedResponse failed) {
    TelopArticleListRequest().Send([=](const Network::TelopArticleListResponse& response) {
        // A failure goes to the failure callback through the check, and Data is not touched.
        if (SucceededUnlogged(response, failed)) success(OrEmpty(response.Data->TelopArticles));
    });
}

struct TelopProvider : Provider {
    explicit TelopProvider(TelopMediator& mediator) {
        mediator.RequestTelopArticleHandler = OnReceiveTelopArticleListRequest;
        Keep(Relay(GameServer::Instance().TelopProtocol().OnArticlesPublishNotification,
                   mediator.NotifyTelopArticleList));
    }
};
PROVIDER(TelopProvider, TelopMediator);

}

}
