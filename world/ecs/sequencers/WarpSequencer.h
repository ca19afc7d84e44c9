#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct WarpStep {
    enum Value { RequestEntryWarpPoint = 0 };
};

struct WarpRequestInformation {
    enum class RequestStep { Request, Responce, FailedResponce };

    RequestStep Step{};
};

// A warp has been asked for, granted or refused.
class WarpSequencer final : public Sequencer {
    void Setup() override;
};

}
