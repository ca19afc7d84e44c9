#pragma once

#include <array>

#include "world/views/ViewTypes.h"

namespace Platform {
class ClipPlayer;
}

namespace World {

struct AnimationData;

// Kits that are searched before a model's own, the later one first.
using AnimationOverrides = std::array<Asset<AnimationKit>, 2>;
inline constexpr size_t WeaponOverrideSlot = 0, EmoteOverrideSlot = 1;

// Plays one named clip at a time on a model, without blending. Until CreatePlayable it does nothing.
class AnimationSystem : public Component {
  public:
    bool IsValid() const { return bool(_player); }
    // Takes the kit that the model has now. False when it is valid already.
    bool CreatePlayable();
    void DestroyPlayable();

    // From the start, also when it is playing. A replacement wins only within the kit that has it. Without
    // such a clip the answer is false, and the former one goes on.
    bool Play(AnimationName name, AnimationName replacement, const AnimationOverrides& overrides);
    bool Play(AnimationName name, const AnimationOverrides& overrides) {
        return Play(name, AnimationName::None, overrides);
    }
    void Stop();
    bool Contains(AnimationName name, const AnimationOverrides& overrides) const;

    // A clip that has come to its end still counts: it holds its last pose.
    bool IsPlaying() const;
    bool IsPlaying(AnimationName name) const;
    // Past 1 in a loop; 1 without a clip.
    float GetNormalizedTime() const;

    // Goes on by this, and takes the pose now.
    void Evaluate(double seconds);
    void SetAnimationSpeed(float speed);
    // Nothing uses it yet.
    float GetAnimationSpeed() const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { DestroyPlayable(); }

  private:
    const AnimationData* GetAnimation(AnimationName name, AnimationName replacement,
                                      const AnimationOverrides& overrides) const;

    Ref<ClipPlayer> _player;
    Asset<AnimationKit> _animations;
    AnimationName _currentAnimation{};
};

}
