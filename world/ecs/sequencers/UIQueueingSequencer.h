#pragma once

#include "platform/core/Routine.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct UIQueueingInfo {
    Platform::Routine<> Routine;  // the receiver moves it out
};

// A presentation takes its place in the queue of those that need the whole screen.
class UIQueueingSequencer final : public Sequencer {
    void Setup() override;
};

}
