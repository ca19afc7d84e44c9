#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

using PlayerCollectionStatusResponse = Delegate<void(int64_t collectionLevel)>;

// The player's collection level, for the menus. Nothing asks for it yet.
struct PlayerCollectionStatusMediator : UIMediator {
    Event<int64_t /*collectionLevel*/> NotifyPlayerCollectionStatusUpdated;
    Query<void(PlayerCollectionStatusResponse, LogicFailedResponse)> RequestPlayerCollectionStatus;
};

}
