/*
 * Reads sound entries and draws the clip, volume and pitch for each play.
 */
#include "data/sound/SoundDefs.h"

#include <algorithm>

#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::Sound {

COMPONENT(SoundDef);

namespace {

Result<std::shared_ptr<void>> ReadEntry(const std::string& address, std::string_view bytes,
                                        AssetFinder& assets) {
    auto read = ReadDataAsset<SoundEntry>(address, bytes, assets);
    // A finder that isn't strict lets an entry without clips through. GetRandomClip then gives an
    // empty clip, and the sound manager starts nothing.
    if (read && assets.IsStrict() && static_cast<SoundEntry*>(read->get())->Clips.empty())
        return Failure{address + " missing clips"};
    return read;
}
const RegisterAsset<SoundEntry> s_entry("SoundEntry", &ReadEntry);

// A value of 0.9 with a variation of 0.3 is drawn between 0.6 and 1, as the upper end is cut off.
float Around(float value, float variation) {
    return Random::Range(std::max(0.0f, value - variation), std::min(1.0f, value + variation));
}

}

float GetRandomVolume(const SoundValues* values) {
    return values ? Around(values->Volume, values->VolumeVariation) : 1;
}

float GetRandomPitch(const SoundValues* values) {
    return values ? Around(values->Pitch, values->PitchVariation) : 1;
}

Asset<SoundClip> SoundEntry::GetRandomClip() const {
    if (Clips.empty()) return {};
    return Clips[size_t(Random::Range(int32_t(0), int32_t(Clips.size())))];
}

}
