/*
 * Gives the sound tests a manager, a configuration they can change at any time, two clips and a
 * record of what was logged. The manager and the test share the one configuration object, so a
 * change made in the test body takes effect without being handed over again.
 */
#pragma once

#include "data/sound/SoundConfig.h"
#include "data/sound/SoundManager.h"
#include "platform/core/Log.h"
#include "platform/sound/Sound.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/platform/sound/MadeMedia.h"

namespace Tovanel::Sound {

// A sound manager with a configuration of its own, stepped by hand.
class SoundTest : public SceneTest {
  protected:
    SoundTest() { manager->Config = config; }
    ~SoundTest() override {
        // The sink writes into this object's log, so it must go before the members do.
        Platform::Log::RemoveSink(_sink);
        Platform::Sound::ResetForTests();
    }

    static Asset<SoundClip> MakeClip(double seconds) {
        return *SoundClip::Read("tone", Tests::MakeSound("wav", {.Seconds = seconds, .Rate = 8000}));
    }
    static SoundArgs Args(SoundCategory category, const Asset<SoundClip>& clip) {
        SoundArgs args;
        args.Category = category;
        args.Clip = clip;
        return args;
    }
    // Of the loudest that plays below the manager, as it would be heard.
    float Loudness() const {
        float loudest = 0;
        for (const SoundSource* source : manager->Object().GetAllBelow<SoundSource>()) {
            if (source->IsPlaying()) loudest = std::max(loudest, source->Volume);
        }
        return loudest;
    }

    std::string log;  // warnings and errors
    std::shared_ptr<SoundConfig> config = std::make_shared<SoundConfig>();
    SoundManager* manager = SoundManager::Get(true);
    // Twenty seconds outlast the steps of the tests, so a clip falls silent because it was stopped
    // and not because it ran out.
    Asset<SoundClip> clip = MakeClip(20), other = MakeClip(20);

  private:
    int64_t _sink = Platform::Log::AddSink([this](Platform::Log::Level level, std::string_view text, auto) {
        if (level != Platform::Log::Level::Info) log += std::string(text) + "\n";
    });
};

}
