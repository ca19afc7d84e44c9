#pragma once

#include <cstdint>
#include <vector>

#include "world/mediators/Mediator.h"

namespace World {

// Emotes: the player's own, those that others play, and those that the player has.
struct EmotionMediator : NetworkMediator {
    Event<int64_t /*unitId*/, int32_t /*masterEmotionId*/> NotifyCharacterExecuteEmotion;
    // It was playing before the player came.
    Event<int64_t /*unitId*/, int32_t /*masterEmotionId*/> NotifyCharacterExecutingEmotion;
    Event<int64_t /*unitId*/> NotifyCharacterStopEmotion;
    Event<const std::vector<int32_t>& /*masterEmotionIds*/> NotifyPlayerEmotionBag;
    Request<void(int32_t masterEmotionId, SuccessResponse, FailedResponse)> RequestPlayerStartEmotion;
    Request<void(SuccessResponse, FailedResponse)> RequestPlayerStopEmotion;
};

}
