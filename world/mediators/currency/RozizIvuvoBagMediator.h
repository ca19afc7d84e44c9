#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// The balance of the bought currency, whenever the game server changes it.
struct RozizIvuvoBagMediator : NetworkMediator {
    Event<int64_t /*balance*/> NotifyRozizIvuvoUpdateHandler;
};

}
