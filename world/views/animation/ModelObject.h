#pragma once

#include <span>

#include "foundation/ManagedBehaviour.h"
#include "world/views/animation/AnimationKit.h"

namespace Platform {
class ClipPlayer;
}

namespace World {

// The top of an animated model. It owns the player of its clips.
class ModelObject : public Foundation::ManagedBehaviour {
  public:
    // With `forceCreate` it has forgotten what it played.
    ClipPlayer& GetClipPlayer(bool forceCreate);

    void OnDisabled() override;
    void OnDestroyed() override;

  private:
    Ref<ClipPlayer> _player;
};

class UnitModelObject : public ModelObject {};

// Holds the kit that a model plays from.
class ModelAnimationState : public Component {
  public:
    const Asset<AnimationKit>& GetAnimationKit() const { return _animationKit; }
    // False when it is the one that it had.
    bool SetAnimationKit(Asset<AnimationKit> animationKit);

    std::span<const AnimationData> GetAnimationData() const;
    const AnimationData* GetAnimationData(AnimationName name) const;

    FIELDS(_animationKit);

  private:
    Asset<AnimationKit> _animationKit;
};

}
