#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/sound/SoundCategory.h"
#include "platform/core/Fields.h"
#include "platform/scene/DataAsset.h"
#include "platform/sound/SoundClip.h"

// How the whole game sounds: authored once, for the sound manager.
namespace Tovanel::Sound {

using namespace Platform;

// A sound that code and screens play by its name.
struct UISoundDef {
    SoundCategory Category = SoundCategory::None;
    std::string Name;
    Asset<SoundClip> Clip;
    float Volume = 1;
    float Pitch = 1;
    FIELDS(Category, Name, Clip, Volume, Pitch);
};

// No clip of this category starts twice within the time.
struct RestrictedSoundDef {
    SoundCategory Category = SoundCategory::None;
    float Time = 0.016f;
    FIELDS(Category, Time);
};

// A category that is lowered while something else is to be heard well.
struct SoundDuckedCategoryDef {
    SoundCategory DuckedCategory = SoundCategory::None;
    float DuckedVolume = 0.2f;
    float AttackTime = 0.7f;
    float ReleaseTime = 0.7f;
    FIELDS(DuckedCategory, DuckedVolume, AttackTime, ReleaseTime);
};

struct SoundDuckingCategoryDef {
    SoundCategory TriggerCategory = SoundCategory::None;
    std::vector<SoundDuckedCategoryDef> DuckedCategoryDefs;
    FIELDS(TriggerCategory, DuckedCategoryDefs);
};

class SoundConfig final : public DataAsset {
  public:
    float TrackFadeInTime = 5;
    float TrackFadeOutTime = 5;
    std::vector<SoundDuckingCategoryDef> DuckingDefs;
    std::vector<RestrictedSoundDef> RestrictedSoundDefs;
    std::vector<UISoundDef> UISoundDefs;
    FIELDS(TrackFadeInTime, TrackFadeOutTime, DuckingDefs, RestrictedSoundDefs, UISoundDefs);

    // The first of this name, in whatever case.
    const UISoundDef* FindUISound(std::string_view name) const;
    const RestrictedSoundDef* FindRestriction(SoundCategory category) const;
    // The last one holds.
    const SoundDuckingCategoryDef* FindDucking(SoundCategory trigger) const;
};

}
