#include "platform/sound/Sound.h"

#include <algorithm>
#include <vector>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/Mixer.h"
#include "platform/sound/SoundSource.h"
#include "platform/system/System.h"

namespace Platform {

namespace {

constexpr double SecondsBetweenTries = 3;

std::vector<SoundListener*> s_listeners;

struct Device {
    bool Wanted = false, WasThere = false, IsOpening = false;
    double NextTry = 0;
};
Device s_device;

void DeviceOpened(WorkResult<std::unique_ptr<SoundOutput>> result) {
    s_device.IsOpening = false;
    s_device.NextTry = Clock::RealTime() + SecondsBetweenTries;
    if (result && result.Value()) {
        s_device.WasThere = true;
        Sound::GameMixer().SetOutput(std::move(result.Value()));
    } else if (!s_device.WasThere) {
        s_device.Wanted = false;
        Log::Info("There is no sound device: the game plays in silence");
    }
}

void FollowDevice(Mixer& mixer) {
    if (!s_device.Wanted || s_device.IsOpening) return;
    if (mixer.Output()) {
        if (!mixer.Output()->IsLost()) return;
        Log::Warning("The sound device is gone; looking for another");
        mixer.SetOutput(nullptr);
    }
    if (Clock::RealTime() < s_device.NextTry) return;
    s_device.IsOpening = true;
    Workers::Run(&SoundOutput::OpenDevice, &DeviceOpened);
}

void Advance() {
    Mixer& mixer = Sound::GameMixer();
    FollowDevice(mixer);
    mixer.Pause(System::IsPaused());
    if (s_listeners.empty()) {
        mixer.Update(std::nullopt);
    } else {
        const SceneObject& ear = s_listeners.back()->Object();
        mixer.Update(Mixer::Listener{ear.WorldPosition(), ear.WorldRotation()});
    }
}

const Loop::Turn s_turn(Stage::Layout, &Advance);
const Loop::Turn s_quit(Stage::Quit, [] { Sound::GameMixer().SetOutput(nullptr); });

}

Mixer& Sound::GameMixer() {
    // Never destroyed: sources may outlive everything.
    static Mixer& mixer = *new Mixer;
    return mixer;
}

void Sound::OpenDevice() { s_device.Wanted = true; }

void Sound::ResetForTests() {
    s_device = {};
    GameMixer().SetOutput(nullptr);
}

COMPONENT(SoundSource);
COMPONENT(SoundListener);

SoundSource::SoundSource() : Voice(Sound::GameMixer()) {}

void SoundSource::Play() {
    if (IsActiveAndEnabled()) Voice::Play(Clip.Shared());
}

void SoundSource::OnEnabled() {
    if (!std::exchange(_hasBegun, true) && PlaysOnCreation) Play();
}

void SoundSource::BeforeHearing() { Position = Object().WorldPosition(); }

void SoundListener::OnEnabled() { s_listeners.push_back(this); }

void SoundListener::OnDisabled() { std::erase(s_listeners, this); }

}
