#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "data/sound/SoundCategory.h"
#include "platform/core/Fields.h"
#include "platform/scene/Component.h"
#include "platform/scene/DataAsset.h"
#include "platform/sound/SoundClip.h"

// What describes one sound to the sound manager.
namespace Tovanel::Sound {

using namespace Platform;

struct SoundValues {
    SoundCategory Category = SoundCategory::None;
    bool IgnoresDucking = false;  // keeps its level while its category is lowered
    float Volume = 1;
    float VolumeVariation = 0;
    float Pitch = 1;
    float PitchVariation = 0;
    FIELDS(Category, IgnoresDucking, Volume, VolumeVariation, Pitch, PitchVariation);
};

// Drawn anew for each play, at most the variation away and never outside 0 to 1. 1 for none.
float GetRandomVolume(const SoundValues* values);
float GetRandomPitch(const SoundValues* values);

// Stands beside a SoundSource that plays through the sound manager.
class SoundDef final : public Component, public SoundValues {};

// A sound of units, weapons and stories: one of several clips each time.
class SoundEntry final : public DataAsset, public SoundValues {
  public:
    Asset<SoundClip> Clip;  // not played
    std::vector<Asset<SoundClip>> Clips;
    bool Loop = false;
    float SpatialBlend = 0;
    float Weight = 1;  // the chance that it is heard at all
    FIELDS_AFTER(SoundValues, Clip, Clips, Loop, SpatialBlend, Weight);

    SoundEntry() { Category = SoundCategory::Foley; }
    Asset<SoundClip> GetRandomClip() const;
};

struct SoundArgs : SoundValues {
    Asset<SoundClip> Clip;
    bool Loop = false;
    float FadeInTime = 0;
    float FadeOutTime = 0;  // for whoever stops it
    float SpatialBlend = 0;
    glm::vec3 Position{};  // as the sound manager's object sees it
    float Weight = 1;
    bool AutoRelease = false;  // gives the clip back to the asset system at the end
};

}
