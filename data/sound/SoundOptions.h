#pragma once

#include "data/savedata/OptionSaveData.h"
#include "data/sound/SoundCategory.h"

namespace Tovanel::Sound {

class SoundManager;

// The player's three sliders, each for several categories.
ENUM(SoundOptionCategory, (None, -1), (Music, 0), (Effects, 1), (Voice, 2));

SoundOptionCategory GetSoundOptionCategory(SoundCategory category);

// The very volumes that the options screen changes.
Data::VolumeConfigData& GetVolumeConfig();
// 0 when it is muted.
float GetCategoryVolumeFromOption(SoundOptionCategory category);

// Sets all categories that this slider moves.
void SetCategoryVolume(SoundManager& soundManager, SoundOptionCategory category, float volume);
// Back to what the player has chosen.
void ResetCategoryVolumeWithOptions(SoundManager& soundManager, SoundOptionCategory category);
void ResetAllCategoryVolumesWithOptions(SoundManager& soundManager);
// A part of what the player has chosen.
void SetCategoryVolumeWithOptions(SoundManager& soundManager, SoundCategory category, float volume);
// A part of the volume for all that the field sounds like: it is silent while nobody sees it.
void SetFieldVolume(float volume);

}
