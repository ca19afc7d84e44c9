#pragma once

#include <vector>

#include "network/records/News.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/menus/NotificationSettingMediator.h"

namespace World {

// What the player wants to be told of, for the toasts and their settings.
struct PlayerNotificationSettingMediator : UIMediator {
    Event<const std::vector<Types::NotificationSetting>&> NotifyUpdateNotificationSettingHandler;
    Query<void(NotificationSettingListResponse, FailedResponse)> RequestNotificationSettingList;
    Request<void(const std::vector<Types::NotificationSetting>&, SuccessResponse, FailedResponse)>
        RequestUpdateNotificationSetting;
};

}
