/*
 * Plays sounds on pooled sources or on those of others, and sets their volume and pitch in every
 * update while they play. Each sound has an entry in _playing with the values it started from;
 * handles and music tracks refer to it by its number, since the entries move about. Play requests
 * pass the checks, are registered and then faded in. OnUpdate advances the fades and the ducking,
 * applies the result and lets go of what has ended.
 */
#include "data/sound/SoundManager.h"

#include <algorithm>
#include <limits>

#include "assets/AssetSystem.h"
#include "data/sound/SoundConfig.h"
#include "data/sound/SoundDucker.h"
#include "foundation/Logger.h"
#include "platform/core/FirstWith.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"
#include "platform/sound/SoundListener.h"

namespace Tovanel::Sound {

COMPONENT(SoundManager);

namespace AssetSystem = Foundation::AssetSystem;

namespace {

// A fade that is over within a frame is none.
constexpr float ShortestFade = 1.0f / 60;

const Foundation::Logger& Logger() {
    static const Foundation::Logger& logger = Foundation::Logger::Get("SoundManager");
    return logger;
}

}

void SoundManager::OnCreated() {
    SingletonComponent::OnCreated();
    // For screens without a camera that listens. One that comes later takes over.
    if (!SoundListener::Heard()) Object().Add<SoundListener>();
}

// Without a Config, the defaults hold: empty lists and track fades of 5 seconds.
const SoundConfig& SoundManager::Settings() const {
    static const SoundConfig s_none;
    return Config ? *Config : s_none;
}

// The number is looked up at each call, so a handle outlives its sound without harm and just
// becomes invalid.
bool SoundSourceHandle::IsValid() const {
    SoundManager* const manager = SoundManager::Get(false);
    return manager && manager->Find(_id);
}

bool SoundSourceHandle::IsPlaying() const {
    SoundManager* const manager = SoundManager::Get(false);
    const auto* const sound = manager ? manager->Find(_id) : nullptr;
    return sound && SoundManager::IsPlaying(sound->Source);
}

void SoundSourceHandle::Stop(float fadeOutTime) {
    SoundManager* const manager = SoundManager::Get(false);
    if (auto* const sound = manager ? manager->Find(_id) : nullptr) manager->FadeOut(*sound, fadeOutTime);
    // The handle lets go at once, even while the sound is still fading out.
    _id = 0;
}

SoundManager::Playing* SoundManager::Find(int32_t id) { return FirstWith(_playing, &Playing::Id, id); }

SoundSourceHandle SoundManager::PlayUISound(std::string_view name) {
    const UISoundDef* const def = Settings().FindUISound(name);
    if (!def) {
        Logger().LogWarning("Missing UI sound: " + std::string(name));
        return {};
    }
    SoundArgs args;
    args.Category = def->Category;
    args.Clip = def->Clip;
    args.Volume = def->Volume;
    args.Pitch = def->Pitch;
    return PlayAudioClip(args);
}

SoundSourceHandle SoundManager::PlaySoundEntry(const SoundEntry& entry, const glm::vec3& position) {
    SoundArgs args;
    // Copies only the part both types share; the rest is set one by one below.
    static_cast<SoundValues&>(args) = entry;
    args.Clip = entry.GetRandomClip();
    args.Loop = entry.Loop;
    args.SpatialBlend = entry.SpatialBlend;
    args.Position = position;
    args.Weight = entry.Weight;
    return PlayAudioClip(args);
}

SoundSourceHandle SoundManager::PlayAudioClip(const SoundArgs& args) {
    // Drawn before MayStart, so that a play dropped by chance doesn't block the clip for the next
    // one. With a Weight of 0.25, a draw of 0.4 starts nothing.
    if (Random::Uniform() > args.Weight) return {};
    if (!args.Clip || !MayStart(args.Category, *args.Clip)) return {};
    SoundSource* const source = TakeSource();
    source->Object().SetName(args.Clip->Name());
    source->Object().SetLocalPosition(args.Position);
    source->Clip = args.Clip;
    source->Loop = args.Loop;
    source->SpatialBlend = args.SpatialBlend;
    // Has to come before Register, which reads category, volume and pitch from this component.
    static_cast<SoundValues&>(*source->Object().Get<SoundDef>()) = args;
    Playing& sound = *Register(*source);
    sound.IsOwn = true;
    sound.ReleasesClip = args.AutoRelease;
    return Play(sound, args.FadeInTime);
}

SoundSourceHandle SoundManager::PlayAudioSource(SoundSource* source, float fadeInTime) {
    if (!source || !source->Clip) {
        Logger().LogWarning("Invalid audio source");
        return {};
    }
    const SoundDef* const def = source->Object().Get<SoundDef>();
    if (def && !MayStart(def->Category, *source->Clip)) return {};
    return Play(*Register(*source), fadeInTime);
}

// A yes is also noted: where the category is restricted, the clip is blocked from then on. So ask
// only when the clip is about to start.
bool SoundManager::MayStart(SoundCategory category, const SoundClip& clip) {
    const RestrictedSoundDef* const restriction = Settings().FindRestriction(category);
    if (!restriction) return true;
    if (std::ranges::count(_restricted, clip.InstanceId(), &Restricted::ClipId)) return false;
    _restricted.push_back({clip.InstanceId(), restriction->Time});
    return true;
}

SoundManager::Playing* SoundManager::Register(SoundSource& source) {
    // A source that is already known keeps its entry. Its Volume and Pitch have been overwritten
    // by Apply, and taking them as the source's own would multiply the factors in twice.
    if (auto* const known = FirstWith(_playing, &Playing::Source, Ref(source))) return known;

    const SoundDef* const def = source.Object().Get<SoundDef>();
    if (!def) {
        Logger().LogWarning("Missing SoundDef component on audio source " + source.Object().Path() + ".");
    }
    // Numbers begin at 1, which leaves 0 for a handle without a sound and for music that is still
    // loading.
    static int32_t s_lastId = 0;
    _playing.push_back({.Id = ++s_lastId,
                        .Source = source,
                        .Category = def ? def->Category : SoundCategory::None,
                        .IgnoresDucking = !def || def->IgnoresDucking,
                        .BaseVolume = GetRandomVolume(def),
                        .BasePitch = GetRandomPitch(def),
                        .SourceVolume = source.Volume,
                        .SourcePitch = source.Pitch,
                        .Clip = source.Clip});
    Playing& sound = _playing.back();
    // The source itself is the trigger, so the lowering ends with this sound and not with others
    // of its category.
    if (const auto* ducking = Settings().FindDucking(sound.Category)) {
        sound.IsDucking = _ducking.Start(sound.Source, sound.Category, ducking->DuckedCategoryDefs);
    }
    // Valid only until _playing next grows or shrinks.
    return &sound;
}

SoundSourceHandle SoundManager::Play(Playing& sound, float fadeInTime) {
    // Sets the volume before the source starts, so that nothing is heard at the unscaled level.
    FadeIn(sound, 0, fadeInTime);
    sound.Source->Play();
    SoundSourceHandle handle;
    handle._id = sound.Id;
    return handle;
}

void SoundManager::FadeIn(Playing& sound, float from, float duration) {
    // Calls off a fade-out that is under way, which would otherwise stop the sound at the end of
    // the new fade.
    sound.EndsWithFade = false;
    if (duration < ShortestFade) {
        sound.Fade.Set(1);
    } else {
        sound.Fade.Start(from, 1, duration);
    }
    Apply(sound);
}

// Only the source is stopped, here or in OnUpdate when the fade is over. The entry stays until
// OnUpdate finds that the source no longer plays.
void SoundManager::FadeOut(Playing& sound, float duration) {
    if (duration < ShortestFade) {
        sound.Fade.Set(0);
        if (sound.Source) sound.Source->Stop();
    } else {
        sound.EndsWithFade = true;
        sound.Fade.Start(sound.Fade.Level(), 0, duration);
    }
}

// Worked out from the stored values each time and not from the present volume, so factors don't
// pile up. A fade at 0.5, a source at 1, a base of 0.8, a category at 0.5 and ducking to 0.2 give
// 0.04. The source has to exist.
void SoundManager::Apply(const Playing& sound) {
    const float ducked = sound.IgnoresDucking ? 1 : _ducking.Factor(sound.Category);
    sound.Source->Volume =
        sound.Fade.Level() * sound.SourceVolume * sound.BaseVolume * _volumes[sound.Category] * ducked;
    sound.Source->Pitch = sound.SourcePitch * sound.BasePitch;
}

bool SoundManager::PlayMusic(const MusicTrack* track, float fadeTime) {
    if (!track) return false;
    for (Music& music : _music) {
        if (music.Track.ID != track->ID) continue;
        // Finds nothing while the track is loading, as its Sound is still 0. Then only the fade
        // time is replaced, and no second load begins.
        Playing* const sound = Find(music.Sound);
        if (!sound) {
            music.FadeTime = fadeTime;
            return true;
        }
        // This one has stopped but isn't unregistered yet, so the track gets a new entry. The old
        // one goes with its own sound number.
        if (!IsPlaying(sound->Source)) continue;
        // Music on its way out at 0.3 rises again from 0.3. A negative time stands for the
        // configured one.
        FadeIn(*sound, sound->Fade.IsRunning() ? sound->Fade.Level() : 0,
               fadeTime < 0 ? Settings().TrackFadeInTime : fadeTime);
        return true;
    }
    const auto load = AssetSystem::LoadAssetAsync<SoundClip>(track->ClipPath);
    // MusicLoaded looks for this entry, so it has to be in the list before the callback is bound.
    _music.push_back({*track, load, fadeTime});
    load.CompletedT(Bind<&SoundManager::MusicLoaded>(this));
    return true;
}

void SoundManager::MusicLoaded(Foundation::AsyncOperationHandle<Asset<SoundClip>> load) {
    const auto music =
        std::ranges::find_if(_music, [&](const Music& each) { return each.Sound == 0 && each.Load == load; });
    // It may have been stopped meanwhile.
    if (music == _music.end()) return load.Release();
    SoundArgs args;
    args.Clip = load.Result();
    if (!args.Clip) Logger().LogError("Failed to load " + music->Track.ClipPath);
    args.Category = music->Track.Category;
    args.Volume = music->Track.Volume;
    args.Loop = true;
    args.FadeInTime = music->FadeTime;
    args.AutoRelease = true;
    // From here on the sound owns the clip: with AutoRelease, Unregister releases it.
    music->Sound = PlayAudioClip(args)._id;
    if (music->Sound) return;
    // No sound has started, so no Unregister will follow, and both the entry and the load are
    // given up here.
    _music.erase(music);
    load.Release();
}

void SoundManager::StopMusic(const MusicTrack& track, float fadeTime) {
    if (StopTracks(track.ID, fadeTime)) return;
    Logger().LogWarning(track.ToString() + " is not managed by this SoundManager instance.");
}

// Without an id, all tracks are stopped. The result tells whether one was found.
bool SoundManager::StopTracks(std::optional<int32_t> id, float fadeTime) {
    bool found = false;
    // Backwards, so that erasing an entry doesn't shift those still to be visited.
    for (size_t i = _music.size(); i-- > 0;) {
        if (id && _music[i].Track.ID != *id) continue;
        found = true;
        if (Playing* const sound = Find(_music[i].Sound)) {
            FadeOut(*sound, fadeTime < 0 ? Settings().TrackFadeOutTime : fadeTime);
        } else {
            // Still loading. MusicLoaded then finds no entry and releases the load.
            _music.erase(_music.begin() + std::ptrdiff_t(i));
        }
    }
    return found;
}

// Also true while the track is loading or fading out, as its entry exists then too.
bool SoundManager::IsPlayingMusicClip(std::string_view trackClipPath) const {
    return !trackClipPath.empty() && std::ranges::count(_music, trackClipPath, [](const Music& music) {
        return std::string_view(music.Track.ClipPath);
    });
}

void SoundManager::OnUpdate() {
    const auto seconds = float(Clock::GameDelta());
    // Fades and ducking come first, because Apply below multiplies the levels of both.
    for (Playing& sound : _playing) {
        if (sound.Fade.Advance(seconds) && sound.EndsWithFade && sound.Source) sound.Source->Stop();
    }
    _ducking.Advance(seconds, [this](SoundCategory category) { return IsCategoryAudible(category); });
    // Unregister fills the gap with the last entry. Going backwards, that one has already been
    // handled: of three sounds, when the first ends, the third takes its place.
    for (size_t i = _playing.size(); i-- > 0;) {
        if (IsPlaying(_playing[i].Source)) {
            Apply(_playing[i]);
        } else {
            Unregister(i);
        }
    }
    // The frame in which a clip has started does not count.
    std::erase_if(_restricted, [seconds](Restricted& clip) {
        // The exchange comes first, so nothing is taken off on the first visit. A time of 0.016
        // with frames of 0.010 goes to 0.006 on the second and below zero on the third, where the
        // clip is free again.
        return !std::exchange(clip.IsNew, false) && (clip.Left -= seconds) <= 0;
    });
}

void SoundManager::Unregister(size_t index) {
    // Taken out whole before the list shrinks, as the rest still needs its values. The order of
    // _playing isn't kept.
    const Playing sound = std::exchange(_playing[index], std::move(_playing.back()));
    _playing.pop_back();
    if (sound.IsDucking) _ducking.Stop(sound.Source);
    std::erase_if(_music, [&](const Music& music) { return music.Sound == sound.Id; });
    if (sound.ReleasesClip) AssetSystem::Release(sound.Clip);
    // The clip, the music entry and the ducking are dealt with even when the source has been
    // destroyed; only the source's own values need it.
    if (!sound.Source) return;
    if (sound.IsOwn) return GiveBack(*sound.Source);
    // Apply has overwritten these, so a source that belongs to others gets back what it had on
    // registering.
    sound.Source->Volume = sound.SourceVolume;
    sound.Source->Pitch = sound.SourcePitch;
    sound.Source->Clip = sound.Clip;
}

// Idle sources may have been destroyed meanwhile; such references are dropped on the way. A new
// object needs its SoundDef, which PlayAudioClip takes for granted.
SoundSource* SoundManager::TakeSource() {
    while (!_idle.empty()) {
        const Ref<SoundSource> source = std::move(_idle.back());
        _idle.pop_back();
        if (source) return source.Get();
    }
    SceneObject* const object = Create("---", &Object());
    object->Add<SoundDef>();
    return object->Add<SoundSource>();
}

void SoundManager::GiveBack(SoundSource& source) {
    source.Object().SetName("---");
    source.Clip = {};
    // Register takes the source's volume as a factor. Left at the 0 of a finished fade-out, it
    // would silence the next sound.
    source.Volume = source.Pitch = 1;
    _idle.emplace_back(source);
}

// Sources in use aren't touched and come back to the emptied list when they end.
void SoundManager::ClearAudioSourceCache() {
    for (const auto& source : std::exchange(_idle, {})) {
        if (source) Destroy(&source->Object());
    }
}

// Decides whether sounds of this category may lower others while the level is moving.
bool SoundManager::IsCategoryAudible(SoundCategory category) const {
    return !_muted[category] && _volumes[category] > std::numeric_limits<float>::min();
}

bool SoundManager::StartDucking(SoundDucker& ducker) {
    // None as the trigger category makes the lowering count without any question of audibility. It
    // is heard from the next update on.
    return _ducking.Start(Ref<Component>(ducker), SoundCategory::None, ducker.Ducked());
}

void SoundManager::StopDucking(SoundDucker& ducker) { _ducking.Stop(Ref<Component>(ducker)); }

}
