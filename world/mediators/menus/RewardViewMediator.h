#pragma once

#include <memory>

#include "world/mediators/Mediator.h"

namespace World {

struct RewardViewInfo;

// The window that reveals rewards. It hands back the very info that it was shown.
struct RewardViewMediator : UIMediator {
    Event<const std::shared_ptr<const RewardViewInfo>&> NotifyShowReward;
    Request<void(const std::shared_ptr<const RewardViewInfo>&)> NotifyHideReward;
};

}
