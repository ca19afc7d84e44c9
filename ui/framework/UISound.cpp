#include "ui/framework/UISound.h"

#include "data/sound/SoundManager.h"

namespace Tovanel::UI {

void PlayUISound(std::string_view name) {
    // The start-up scene makes the manager, from its template.
    if (!name.empty() && Sound::SoundManager::Exists()) Sound::SoundManager::Get(false)->PlayUISound(name);
}

}
