#pragma once

#include <array>

#include "world/ecs/components/BattleValues.h"
#include "world/mediators/Mediator.h"

namespace World {

// Whether the deck has a use for an element.
using AnimaAvailability = std::array<bool, Count<Types::Element>()>;
using PlayerAnimaStatusResponse =
    Delegate<void(const AnimaCounts& animas, const AnimaAvailability& availableAnimas)>;

// The player's anima on the battle panel.
struct AnimaGaugeMediator : UIMediator {
    Event<const AnimaCounts&, const AnimaAvailability&> NotifyPlayerAnimaInitialize, NotifyPlayerAnimaUpdated;
    Query<void(PlayerAnimaStatusResponse)> RequestPlayerAnimaStatus;
};

}
