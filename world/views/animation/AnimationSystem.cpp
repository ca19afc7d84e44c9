/*
 * Finds a clip by name in up to three kits and plays it through the model's clip player.
 * CreatePlayable fetches the player and the kit; before it, and again after DestroyPlayable, there
 * is nothing to play on. The kit is read only at that moment, so a kit changed in
 * ModelAnimationState counts after both have been called again.
 */
#include "world/views/animation/AnimationSystem.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/animation/ModelObject.h"

namespace World {

COMPONENT(AnimationSystem);

void AnimationSystem::OnCreated() {
    GetOrAdd<ModelObject>(Object());
    GetOrAdd<ModelAnimationState>(Object());
}

void AnimationSystem::OnEnabled() {
    if (_player) _player->SetEnabled(true);
}

void AnimationSystem::OnDisabled() {
    if (_player) _player->SetEnabled(false);
}

bool AnimationSystem::CreatePlayable() {
    if (IsValid()) return false;
    _player = GetOrAdd<ModelObject>(Object()).GetClipPlayer(true);
    // The player has an enabled state of its own, so it must take over this component's, or a
    // disabled system would get a running player.
    _player->SetEnabled(IsEnabled());
    _animations = GetOrAdd<ModelAnimationState>(Object()).GetAnimationKit();
    return true;
}

void AnimationSystem::DestroyPlayable() {
    // Stopping has to come before the reference is dropped, because ModelObject keeps the player.
    Stop();
    _player = nullptr;
    _animations = {};
}

const AnimationData* AnimationSystem::GetAnimation(AnimationName name, AnimationName replacement,
                                                   const AnimationOverrides& overrides) const {
    // The emote slot goes first, then the weapon slot, then the model's own kit. If the emote kit
    // has only the name and the model's kit has the replacement, the emote kit's clip wins.
    for (const AnimationKit* kit : {overrides[1].Get(), overrides[0].Get(), _animations.Get()}) {
        if (!kit) continue;
        if (replacement != AnimationName::None) {
            if (const AnimationData* found = kit->GetAnimation(replacement)) return found;
        }
        if (const AnimationData* found = kit->GetAnimation(name)) return found;
    }
    return nullptr;
}

bool AnimationSystem::Play(AnimationName name, AnimationName replacement,
                           const AnimationOverrides& overrides) {
    // The model's own kit must have entries even when an override could supply the clip.
    if (!IsValid() || !_animations || _animations->Animations.empty()) return false;
    const AnimationData* const animation = GetAnimation(name, replacement, overrides);
    if (!animation || !_player->Play(animation->Clip.Shared())) return false;
    // This keeps the name asked for, not the replacement, so IsPlaying answers to the same name
    // whichever clip stands in.
    _currentAnimation = name;
    return true;
}

void AnimationSystem::Stop() {
    if (_player) _player->Stop();
}

bool AnimationSystem::Contains(AnimationName name, const AnimationOverrides& overrides) const {
    return IsValid() && GetAnimation(name, AnimationName::None, overrides);
}

bool AnimationSystem::IsPlaying() const { return _player && _player->Current(); }

bool AnimationSystem::IsPlaying(AnimationName name) const {
    return name != AnimationName::None && name == _currentAnimation && IsPlaying();
}

float AnimationSystem::GetNormalizedTime() const { return _player ? float(_player->NormalizedTime()) : 1; }

void AnimationSystem::Evaluate(double seconds) {
    if (_player) _player->Evaluate(seconds);
}

void AnimationSystem::SetAnimationSpeed(float speed) {
    if (_player) _player->speed = speed;
}

float AnimationSystem::GetAnimationSpeed() const { return _player ? _player->speed : 0; }

}
