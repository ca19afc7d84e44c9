/*
 * Checks how music gives way to duckers and voices, and which listener is heard. The fixture
 * starts one long music clip at full level; a test then starts or stops a ducker, steps the scene
 * by tenths of a second and reads the loudest level below the manager. The fades here mostly last
 * one second, so ten steps complete one.
 */
#include "data/sound/AudioListenerSwitch.h"
#include "data/sound/SoundDucker.h"
#include "tests/data/sound/SoundFixture.h"

namespace Tovanel::Sound {

namespace {

class SoundDuckingTest : public SoundTest {
  protected:
    SoundDuckingTest() { manager->PlayAudioClip(Args(SoundCategory::Music, clip)); }

    static SoundDucker* MakeDucker(float volume) {
        SoundDucker* const ducker = Create("Ducker")->Add<SoundDucker>();
        ducker->DuckedCategoryDefs = {{SoundCategory::Music, volume, 1, 1}};
        return ducker;
    }
    // After these tenths of a second.
    float After(int steps) {
        Step(steps);
        return Loudness();
    }
};

}

TEST_F(SoundDuckingTest, TheLowestOfSeveralHoldsUntilItLetsGo) {
    SoundDucker* const quiet = MakeDucker(0.2f);
    SoundDucker* const half = MakeDucker(0.5f);
    quiet->StartDucking();
    half->StartDucking();
    // Halfway through its second the quieter ducker has come from 1 to 0.6, on its way to 0.2.
    EXPECT_NEAR(After(5), 0.6, 0.01);
    EXPECT_NEAR(After(5), 0.2, 0.01);
    EXPECT_NEAR(After(1), 0.2, 0.01);
    quiet->StopDucking();
    // The released ducker climbs towards 1, not towards the other's 0.5: 0.2 + 0.2 * 0.8 = 0.36.
    // The lower of the two counts, so the rise ends at 0.5.
    EXPECT_NEAR(After(2), 0.36, 0.01);
    EXPECT_NEAR(After(10), 0.5, 0.01);
    half->StopDucking();
    EXPECT_NEAR(After(11), 1, 0.01);
}

TEST_F(SoundDuckingTest, StartsAgainFromWhereItIs) {
    SoundDucker* const ducker = MakeDucker(0.2f);
    ducker->StartDucking();
    After(10);
    ducker->StopDucking();
    EXPECT_NEAR(After(5), 0.6, 0.01);
    ducker->StartDucking();
    // Half of the way from 0.6 back to 0.2. Destroying the ducker then releases it like a stop:
    // half of the way from 0.4 to 1 is 0.7.
    EXPECT_NEAR(After(5), 0.4, 0.01);
    Destroy(&ducker->Object());
    EXPECT_NEAR(After(5), 0.7, 0.02);
    EXPECT_NEAR(After(6), 1, 0.01);
}

TEST_F(SoundDuckingTest, ADuckerWithoutCategoriesLowersNothingAndOneForAllLowersAll) {
    SoundDucker* const ducker = MakeDucker(0.2f);
    ducker->DuckedCategoryDefs = {};
    EXPECT_FALSE(manager->StartDucking(*ducker));
    ducker->DuckEverything = true;
    ducker->Volume = 0.3f;
    ducker->StartDucking();
    EXPECT_NEAR(After(8), 0.3, 0.01);
}

TEST_F(SoundDuckingTest, VoicesLowerMusicWhileTheyPlay) {
    config->DuckingDefs = {{SoundCategory::Voice, {{SoundCategory::Music, 0.5f, 1, 1}}}};
    SoundArgs voice = Args(SoundCategory::Voice, other);
    // So faint that the loudest level measured is still that of the music.
    voice.Volume = 0.01f;
    SoundSourceHandle speaking = manager->PlayAudioClip(voice);
    EXPECT_NEAR(After(10), 0.5, 0.01);
    speaking.Stop(0);
    EXPECT_NEAR(After(12), 1, 0.01);

    // A muted voice lowers nothing before its level holds.
    manager->SetCategoryVolume(SoundCategory::Voice, 0);
    manager->PlayAudioClip(voice);
    EXPECT_NEAR(After(9), 1, 0.01);
    EXPECT_NEAR(After(2), 0.5, 0.01);
}

TEST_F(SoundDuckingTest, WhatIgnoresDuckingKeepsItsLevel) {
    SoundArgs args = Args(SoundCategory::Music, other);
    args.IgnoresDucking = true;
    args.Volume = 0.9f;
    manager->PlayAudioClip(args);
    MakeDucker(0.2f)->StartDucking();
    // The fixture's music has sunk to 0.2 by now, which leaves this clip as the loudest.
    EXPECT_NEAR(After(10), 0.9, 0.01);
}

TEST_F(SoundDuckingTest, TheListenerWithTheHighestPriorityHears) {
    const auto add = [](int32_t priority) {
        SceneObject* const object = Create("Ear");
        auto* const one = object->Add<AudioListenerSwitch>();
        one->AudioListener = object->Add<SoundListener>();
        one->Priority = priority;
        // Switched off and on again so that it registers with the listener and priority set above.
        one->SetEnabled(false);
        one->SetEnabled(true);
        return one;
    };
    AudioListenerSwitch* const high = add(5);
    AudioListenerSwitch* const low = add(1);
    EXPECT_EQ(SoundListener::Heard(), high->AudioListener.Get());
    high->SetEnabled(false);
    EXPECT_EQ(SoundListener::Heard(), low->AudioListener.Get());
}

}
