/*
 * Holds the mixer to what can be measured: how long its voices play, and how loud, how high and on
 * which side they are heard. Pass moves the clock and updates the mixer in steps of a twentieth of
 * a second, while Listen renders into memory and measures the result without moving the clock. The
 * playing time a test reckons with is therefore the sum of its Pass calls. Voices are locals of
 * the test bodies, so they go before the fixture's mixer they were made with.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "platform/frame/Clock.h"
#include "platform/sound/Mixer.h"
#include "tests/platform/sound/MadeMedia.h"

namespace Platform {

using Tests::MakeSound;

namespace {

constexpr int Rate = 44100;
constexpr Mixer::Listener Here;

class MixerTest : public testing::Test {
  protected:
    MixerTest() { Clock::ResetForTests(); }
    ~MixerTest() override { Clock::ResetForTests(); }

    // At 441 Hz and 44100 samples a second a period is exactly 100 samples. The amplitude stays at
    // the default 0.5, which Listen should give back for an unchanged voice.
    static std::shared_ptr<const SoundClip> Clip(double seconds, double hertz = 441) {
        return *SoundClip::Read("tone",
                                MakeSound("wav", {.Seconds = seconds, .Hertz = hertz, .Channels = 2}));
    }

    void Pass(double seconds, std::optional<Mixer::Listener> listener = Here) {
        for (int i = 0; i < std::lround(seconds * 20); ++i) {
            Clock::Advance(0.05);
            mixer.Update(listener);
        }
    }

    struct Heard {
        double Left, Right;  // amplitudes of a sine as loud
        double Hertz;
    };
    // What comes out in the next tenth of a second, after the moment in which changes fade in.
    Heard Listen(std::optional<Mixer::Listener> listener = Here) {
        mixer.Update(listener);
        std::vector<float> samples(Rate / 10 * 2);
        mixer.Output()->Render(samples);
        // Overwrites the first rendering, so that only the steady sound after the fade is
        // measured.
        mixer.Output()->Render(samples);
        double left = 0, right = 0;
        int rises = 0;
        for (size_t i = 2; i < samples.size(); i += 2) {
            left += samples[i] * samples[i];
            right += samples[i + 1] * samples[i + 1];
            // Counts the climbs of both channels' sum through zero, one a period. A tenth of a
            // second holds 44.1 periods of 441 Hz, so 44 or 45 are counted and 440 or 450 comes
            // out, which is why the tests allow 10.
            rises += samples[i - 2] + samples[i - 1] < 0 && samples[i] + samples[i + 1] >= 0;
        }
        const double count = samples.size() / 2.0;
        // The mean square of a sine is half its squared amplitude, so it is doubled before the
        // root.
        return {std::sqrt(2 * left / count), std::sqrt(2 * right / count), rises * 10.0};
    }

    Mixer mixer;
};

}

TEST_F(MixerTest, WithoutADeviceASoundEndsAtItsLengthByItsPitch) {
    Voice voice(mixer);
    voice.Pitch = 2;
    voice.Play(Clip(2));
    EXPECT_TRUE(voice.IsPlaying());
    Pass(0.9);
    EXPECT_TRUE(voice.IsPlaying());
    // Two seconds at pitch 2 last one: 0.9 falls short of it, 1.1 is past it.
    Pass(0.2);
    EXPECT_FALSE(voice.IsPlaying());
}

TEST_F(MixerTest, APausedGameHoldsItsSounds) {
    Voice voice(mixer);
    voice.Play(Clip(0.5));
    Pass(0.3);
    mixer.Pause(true);
    Pass(5);
    EXPECT_TRUE(voice.IsPlaying());
    mixer.Pause(false);
    EXPECT_TRUE(voice.IsPlaying());
    // Only 0.3 + 0.3 seconds count against the clip's 0.5, not the five in between.
    Pass(0.3);
    EXPECT_FALSE(voice.IsPlaying());
}

TEST_F(MixerTest, ATonesVolumePitchAndPlaceAreHeard) {
    mixer.SetOutput(SoundOutput::OpenInMemory(Rate, 4));
    Voice voice(mixer);
    voice.Loop = true;
    voice.Play(Clip(1));
    auto heard = Listen();
    EXPECT_NEAR(heard.Left, 0.5, 0.02);
    EXPECT_NEAR(heard.Right, 0.5, 0.02);
    EXPECT_NEAR(heard.Hertz, 440, 10);

    voice.Volume = 0.5;
    voice.Pitch = 2;
    heard = Listen();
    EXPECT_NEAR(heard.Left, 0.25, 0.02);
    EXPECT_NEAR(heard.Hertz, 880, 10);

    EXPECT_NEAR(Listen(std::nullopt).Left, 0, 0.001);

    // At the right, then with the listener turned about, at his left; beyond the range, nowhere.
    voice.SpatialBlend = 1;
    voice.Position = {15, 0, 0};
    heard = Listen();
    EXPECT_GT(heard.Right, 3 * heard.Left);
    heard = Listen(Mixer::Listener{{}, glm::angleAxis(glm::radians(180.0f), glm::vec3(0, 1, 0))});
    EXPECT_GT(heard.Left, 3 * heard.Right);
    voice.Position = {30, 0, 0};
    EXPECT_NEAR(Listen().Right, 0, 0.001);
}

TEST_F(MixerTest, TheLoudestHaveTheChannelsAndTheOthersRunOn) {
    mixer.SetOutput(SoundOutput::OpenInMemory(Rate, 1));
    Voice quiet(mixer), loud(mixer);
    quiet.Volume = 0.2;
    quiet.Play(Clip(2, 441));
    loud.Play(Clip(1, 882));
    EXPECT_NEAR(Listen().Hertz, 880, 10);
    // The quiet voice has no channel yet its time runs: at 1.5 of its 2 seconds it takes over the
    // one the loud voice has left, and at 2.1 it is over.
    Pass(1.5);
    EXPECT_FALSE(loud.IsPlaying());
    EXPECT_TRUE(quiet.IsPlaying());
    EXPECT_NEAR(Listen().Hertz, 440, 10);
    Pass(0.6);
    EXPECT_FALSE(quiet.IsPlaying());
}

TEST_F(MixerTest, ASoundGoesOnThroughAnotherDevice) {
    mixer.SetOutput(SoundOutput::OpenInMemory(Rate, 1));
    Voice voice(mixer);
    voice.Play(Clip(2));
    Pass(0.5);
    mixer.SetOutput(nullptr);
    Pass(0.5);
    EXPECT_TRUE(voice.IsPlaying());
    mixer.SetOutput(SoundOutput::OpenInMemory(Rate, 1));
    EXPECT_NEAR(Listen().Left, 0.5, 0.02);
    Pass(1.1);
    EXPECT_FALSE(voice.IsPlaying());
}

TEST_F(MixerTest, AStreamNobodyFedGoesOnWhereTheClockIs) {
    mixer.SetOutput(SoundOutput::OpenInMemory(Rate, 1));
    Voice music(mixer);
    music.Play(Clip(12));
    Listen();
    // Three seconds in one go with no update between them, so nothing refills the stream
    // meanwhile.
    std::vector<float> longLoad(Rate * 2 * 3);
    mixer.Output()->Render(longLoad);
    EXPECT_NEAR(Listen().Left, 0.5, 0.02);
}

}
