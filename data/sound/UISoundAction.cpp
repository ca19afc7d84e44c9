/*
 * All ways to play end in Play, which hands the name to the sound manager; only the overload with
 * a text logs an empty name and stops there.
 */
#include "data/sound/UISoundAction.h"

#include "data/sound/SoundManager.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::Sound {

COMPONENT(UISoundAction);

void UISoundAction::PlaySound(const std::string& soundName) {
    if (soundName.empty()) return Log::Warning("UISoundAction.PlaySound() - soundName is null or empty.");
    Play(soundName);
}

void UISoundAction::Play(const std::string& soundName) {
    if (SoundManager* const manager = SoundManager::Get(true)) manager->PlayUISound(soundName);
}

}
