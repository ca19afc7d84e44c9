#include "platform/sound/Mixer.h"

#include <algorithm>
#include <cmath>

#include "platform/frame/Clock.h"

namespace Platform {

namespace {

// Slower than this a sound would never end.
constexpr float LowestPitch = 0.01f;

SoundOutput::Hearing Hear(const Voice& voice, float pitch, const std::optional<Mixer::Listener>& listener) {
    SoundOutput::Hearing hearing{.Gain = 0, .Pitch = pitch, .Direction = {}};
    if (!listener) return hearing;
    hearing.Gain = std::clamp(voice.Volume, 0.0f, 1.0f);
    const float blend = std::clamp(voice.SpatialBlend, 0.0f, 1.0f);
    if (blend == 0) return hearing;

    const glm::vec3 way = glm::inverse(listener->Rotation) * (voice.Position - listener->Position);
    const float distance = glm::length(way);
    const float range = voice.MaxDistance - voice.MinDistance;
    const float fall = distance <= voice.MinDistance ? 0
                       : range <= 0                  ? 1
                                                     : (distance - voice.MinDistance) / range;
    hearing.Gain *= 1 - blend * std::min(fall, 1.0f);
    const glm::vec3 ahead(0, 0, 1);
    hearing.Direction = distance < 1e-5f ? ahead : glm::mix(ahead, way / distance, blend);
    return hearing;
}

}

double Mixer::Now() const { return (_paused ? _pausedAt : Clock::UnscaledTime()) - _pauses; }

void Mixer::Pause(bool pause) {
    if (pause == _paused) return;
    if (pause) {
        _pausedAt = Clock::UnscaledTime();
    } else {
        _pauses += Clock::UnscaledTime() - _pausedAt;
    }
    _paused = pause;
    if (_output) _output->Pause(pause);
}

void Mixer::SetOutput(std::unique_ptr<SoundOutput> output) {
    for (Voice* voice : _playing) voice->_channel = -1;
    _output = nullptr;
    _output = std::move(output);
    _channels.assign(_output ? _output->Channels() : 0, {});
    if (_output && _paused) _output->Pause(true);
}

void Mixer::Update(const std::optional<Listener>& listener) {
    if (_paused) return;
    for (size_t i = _playing.size(); i-- > 0;) {
        Voice& voice = *_playing[i];
        if (voice.IsPlaying()) {
            voice.BeforeHearing();
            voice._place = voice.Place();
            voice._since = Now();
            voice._hearing = Hear(voice, voice.PlayedPitch(), listener);
        } else {
            voice.Stop();
        }
    }
    if (!_output) return;
    _output->BeginChanges();
    HandOutChannels();
    for (int i = 0; i < _output->Channels(); ++i) PlayOn(i);
    _output->EndChanges();
}

void Mixer::HandOutChannels() {
    const size_t channels = _channels.size();
    if (_playing.size() > channels) {
        // Who has a channel keeps it against a hardly louder one: every change can be heard.
        const auto rank = [](const Voice* voice) {
            return voice->_hearing.Gain * (voice->_channel < 0 ? 1.0f : 1.1f);
        };
        std::nth_element(_playing.begin(), _playing.begin() + channels, _playing.end(),
                         [&rank](const Voice* a, const Voice* b) { return rank(a) > rank(b); });
        for (size_t i = channels; i < _playing.size(); ++i) {
            if (_playing[i]->_channel >= 0) TakeChannel(*_playing[i]);
        }
    }
    for (size_t i = 0; i < std::min(channels, _playing.size()); ++i) {
        Voice& voice = *_playing[i];
        if (voice._channel >= 0) continue;
        voice._channel = FreeChannel();
        _channels[voice._channel] = {&voice, voice.Loop};
        _output->Start(voice._channel, voice._clip, voice._place, voice.Loop, voice._hearing);
    }
}

void Mixer::PlayOn(int index) {
    Channel& channel = _channels[index];
    const auto state = _output->Feed(index);
    if (!channel.Owner) return;
    const Voice& voice = *channel.Owner;
    if (state == SoundOutput::State::Starved || channel.Loop != voice.Loop) {
        channel.Loop = voice.Loop;
        _output->Start(index, voice._clip, voice._place, voice.Loop, voice._hearing);
    } else {
        _output->Change(index, voice._hearing);
    }
}

int Mixer::FreeChannel() {
    int free = -1;
    for (int i = 0; i < static_cast<int>(_channels.size()); ++i) {
        if (_channels[i].Owner) continue;
        free = i;
        if (!_output->IsBusy(i)) break;
    }
    return free;
}

void Mixer::TakeChannel(Voice& voice) {
    _output->Stop(voice._channel);
    _channels[voice._channel] = {};
    voice._channel = -1;
}

void Voice::Play(std::shared_ptr<const SoundClip> clip, double from) {
    Stop();
    if (!clip) return;
    _clip = std::move(clip);
    _place = from;
    _since = _mixer.Now();
    _mixer._playing.push_back(this);
}

void Voice::Stop() {
    if (!_clip) return;
    // The device is a moment behind the clock: the end of a sound that is over is still to be heard.
    const bool cut = IsPlaying();
    auto& playing = _mixer._playing;
    *std::find(playing.begin(), playing.end(), this) = playing.back();
    playing.pop_back();
    _clip = nullptr;
    if (_channel < 0) return;
    if (cut) _mixer._output->Stop(_channel);
    _mixer._channels[_channel].Owner = nullptr;
    _channel = -1;
}

bool Voice::IsPlaying() const { return _clip && (Loop || Place() < _clip->Length()); }

double Voice::Place() const {
    const double place = _place + (_mixer.Now() - _since) * PlayedPitch();
    return Loop && _clip->Length() > 0 ? std::fmod(place, _clip->Length()) : place;
}

double Voice::PlayedPitch() const { return std::max(Pitch, LowestPitch); }

}
