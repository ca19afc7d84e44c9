/*
 * Declares a bag of emotion ids with an event for its changes, and the node and factory for it.
 */
#pragma once

#include <vector>

#include "world/ecs/entities/PlainFactory.h"

namespace World {

struct IEmotionBagComponent : virtual IComponent {
    Event<> OnBagUpdated;
    // Only the methods raise OnBagUpdated; a change made here directly goes unnoticed by
    // listeners.
    std::vector<int32_t> Emotions;  // master ids

    void SetBag(std::vector<int32_t> masterEmotionIds);
    // Nothing uses it yet.
    void AddEmotion(int32_t masterEmotionId);
    bool ContainsEmotion(int32_t masterEmotionId) const;
};

struct EmotionBagNode : Node {
    Ref<IEmotionBagComponent> EmotionBag;
    FIELDS(EmotionBag);
};

struct EmotionBagFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    EmotionBagNode& Build(int64_t id);
};

}
