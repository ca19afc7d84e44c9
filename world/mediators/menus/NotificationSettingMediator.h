#pragma once

#include <vector>

#include "network/records/News.h"
#include "world/mediators/Mediator.h"

namespace World {

using NotificationSettingListResponse = Delegate<void(const std::vector<Types::NotificationSetting>&)>;

// What the player wants to be told of, on the servers.
struct NotificationSettingMediator : NetworkMediator {
    Query<void(NotificationSettingListResponse, FailedResponse)> RequestNotificationSettingListHandler;
    Request<void(const std::vector<Types::NotificationSetting>&, SuccessResponse, FailedResponse)>
        RequestNotificationSettingUpdateHandler;
};

}
