/*
 * Plays clips on a piece by name or by unit state. Initialize finds or adds the animation system
 * and the holder of its kit, and Play remembers the last name that really started, from which
 * OnLateUpdate resumes when the system has no clip.
 */
#include "world/views/animation/ModelController.h"

#include "platform/scene/ComponentFields.h"
#include "world/views/animation/ModelObject.h"
#include "world/views/animation/UnitStates.h"

namespace World {

COMPONENT(ModelController);

void ModelController::Initialize() {
    // Inactive objects are searched too, so a hidden model does not get a second system.
    _animationSystem = Object().GetBelow<AnimationSystem>(Inactive::Include);
    if (!_animationSystem) _animationSystem = Object().Add<AnimationSystem>();
    _animationState = GetOrAdd<ModelAnimationState>(_animationSystem->Object());
    if (_animationState->GetAnimationKit()) _animationSystem->CreatePlayable();
}

void ModelController::SetAnimations(Asset<AnimationKit> kit) {
    // The same kit again changes nothing, and the running clip goes on.
    if (!_animationState || !_animationState->SetAnimationKit(std::move(kit))) return;
    // CreatePlayable refuses while the system is valid, so the old playable has to go first.
    _animationSystem->DestroyPlayable();
    _animationSystem->CreatePlayable();
}

void ModelController::SetAnimationOverrides(Asset<AnimationKit> kit, size_t index) {
    _animationOverrides.at(index) = std::move(kit);
}

void ModelController::SetAnimationSpeed(float speed) {
    if (_animationSystem) _animationSystem->SetAnimationSpeed(speed);
}

void ModelController::Play(AnimationName animationName) {
    // A name without a clip leaves both the running clip and the remembered name as they were.
    if (_animationSystem && _animationSystem->Play(animationName, _animationOverrides))
        _lastAnimationName = animationName;
}

AnimationName ModelController::GetAnimationName(UnitControllerState state) {
    return UnitStates::PieceClipOf(state);
}

AnimationName ModelController::GetNextAnimationName(AnimationName current) {
    switch (current) {
        case AnimationName::Attack:
        case AnimationName::Cast:
        case AnimationName::Skill0:
        case AnimationName::Skill1:
        case AnimationName::Skill2:
        case AnimationName::Skill3:
            return AnimationName::CombatIdle0;
        default:
            return current;
    }
}

void ModelController::OnLateUpdate() {
    // Swapping the kit leaves the system without a clip, for example. After Attack the piece then
    // goes on with CombatIdle0, while Idle0 simply starts again.
    if (_lastAnimationName != AnimationName::None && _animationSystem && !_animationSystem->IsPlaying())
        Play(GetNextAnimationName(_lastAnimationName));
}

}
