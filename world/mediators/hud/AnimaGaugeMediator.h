#pragma once

#include <array>
#include <cstdint>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"

namespace World {

// By element: how much the player holds, and whether the deck has a use for it.
using AnimaCounts = std::array<int32_t, Count<Types::Element>()>;
using AnimaAvailability = std::array<bool, Count<Types::Element>()>;
using PlayerAnimaStatusResponse =
    Delegate<void(const AnimaCounts& animas, const AnimaAvailability& availableAnimas)>;

// The player's anima on the battle panel.
struct AnimaGaugeMediator : UIMediator {
    Event<const AnimaCounts&, const AnimaAvailability&> NotifyPlayerAnimaInitialize, NotifyPlayerAnimaUpdated;
    Request<void(PlayerAnimaStatusResponse)> RequestPlayerAnimaStatus;
};

}
