/*
 * Replaces and searches the list of emotions, and raises an event when the list changes.
 */
#include "world/ecs/entities/holdings/EmotionHoldings.h"

#include <algorithm>

namespace World {

void IEmotionBagComponent::SetBag(std::vector<int32_t> masterEmotionIds) {
    Emotions = std::move(masterEmotionIds);
    // Comes after the new list is in place, and even when the same ids arrive again.
    OnBagUpdated.Raise();
}

void IEmotionBagComponent::AddEmotion(int32_t masterEmotionId) {
    if (ContainsEmotion(masterEmotionId)) return;
    Emotions.push_back(masterEmotionId);
    OnBagUpdated.Raise();
}

bool IEmotionBagComponent::ContainsEmotion(int32_t masterEmotionId) const {
    return std::ranges::find(Emotions, masterEmotionId) != Emotions.end();
}

EmotionBagNode& EmotionBagFactory::Build(int64_t id) {
    return BuildPlain<EmotionBagNode, IEmotionBagComponent>(id);
}

}
