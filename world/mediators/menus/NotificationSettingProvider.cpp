/*
 * Reads the player's notification settings over HTTP, but writes them over the connection to the
 * game server. The two handlers share no state. An update's success carries no settings, so a
 * caller that wants the stored list has to ask for it.
 */
#include "app/session/AccountAgent.h"
#include "network/http/ProfilesEndpoints.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/menus/NotificationSettingMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveNotificationSettingListRequest(NotificationSettingListResponse success, FailedResponse failed) {
    // The character is looked up at each request, not when the provider is made, so a change of
    // character needs no new provider.
    NotificationSettingListRequest({AccountAgent::CurrentCharacterId()})
        .Send([=](const Network::NotificationSettingListResponse& response) {
            // Network:: is needed because World has a callback type of the same name.
            if (!Succeeded(response, failed, "NotificationSettingListRequest Failed : {0}")) return;
            success(OrEmpty(response.Data->NotificationSettings));
        });
}

void OnReceiveUpdateNotificationSettingRequest(const std::vector<NotificationSetting>& settings,
                                               SuccessResponse success, FailedResponse failed) {
    GameServer::Instance().NotificationProtocol().SendNotificationSettingUpdateRequest(
        settings, [=](int64_t code) {
            // The code alone decides which callback runs; both were copied into the lambda, as the
            // answer may come after this function has returned.
            if (Succeeded(code, failed)) success();
        });
}

struct NotificationSettingProvider : Provider {
    explicit NotificationSettingProvider(NotificationSettingMediator& mediator) {
        mediator.RequestNotificationSettingListHandler = OnReceiveNotificationSettingListRequest;
        mediator.RequestNotificationSettingUpdateHandler = OnReceiveUpdateNotificationSettingRequest;
    }
};
PROVIDER(NotificationSettingProvider, NotificationSettingMediator);

}

}
