#pragma once

#include <cstdint>
#include <vector>

#include "world/mediators/Mediator.h"

namespace World {

// The emotes in the chat's input bar.
struct EmotionPanelMediator : UIMediator {
    Event<bool /*isBlock*/> NotifyBlockEmotionInputAccess;
    Event<const std::vector<int32_t>& /*masterEmotionIds*/> NotifyPlayerEmotionBagUpdate;
    Request<void(int32_t masterEmotionId)> RequestPlayerExecuteEmotion;
};

}
