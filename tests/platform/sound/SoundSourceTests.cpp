/*
 * Plays a two second tone through a SoundSource in a scene and checks when it stops and who hears
 * it. The sources play through the shared Sound::GameMixer, so the destructor resets that along
 * with System after each test. Step moves the scene on; Listen takes one step and then renders
 * from the mixer's output, so an output has to be set before it is called.
 */
#include "platform/frame/Clock.h"
#include "platform/sound/Sound.h"
#include "platform/sound/SoundListener.h"
#include "platform/sound/SoundSource.h"
#include "platform/system/System.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/platform/sound/MadeMedia.h"

namespace Platform {

namespace {

// The library reads this once, at its first use.
const int s_withoutSoundCard = setenv("ALSOFT_DRIVERS", "null", 1);

class SoundSourceTest : public SceneTest {
  protected:
    SoundSourceTest() { source->Clip = clip; }
    ~SoundSourceTest() override {
        System::ResetForTests();
        Sound::ResetForTests();
    }

    // How loud the next twentieth of a second is, at its loudest.
    float Listen() {
        Step();
        std::vector<float> samples(44100 / 20 * 2);
        Sound::GameMixer().Output()->Render(samples);
        // A twentieth of a second holds 22 periods of 440 Hz, so the highest sample is close to
        // the amplitude.
        return *std::max_element(samples.begin(), samples.end());
    }

    std::shared_ptr<SoundClip> clip = *SoundClip::Read("tone", Tests::MakeSound("wav", {.Seconds = 2}));
    SceneObject* object = Create("Speaker");
    SoundSource* source = object->Add<SoundSource>();
};

}

TEST_F(SoundSourceTest, PlaysByTheClockAlsoAtGameSpeedZeroAndNotWhilePaused) {
    Clock::SetGameSpeed(0);
    source->Pitch = 2;
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    // At pitch 2 the clip lasts one second: 9 steps must fall short of it and 11 go past it. The
    // 30 steps while paused do not count.
    Step(9);
    EXPECT_TRUE(source->IsPlaying());
    System::SetPaused(true);
    Step(30);
    EXPECT_TRUE(source->IsPlaying());
    System::SetPaused(false);
    Step(2);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundSourceTest, StopsWithItsObjectAndNeedsItAndAClip) {
    source->Play();
    object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    // Switching the object on again does not take up the sound that switching it off ended.
    object->SetActive(true);
    EXPECT_FALSE(source->IsPlaying());
    source->Clip = {};
    source->Play();
    EXPECT_FALSE(source->IsPlaying());

    source->Clip = clip;
    source->Play();
    // Nothing is expected afterwards: the object only has to be able to go while its sound plays.
    Destroy(object);
    Step();
}

TEST_F(SoundSourceTest, PlaysOnThroughTheDeviceThatIsThere) {
    // 0 says that the variable was set, so that the device opened here is the one without a sound
    // card.
    ASSERT_EQ(s_withoutSoundCard, 0);
    Sound::OpenDevice();
    source->Play();
    Step(2);
    ASSERT_TRUE(Sound::GameMixer().Output());
    Sound::GameMixer().SetOutput(nullptr);
    Step(5);
    EXPECT_TRUE(source->IsPlaying());
    Step(30);
    // The test does not open a device again: the new output has to come from the steps alone.
    EXPECT_TRUE(Sound::GameMixer().Output());
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundSourceTest, IsHeardAtItsPlaceByTheListener) {
    Sound::GameMixer().SetOutput(SoundOutput::OpenInMemory(44100, 4));
    source->Loop = true;
    source->SpatialBlend = 1;
    source->Play();
    EXPECT_EQ(Listen(), 0);

    SceneObject* const ear = Create("Ear");
    ear->Add<SoundListener>();
    EXPECT_GT(Listen(), 0.2);
    ear->SetWorldPosition({100, 0, 0});
    // This piece still holds the fade to silence; only the next one can be exactly 0.
    Listen();
    EXPECT_EQ(Listen(), 0);
    object->SetWorldPosition({100, 0, 1});
    EXPECT_GT(Listen(), 0.2);
    ear->SetActive(false);
    Listen();
    EXPECT_EQ(Listen(), 0);
}

}
