#pragma once

#include <span>

#include "world/views/animation/AnimationSystem.h"
#include "world/views/animation/UnitStates.h"

namespace World {

class ModelAnimationState;
class ModelController;

// On the model of a unit: decides once a frame which state it is in, and plays that state's clip on the
// model, its weapons and its accessories. It brings along what else an animated model needs.
class UnitController : public Component {
  public:
    void SetUnit(LegacyUnit& unit);
    // With `update` the pose shows in this frame.
    void SetAnimations(Asset<AnimationKit> kit, bool update);
    void SetAnimationOverrides(Asset<AnimationKit> kit, size_t index);
    // False when that was so before.
    bool SetAnimationReplacement(AnimationName name, AnimationName replacement);
    bool ClearAnimationReplacement(AnimationName name) {
        return SetAnimationReplacement(name, AnimationName::None);
    }
    void SetAnimationSpeed(float speed);

    void SetBool(UnitControllerBool name, bool value);
    // Only ShowWeapon is ever true.
    bool GetBool(UnitControllerBool name) const;
    void SetInteger(UnitControllerInteger name, int32_t value);
    void SetTrigger(UnitControllerTrigger name) { _context.Set(name, true); }
    void ResetTrigger(UnitControllerTrigger name) { _context.Set(name, false); }
    void TriggerDamage(DamageAnimationName damageAnimation);

    // At the next step, whatever the rules say.
    void PlayState(UnitControllerState state) { _nextState = state; }
    // Starts the clip anew, unless another state was asked for.
    void ReplayState();

    bool InCombat() const { return _context.InCombat; }
    bool IsMoving() const { return _context.IsMoving; }
    bool IsStunned() const { return _context.IsStunned; }
    bool IsDead() const { return _context.IsDead; }
    UnitControllerState State() const { return _context.CurrentState; }
    float StateNormalizedTime() const;

    void PlayAnimation(AnimationName name);
    bool HasAnimation(AnimationName name) const;
    bool IsPlaying(AnimationName name) const;

    void AddDependentControllers(std::span<const Ref<ModelController>> controllers);
    void RemoveDependentControllers(std::span<const Ref<ModelController>> controllers);
    // Leaves its speed alone. False for none, and for one that is there already.
    bool AddDependentController(const Ref<ModelController>& controller);
    void RemoveDependentController(const Ref<ModelController>& controller);

    void OnCreated() override;
    void OnLateUpdate() override { Step(); }

  private:
    void Step();
    UnitControllerState Decide();
    void ChangeState(UnitControllerState next);
    AnimationName ChooseIdleAnimation();

    UnitStates::Context _context;
    UnitControllerState _nextState{};
    // What comes with entering a state is done a step after its clip has begun.
    bool _stateChanged = false;

    Ref<LegacyUnit> _unit;
    Ref<AnimationSystem> _animationSystem;
    Ref<ModelAnimationState> _animationState;
    std::vector<Ref<ModelController>> _dependentControllers;
    AnimationOverrides _animationOverrides;
    std::array<AnimationName, Count<AnimationName>()> _animationReplacements{};
    float _idleAnimationBonus = 0;
    float _speed = 1;
};

}
