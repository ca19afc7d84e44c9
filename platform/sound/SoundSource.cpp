/*
 * Ties a voice of the game's mixer to a scene object, whose place it takes over before it is
 * heard.
 */
#include "platform/sound/SoundSource.h"

#include <utility>

#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/Sound.h"

namespace Platform {

COMPONENT(SoundSource);

SoundSource::SoundSource() : Voice(Sound::GameMixer()) {}

void SoundSource::Play(double from) {
    if (IsActiveAndEnabled()) Voice::Play(Clip.Shared(), from);
}

void SoundSource::OnEnabled() {
    // The first enabling uses up the chance to start unasked, so an object that is hidden and
    // shown again stays silent.
    if (!std::exchange(_hasBegun, true) && PlaysOnCreation) Play();
}

void SoundSource::BeforeHearing() { Position = Object().WorldPosition(); }

}
