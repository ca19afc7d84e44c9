#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "assets/operations/AsyncOperationHandle.h"
#include "data/masterdata/Sounds.h"
#include "data/sound/PerCategory.h"
#include "data/sound/Ramp.h"
#include "data/sound/SoundDefs.h"
#include "data/sound/SoundDucking.h"
#include "platform/scene/Singletons.h"
#include "platform/scene/Validated.h"
#include "platform/sound/SoundSource.h"

namespace Tovanel::Sound {

class SoundDucker;

using Data::MusicTrackTable;
using MusicTrack = MusicTrackTable::MusicTrack;

// A sound that was started. It never reaches a later one.
class SoundSourceHandle {
  public:
    bool IsValid() const;
    bool IsPlaying() const;
    // This handle is invalid from then on.
    void Stop(float fadeOutTime);

  private:
    friend class SoundManager;
    int32_t _id = 0;
};

// Through this the game plays all that is heard. Fades, ducking and repeat windows stand still with game
// time.
class SoundManager final : public SingletonComponent<SoundManager>, public Validated {
  public:
    static constexpr SingletonOptions Options{
        .Persistent = true, .CreateOnRequest = true, .Template = "sounds/SoundManager"};
    Asset<SoundConfig> Config;
    FIELDS(Config);

    // The handle is invalid where nothing has started.
    SoundSourceHandle PlayUISound(std::string_view name);
    SoundSourceHandle PlaySoundEntry(const SoundEntry& entry, const glm::vec3& position);
    SoundSourceHandle PlayAudioClip(const SoundArgs& args);
    // One that stands in a scene, with a SoundDef beside it.
    SoundSourceHandle PlayAudioSource(SoundSource* source, float fadeInTime);
    static bool IsPlaying(const Ref<SoundSource>& source) { return source && source->IsPlaying(); }

    // Loads the track and plays it over and over, or brings back one that fades out. A track is known by its
    // ID, since master data may be loaded anew while it plays. A negative time is the usual one, except that
    // a track that only begins then does so at once.
    bool PlayMusic(const MusicTrack* track, float fadeTime);
    void StopMusic(const MusicTrack& track, float fadeTime);
    void StopMusic(float crossFadeTime) { StopTracks(std::nullopt, crossFadeTime); }
    void Cleanup() { StopMusic(-1); }
    // True also while it loads or fades out.
    bool IsPlayingMusicTrack(const MusicTrack& track) const { return IsPlayingMusicClip(track.ClipPath); }
    bool IsPlayingMusicClip(std::string_view trackClipPath) const;

    // Kept as it is given: the player's own volumes come in through SetCategoryVolumeWithOptions.
    void SetCategoryVolume(SoundCategory category, float value) { _volumes[category] = value; }
    float GetCategoryVolume(SoundCategory category) const { return _volumes[category]; }
    // Only tells ducking that nothing is heard: what plays keeps its volume.
    void SetCategoryMuted(SoundCategory category, bool value) { _muted[category] = value; }
    bool IsCategoryMuted(SoundCategory category) const { return _muted[category]; }
    bool IsCategoryAudible(SoundCategory category) const;

    // Lowers the categories that the ducker names until it stops.
    bool StartDucking(SoundDucker& ducker);
    void StopDucking(SoundDucker& ducker);

    // Ends the sources that wait for their next sound. Nothing uses it yet.
    void ClearAudioSourceCache();

    std::string Validate(const std::string&) const override {
        return Config ? "" : "SoundManager - missing config";
    }
    void OnCreated() override;
    void OnUpdate() override;

  private:
    friend class SoundSourceHandle;

    struct Playing {
        int32_t Id;
        Ref<SoundSource> Source;
        SoundCategory Category;
        bool IgnoresDucking;
        float BaseVolume, BasePitch;
        // What the source had before, and gets back.
        float SourceVolume, SourcePitch;
        Asset<SoundClip> Clip;
        bool IsOwn = false;
        bool IsDucking = false;
        bool ReleasesClip = false;
        bool EndsWithFade = false;
        Ramp Fade = {};
    };
    struct Music {
        MusicTrack Track;
        Foundation::AsyncOperationHandle<Asset<SoundClip>> Load;
        float FadeTime;
        int32_t Sound = 0;  // none while it loads
    };
    // A clip that may not start again yet.
    struct Restricted {
        int32_t ClipId;
        float Left;
        bool IsNew = true;
    };

    const SoundConfig& Settings() const;
    Playing* Find(int32_t id);
    Playing* Register(SoundSource& source);
    void Unregister(size_t index);
    SoundSourceHandle Play(Playing& sound, float fadeInTime);
    void FadeIn(Playing& sound, float from, float duration);
    void FadeOut(Playing& sound, float duration);
    void Apply(const Playing& sound);
    bool MayStart(SoundCategory category, const SoundClip& clip);
    void MusicLoaded(Foundation::AsyncOperationHandle<Asset<SoundClip>> load);
    // One track, or all; false when there was none.
    bool StopTracks(std::optional<int32_t> id, float fadeTime);
    SoundSource* TakeSource();
    void GiveBack(SoundSource& source);

    std::vector<Playing> _playing;
    std::vector<Music> _music;
    std::vector<Ref<SoundSource>> _idle;
    std::vector<Restricted> _restricted;
    SoundDucking _ducking;
    PerCategory<float> _volumes{1};
    PerCategory<bool> _muted{false};
};

}
