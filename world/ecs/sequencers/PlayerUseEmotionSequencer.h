#pragma once

#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerUseEmotionCondition {
    enum Value {
        RequestUseEmotion = 1,
        RequestUseEmotionFailed = 2,
        RequestUseEmotionSuccess = 3,
        RequestCancelEmotion = 4,
        RequestCancelEmotionFailed = 5,
        RequestCancelEmotionSuccess = 6,
    };
};

// The player asks to play or end an emote, and is answered.
// It carries PlayerUseEmotionCommand.
class PlayerUseEmotionSequencer final : public Sequencer {
    void Setup() override;
};

}
