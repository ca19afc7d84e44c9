#pragma once

#include "world/views/animation/AnimationSystem.h"
#include "world/views/animation/UnitControllerState.h"

namespace World {

class ModelAnimationState;

// On a weapon or an accessory that has clips of its own: plays those of the same names as its unit.
class ModelController : public Component {
  public:
    void Initialize();
    void SetAnimations(Asset<AnimationKit> kit);
    void SetAnimationOverrides(Asset<AnimationKit> kit, size_t index);
    void SetAnimationSpeed(float speed);

    void Play(AnimationName animationName);
    void SetState(UnitControllerState state) { Play(GetAnimationName(state)); }

    static AnimationName GetAnimationName(UnitControllerState state);
    static AnimationName GetNextAnimationName(AnimationName current);

    void OnCreated() override { Initialize(); }
    void OnLateUpdate() override;

  private:
    Ref<AnimationSystem> _animationSystem;
    Ref<ModelAnimationState> _animationState;
    AnimationName _lastAnimationName{};
    AnimationOverrides _animationOverrides;
};

}
