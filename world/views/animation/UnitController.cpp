/*
 * Runs the animation states of a unit and plays the matching clips on its model and on the
 * dependent pieces. SetBool and SetInteger only fill _context, and SetUnit and ReplayState only
 * queue a state; Step acts on them. It reports the entry into the last state, takes the queued
 * state or asks UnitStates for one, and hands it to ChangeState, which plays the clip. Step does
 * nothing until there are both a unit and a valid animation system, which SetAnimations makes from
 * a kit.
 */
#include "world/views/animation/UnitController.h"

#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/LegacyUnit.h"
#include "world/views/animation/ModelController.h"
#include "world/views/animation/ModelObject.h"

namespace World {

COMPONENT(UnitController);

namespace {

// By this the chance of the other idle clip grows with each usual one.
constexpr float IdleBonusStep = 1.0f / 16;

}

void UnitController::OnCreated() {
    // This comes before the animation system, which adds a plain ModelObject when its object has
    // none.
    if (!Object().Get<ModelObject>()) Object().Add<UnitModelObject>();
    GetOrAdd<AnimationEventHandler>(Object());
    _animationSystem = Object().GetBelow<AnimationSystem>();
    if (!_animationSystem) _animationSystem = Object().Add<AnimationSystem>();
    _animationState = GetOrAdd<ModelAnimationState>(_animationSystem->Object());
}

void UnitController::SetUnit(LegacyUnit& unit) {
    _unit = unit;
    // A queued state goes past Decide, so the next effective Step plays an idle clip even if the
    // state is Idle already.
    _nextState = UnitControllerState::Idle;
}

void UnitController::SetAnimations(Asset<AnimationKit> kit, bool update) {
    // A model that is hidden from the start has not looked for its parts yet.
    if (!_animationState) OnCreated();
    // This has to be read before the move below empties the kit.
    const bool hasKit = bool(kit);
    // An unchanged kit leaves the running clip alone, but only if a playable exists; otherwise it
    // is still built.
    if (!_animationState->SetAnimationKit(std::move(kit)) && _animationSystem->IsValid()) return;
    _animationSystem->DestroyPlayable();
    if (!hasKit) return;
    _animationSystem->CreatePlayable();
    // A speed set while there was no player was kept only in _speed, so it is passed on now.
    _animationSystem->SetAnimationSpeed(_speed);
    if (!update) return;
    Step();
    // Moving on by zero seconds takes the pose at once, without waiting for the next update.
    _animationSystem->Evaluate(0);
}

void UnitController::SetAnimationOverrides(Asset<AnimationKit> kit, size_t index) {
    _animationOverrides.at(index) = std::move(kit);
}

bool UnitController::SetAnimationReplacement(AnimationName name, AnimationName replacement) {
    // The result tells whether the replacement is a new one. The running clip stays; the change
    // counts from the next PlayAnimation of that name.
    return std::exchange(_animationReplacements.at(size_t(name)), replacement) != replacement;
}

void UnitController::SetAnimationSpeed(float speed) {
    _speed = speed;
    if (_animationSystem) _animationSystem->SetAnimationSpeed(speed);
    for (const Ref<ModelController>& controller : _dependentControllers) {
        if (controller) controller->SetAnimationSpeed(speed);
    }
}

void UnitController::SetBool(UnitControllerBool name, bool value) {
    using Flag = std::pair<UnitControllerBool, bool UnitStates::Context::*>;
    static constexpr Flag flags[] = {
        {UnitControllerBool::InCombat, &UnitStates::Context::InCombat},
        {UnitControllerBool::IsRunning, &UnitStates::Context::IsMoving},
        {UnitControllerBool::IsStunned, &UnitStates::Context::IsStunned},
        {UnitControllerBool::IsDead, &UnitStates::Context::IsDead},
        {UnitControllerBool::ShowWeapon, &UnitStates::Context::ShowWeapon},
        {UnitControllerBool::Despawned, &UnitStates::Context::Despawned},
    };
    // A name that is not in the table changes nothing.
    for (const auto& [known, flag] : flags) {
        if (known == name) _context.*flag = value;
    }
}

bool UnitController::GetBool(UnitControllerBool name) const {
    return name == UnitControllerBool::ShowWeapon && _context.ShowWeapon;
}

void UnitController::SetInteger(UnitControllerInteger name, int32_t value) {
    if (name == UnitControllerInteger::CastState) _context.ActionAnimation = CastAnimationName(value);
}

void UnitController::TriggerDamage(DamageAnimationName damageAnimation) {
    _context.DamageAnimation = damageAnimation;
    SetTrigger(UnitControllerTrigger::Damage);
}

void UnitController::ReplayState() {
    // A state that is already queued wins. Otherwise the current one is queued, and ChangeState
    // then plays its clip again without reporting an exit or an entry.
    if (_nextState == UnitControllerState::None) _nextState = State();
}

float UnitController::StateNormalizedTime() const {
    return _animationSystem ? _animationSystem->GetNormalizedTime() : 1;
}

void UnitController::PlayAnimation(AnimationName name) {
    if (!_animationSystem) return;
    // The pieces get the plain name and not the replacement, since they search their own kits. If
    // the unit itself has no such clip, they are not told at all.
    if (!_animationSystem->Play(name, _animationReplacements.at(size_t(name)), _animationOverrides)) return;
    for (const Ref<ModelController>& controller : _dependentControllers) {
        if (controller) controller->Play(name);
    }
}

bool UnitController::HasAnimation(AnimationName name) const {
    return _animationSystem && _animationSystem->Contains(name, _animationOverrides);
}

bool UnitController::IsPlaying(AnimationName name) const {
    return _animationSystem && _animationSystem->IsPlaying(name);
}

bool UnitController::AddDependentController(const Ref<ModelController>& controller) {
    // A piece listed twice would start each clip twice.
    if (!controller || std::ranges::count(_dependentControllers, controller)) return false;
    _dependentControllers.push_back(controller);
    // A piece that joins late starts the clip of the current state from its beginning.
    controller->SetState(State());
    return true;
}

void UnitController::AddDependentControllers(std::span<const Ref<ModelController>> controllers) {
    for (const Ref<ModelController>& controller : controllers) {
        if (AddDependentController(controller)) controller->SetAnimationSpeed(_speed);
    }
}

void UnitController::RemoveDependentController(const Ref<ModelController>& controller) {
    std::erase(_dependentControllers, controller);
}

void UnitController::RemoveDependentControllers(std::span<const Ref<ModelController>> controllers) {
    for (const Ref<ModelController>& controller : controllers) RemoveDependentController(controller);
}

void UnitController::Step() {
    if (!_animationSystem || !_animationSystem->IsValid() || !_unit) return;
    // The entry is reported one Step after the change, when the new clip has had its turn to
    // start. The flag is cleared before the call, so a Step made from within it does not report
    // the same entry again.
    if (std::exchange(_stateChanged, false)) UnitStates::OnEnter(State(), *_unit);
    // Those who heard of that may have taken the unit away.
    if (!_unit || Object().IsDying()) return;

    UnitControllerState next = std::exchange(_nextState, UnitControllerState::None);
    // None from Decide means that the state stays and its clip goes on.
    if (next == UnitControllerState::None) next = Decide();
    if (next != UnitControllerState::None) ChangeState(next);
}

UnitControllerState UnitController::Decide() {
    _context.HasWeapon = _unit->HasWeapon();
    _context.WeaponIsDrawn = _unit->WeaponIsDrawn();
    _context.IsCreature = _unit->IsCreature();
    // Normalized time runs past 1 in a loop, so a looping clip counts as ended after its first
    // round: 0.5 is false, 1.3 is true.
    _context.ClipEnded = StateNormalizedTime() >= 1;
    _context.HasEmoteLoop = _unit->IsEmoting() && HasAnimation(AnimationName::EmoteLoop);
    return UnitStates::Step(_context);
}

void UnitController::ChangeState(UnitControllerState next) {
    // CurrentState holds the new state before OnExit runs, so the former one has to be kept here
    // to be passed on.
    const UnitControllerState former = std::exchange(_context.CurrentState, next);
    if (former != next) {
        if (next == UnitControllerState::Idle) _idleAnimationBonus = 0;
        _stateChanged = true;
        UnitStates::OnExit(former, next, *_unit);
        // OnExit may have taken the unit away, and choosing an idle clip reads from it.
        if (!_unit) return;
    }
    PlayAnimation(next == UnitControllerState::Idle ? ChooseIdleAnimation() : UnitStates::ClipOf(_context));
}

AnimationName UnitController::ChooseIdleAnimation() {
    if (_unit->DisableRandomIdleAnimation) return AnimationName::Idle0;
    // Coming from another state the bonus is 0, so the usual clip plays first. Each usual one adds
    // a sixteenth: after four in a row the bonus is 0.25, and the other clip sets it back to 0.
    if (Random::Uniform() < _idleAnimationBonus) {
        _idleAnimationBonus = 0;
        return AnimationName::Idle1;
    }
    _idleAnimationBonus += IdleBonusStep;
    return AnimationName::Idle0;
}

}
