/*
 * Searches a kit by clip name from back to front, so that a later entry takes precedence over an
 * earlier one of the same name.
 */
#include "world/views/animation/AnimationKit.h"

#include <algorithm>

namespace World {

DATA_ASSET(AnimationKit);

const AnimationData* AnimationKit::GetAnimation(AnimationName name) const {
    const auto found = std::ranges::find(Animations.rbegin(), Animations.rend(), name, &AnimationData::Name);
    // The pointer leads into Animations itself and holds only until that list changes.
    return found == Animations.rend() ? nullptr : &*found;
}

void AnimationKit::AddAnimations(std::vector<AnimationData>& list) const {
    list.insert(list.end(), Animations.rbegin(), Animations.rend());
}

void AnimationKit::AddAnimations(AnimationName name, std::vector<AnimationData>& list) const {
    std::copy_if(Animations.rbegin(), Animations.rend(), std::back_inserter(list),
                 [&](const AnimationData& animation) { return animation.Name == name; });
}

}
