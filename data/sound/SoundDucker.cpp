/*
 * Asks the sound manager to lower categories for as long as this component wants it, and remembers
 * whether that is under way.
 */
#include "data/sound/SoundDucker.h"

#include "data/sound/SoundManager.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::Sound {

COMPONENT(SoundDucker);

void SoundDucker::StartDucking() {
    if (_ducking) return;
    // Stays false when there was nothing to lower, so a later call tries again.
    if (SoundManager* const manager = SoundManager::Get(true)) _ducking = manager->StartDucking(*this);
}

void SoundDucker::StopDucking() {
    if (!_ducking) return;
    SoundManager* const manager = SoundManager::Get(false);
    if (!manager) return;
    manager->StopDucking(*this);
    _ducking = false;
}

std::vector<SoundDuckedCategoryDef> SoundDucker::Ducked() const {
    if (!DuckEverything) return DuckedCategoryDefs;
    std::vector<SoundDuckedCategoryDef> all;
    for (const SoundCategory category : Values<SoundCategory>()) {
        // The order follows the fields of SoundDuckedCategoryDef. None is left out, which makes
        // ten entries.
        if (category != SoundCategory::None) all.push_back({category, Volume, AttackTime, ReleaseTime});
    }
    return all;
}

}
