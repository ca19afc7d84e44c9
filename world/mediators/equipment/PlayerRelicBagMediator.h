#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "world/ecs/components/RelicInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

using RelicBagResponse = Delegate<void(const std::vector<std::shared_ptr<RelicInfo>>& relicBag)>;

// The player's relics, for the menus.
struct PlayerRelicBagMediator : UIMediator {
    Query<void(RelicBagResponse, LogicFailedResponse)> RequestPlayerRelicBag;
    // Loads nothing. Nothing uses it yet.
    Request<std::shared_ptr<RelicInfo>(int32_t masterAccessoryId)> TryGetRelicFromPlayerRelicBag;
};

}
