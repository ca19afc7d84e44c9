/*
 * Turns the player's three sliders into volumes for the sound manager's categories.
 * GetSoundOptionCategory is the one mapping between the two, and the setters go through it. The
 * manager is given finished numbers, so a change in the saved options is heard only once one of
 * these setters has run again.
 */
#include "data/sound/SoundOptions.h"

#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundManager.h"

namespace Tovanel::Sound {

using namespace Platform;

SoundOptionCategory GetSoundOptionCategory(SoundCategory category) {
    switch (category) {
        case SoundCategory::Music:
        case SoundCategory::CombatMusic:
        case SoundCategory::NarrationMusic:
            return SoundOptionCategory::Music;
        case SoundCategory::Spell:
        case SoundCategory::Ambient:
        case SoundCategory::UI:
        case SoundCategory::Errors:
        case SoundCategory::Foley:
            return SoundOptionCategory::Effects;
        case SoundCategory::Narration:
        case SoundCategory::Voice:
            return SoundOptionCategory::Voice;
        default:
            return SoundOptionCategory::None;
    }
}

Data::VolumeConfigData& GetVolumeConfig() {
    return Data::SaveDataManager::Get().TryGet<Data::OptionSaveData>()->VolumeConfig();
}

float GetCategoryVolumeFromOption(SoundOptionCategory category) {
    const Data::VolumeConfigData& config = GetVolumeConfig();
    switch (category) {
        case SoundOptionCategory::Music:
            return config.MuteMusic ? 0 : config.Music;
        case SoundOptionCategory::Effects:
            return config.MuteEffects ? 0 : config.Effects;
        case SoundOptionCategory::Voice:
            return config.MuteVoice ? 0 : config.Voice;
        default:
            return 0;
    }
}

void SetCategoryVolume(SoundManager& soundManager, SoundOptionCategory category, float volume) {
    // None is also what a category without a slider maps to, and its option volume reads as 0.
    // Without this line such categories would be silenced.
    if (category == SoundOptionCategory::None) return;
    for (const SoundCategory each : Values<SoundCategory>()) {
        if (GetSoundOptionCategory(each) == category) soundManager.SetCategoryVolume(each, volume);
    }
}

// Sets the bare slider value, so a part that SetFieldVolume gave to a category of this slider is
// lost until it is set again.
void ResetCategoryVolumeWithOptions(SoundManager& soundManager, SoundOptionCategory category) {
    SetCategoryVolume(soundManager, category, GetCategoryVolumeFromOption(category));
}

void ResetAllCategoryVolumesWithOptions(SoundManager& soundManager) {
    for (const SoundOptionCategory each : Values<SoundOptionCategory>()) {
        ResetCategoryVolumeWithOptions(soundManager, each);
    }
}

void SetCategoryVolumeWithOptions(SoundManager& soundManager, SoundCategory category, float volume) {
    const SoundOptionCategory option = GetSoundOptionCategory(category);
    // With the slider at 0.5, a volume of 0.4 becomes 0.2. A category without a slider takes the
    // volume as given.
    if (option != SoundOptionCategory::None) volume *= GetCategoryVolumeFromOption(option);
    soundManager.SetCategoryVolume(category, volume);
}

void SetFieldVolume(float volume) {
    using enum SoundCategory;
    SoundManager* const sounds = SoundManager::Get(false);
    if (!sounds) return;
    // Narration shares the Voice slider but is not in this list, so it stays audible while the
    // field is silent.
    for (const SoundCategory category : {Voice, Spell, Foley, Ambient})
        SetCategoryVolumeWithOptions(*sounds, category, volume);
}

}
