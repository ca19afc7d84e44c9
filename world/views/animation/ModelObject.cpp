/*
 * Creates a model's clip player on first demand and destroys it with the model, and holds the kit
 * to play from. Setting a kit reports whether it changed, so that callers rebuild only when
 * needed.
 */
#include "world/views/animation/ModelObject.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(ModelObject);
COMPONENT(UnitModelObject);
COMPONENT(ModelAnimationState);

ClipPlayer& ModelObject::GetClipPlayer(bool forceCreate) {
    if (!_player) _player = GetOrAdd<ClipPlayer>(Object());
    if (forceCreate) _player->Stop();
    return *_player;
}

void ModelObject::OnDisabled() {
    // AnimationSystem switches the player on again, when it is enabled itself or creates its
    // playable.
    if (_player) _player->SetEnabled(false);
}

void ModelObject::OnDestroyed() { Destroy(_player); }

bool ModelAnimationState::SetAnimationKit(Asset<AnimationKit> animationKit) {
    if (animationKit == _animationKit) return false;
    _animationKit = std::move(animationKit);
    return true;
}

std::span<const AnimationData> ModelAnimationState::GetAnimationData() const {
    // The span points into the kit's own list, so it must not outlive the kit or a change to that
    // list.
    if (!_animationKit) return {};
    return _animationKit->Animations;
}

const AnimationData* ModelAnimationState::GetAnimationData(AnimationName name) const {
    return _animationKit ? _animationKit->GetAnimation(name) : nullptr;
}

}
