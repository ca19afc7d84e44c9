#pragma once

#include "platform/animation/Clip.h"
#include "platform/scene/DataAsset.h"
#include "world/views/ViewTypes.h"

namespace World {

struct AnimationData {
    AnimationName Name{};
    Asset<Platform::Clip> Clip;
    FIELDS(Name, Clip);
};

// The clips of a model, or those that a weapon or an emote puts in their place.
class AnimationKit : public DataAsset {
  public:
    std::vector<AnimationData> Animations;
    FIELDS(Animations);

    // The last entry of that name, or none.
    const AnimationData* GetAnimation(AnimationName name) const;
    bool ContainsAnimation(AnimationName name) const { return GetAnimation(name); }
    // Appends all entries, or all of one name, the last first.
    void AddAnimations(std::vector<AnimationData>& list) const;
    void AddAnimations(AnimationName name, std::vector<AnimationData>& list) const;
};

}
