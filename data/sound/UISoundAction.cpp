#include "data/sound/UISoundAction.h"

#include "data/sound/SoundManager.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::Sound {

COMPONENT(UISoundAction);

void UISoundAction::PlaySound(const std::string& soundName) {
    const std::string& name = soundName.empty() ? SoundName : soundName;
    if (name.empty()) return Log::Warning("UISoundAction.PlaySound() - soundName is null or empty.");
    if (SoundManager* const manager = SoundManager::Get(true)) manager->PlayUISound(name);
}

}
