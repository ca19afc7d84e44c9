#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct MentionInvokeInfo {
    int32_t MasterMentionId = 0;
};

// The tutorial has the guide say something.
class MentionInvokeSequencer final : public Sequencer {
    void Setup() override;
};

}
