#include "platform/sound/Sound.h"

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/Mixer.h"
#include "platform/sound/SoundListener.h"
#include "platform/system/System.h"

namespace Platform {

namespace {

constexpr double SecondsBetweenTries = 3;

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
    std::optional<Mixer::Listener> ear;
    if (const SoundListener* listener = SoundListener::Heard()) {
        ear = {listener->Object().WorldPosition(), listener->Object().WorldRotation()};
    }
    mixer.Update(ear);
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

}
