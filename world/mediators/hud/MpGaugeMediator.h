#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <optional>

#include "world/mediators/Mediator.h"

namespace World {

using PlayerCurrentMpStatusResponse = Delegate<void(int32_t mp, int32_t maxMp)>;

// The player's MP on the battle panel.
struct MpGaugeMediator : UIMediator {
    Event<int32_t /*mp*/, int32_t /*maxMp*/> NotifyMpGaugeInitialize, NotifyPlayerMpUpdated;
    // The engine asks the gauges to catch up, and each tells the MP that it then shows.
    Event<const Delegate<void(int32_t mp)>& /*onCompleted*/,
          const std::optional<glm::vec3>& /*mpBallDropPosition*/>
        RequestMpGaugeApplyStatusToView;
    Query<void(PlayerCurrentMpStatusResponse)> RequestCurrentMpStatus;
};

}
