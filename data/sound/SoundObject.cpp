/*
 * Hands the source to the sound manager at creation and keeps the handle, through which the
 * object's end stops the sound at once.
 */
#include "data/sound/SoundObject.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::Sound {

COMPONENT(SoundObject);

void SoundObject::OnCreated() {
    if (!audioSource) audioSource = Object().Get<SoundSource>();
    if (audioSource) audioSource->PlaysOnCreation = false;
    SoundManager* const manager = playOnAwake ? SoundManager::Get(false) : nullptr;
    if (manager) _handle = manager->PlayAudioSource(audioSource.Get(), 0);
}

}
