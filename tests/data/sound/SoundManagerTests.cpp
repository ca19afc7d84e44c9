/*
 * Covers the sound manager from the call that starts a sound to the samples that come out: lookup
 * by name, handles, fades, restrictions, random choice, borrowed scene sources and the player's
 * volume settings. Most tests start a sound, step the scene by tenths of a second and then compare
 * the source's volume or the handle's state. Missing sounds are recognised by the warnings in the
 * fixture's log.
 */
#include "data/sound/SoundObject.h"
#include "data/sound/SoundOptions.h"
#include "data/sound/UISoundAction.h"
#include "platform/core/Format.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "platform/scene/Template.h"
#include "tests/data/sound/SoundFixture.h"

namespace Tovanel::Sound {

namespace {

using SoundManagerTest = SoundTest;

}

TEST_F(SoundManagerTest, FindsSoundsOfTheInterfaceInAnyCaseAndWarnsOfMissingOnes) {
    config->UISoundDefs = {{SoundCategory::UI, "Tap", clip, 0.5f}, {SoundCategory::UI, "tap", other}};
    manager->SetCategoryVolume(SoundCategory::UI, 0.5f);
    EXPECT_TRUE(manager->PlayUISound("tAP").IsPlaying());
    // The first of two names that differ only in case wins: its own 0.5 times the category's 0.5
    // gives 0.25.
    EXPECT_FLOAT_EQ(Loudness(), 0.25f);

    EXPECT_FALSE(manager->PlayUISound("Tip").IsValid());
    EXPECT_NE(log.find("Missing UI sound: Tip"), std::string::npos);
}

TEST_F(SoundManagerTest, AnActionPlaysItsOwnSoundOnlyWhereNoneIsNamed) {
    SceneObject& bell = *Create("Bell");
    bell.Add<UISoundAction>()->SoundName = "Own";
    // An empty name is reported and does not fall back to the action's own sound. None of these
    // names is configured, so the warnings tell which one was asked for.
    bell.Get<UISoundAction>()->PlaySound("");
    EXPECT_NE(log.find("soundName is null or empty"), std::string::npos);
    CallByName(bell, "PlaySound", std::string("Other"));
    EXPECT_NE(log.find("Missing UI sound: Other"), std::string::npos);
    // Has to come before the call without an argument, which does bring the own name into the log.
    EXPECT_EQ(log.find("Own"), std::string::npos);
    CallByName(bell, "PlaySound");
    EXPECT_NE(log.find("Missing UI sound: Own"), std::string::npos);
}

TEST_F(SoundManagerTest, AHandleNeverReachesALaterSound) {
    SoundSourceHandle first = manager->PlayAudioClip(Args(SoundCategory::UI, MakeClip(0.3)));
    // Half a second, longer than the clip of 0.3, so its source is free to be used again.
    Step(5);
    EXPECT_FALSE(first.IsValid());
    const int sources = int(manager->Object().ChildCount());
    const SoundSourceHandle second = manager->PlayAudioClip(Args(SoundCategory::UI, clip));
    EXPECT_EQ(manager->Object().ChildCount(), sources);  // the same source again
    // The old handle points at a source that now plays something else; stopping through it must
    // leave the second sound alone.
    first.Stop(0);
    EXPECT_TRUE(second.IsPlaying());
    EXPECT_FALSE(SoundSourceHandle().IsValid());
}

TEST_F(SoundManagerTest, FadesFromThePresentLevelAndStandsStillWithGameTime) {
    SoundArgs args = Args(SoundCategory::Ambient, clip);
    args.FadeInTime = 1;
    SoundSourceHandle handle = manager->PlayAudioClip(args);
    EXPECT_EQ(Loudness(), 0);
    Step(5);
    EXPECT_NEAR(Loudness(), 0.5, 0.01);
    // At speed zero the fade has to wait. The speed is set back to 1 because the fade out below
    // needs game time to pass.
    Clock::SetGameSpeed(0);
    Step(5);
    EXPECT_NEAR(Loudness(), 0.5, 0.01);
    Clock::SetGameSpeed(1);

    SoundSourceHandle copy = handle;
    handle.Stop(1);
    EXPECT_FALSE(handle.IsValid());
    // The fade out starts at the 0.5 reached so far, not at full level, so half of its second
    // leaves 0.25.
    Step(5);
    EXPECT_NEAR(Loudness(), 0.25, 0.01);
    // Stop gives up just the handle it was called on; a copy still reaches the sound while it
    // fades.
    EXPECT_TRUE(copy.IsPlaying());
    copy.Stop(0.01f);  // too short for a fade
    EXPECT_FALSE(manager->Object().Child(0)->Get<SoundSource>()->IsPlaying());
}

TEST_F(SoundManagerTest, ARestrictedClipStartsOnceWithinItsTime) {
    config->RestrictedSoundDefs = {{SoundCategory::Foley}};
    const auto plays = [&](const Asset<SoundClip>& which) {
        return manager->PlayAudioClip(Args(SoundCategory::Foley, which)).IsPlaying();
    };
    EXPECT_TRUE(plays(clip));
    EXPECT_FALSE(plays(clip));
    EXPECT_TRUE(plays(other));
    Step();
    // The default time is longer than one step and ends by the second. The refused attempt here
    // does not start it anew, or the last one would be refused too.
    EXPECT_FALSE(plays(clip));
    Step();
    EXPECT_TRUE(plays(clip));
}

TEST_F(SoundManagerTest, AnEntryPlaysOneOfItsClipsWithItsChance) {
    SoundEntry entry;
    entry.Clip = clip;
    // Clip alone is not enough; the choice is made from Clips, which is still empty.
    EXPECT_FALSE(manager->PlaySoundEntry(entry, {}).IsValid());
    entry.Clips = {clip, other};
    EXPECT_TRUE(manager->PlaySoundEntry(entry, {1, 2, 3}).IsPlaying());
    EXPECT_EQ(manager->Object().Child(0)->WorldPosition(), glm::vec3(1, 2, 3));

    // The fixed seed makes the draws repeatable. The spread of such a count is about 14.5, so 60
    // leaves some four times that.
    Random::Seed(1);
    entry.Weight = 0.3f;
    int heard = 0;
    for (int i = 0; i < 1000; ++i) heard += manager->PlaySoundEntry(entry, {}).IsValid();
    EXPECT_NEAR(heard, 300, 60);
}

TEST_F(SoundManagerTest, ASourceOfTheSceneGetsBackWhatItHad) {
    SoundSource* const source = Create("Bell")->Add<SoundSource>();
    EXPECT_FALSE(manager->PlayAudioSource(source, 0).IsValid());
    source->Clip = MakeClip(0.25);
    source->Volume = 0.8f;
    source->Object().Add<SoundDef>()->Volume = 0.5f;
    EXPECT_TRUE(manager->PlayAudioSource(source, 0).IsPlaying());
    // The source's own 0.8 times the definition's 0.5. Once the quarter second is over, the source
    // has its 0.8 again.
    EXPECT_FLOAT_EQ(source->Volume, 0.4f);
    Step(4);
    EXPECT_FLOAT_EQ(source->Volume, 0.8f);

    // Played again while it fades out, it comes back to its full level.
    source->Clip = clip;
    manager->PlayAudioSource(source, 0).Stop(1);
    Step(5);
    manager->PlayAudioSource(source, 0);
    // Must be reckoned from the remembered 0.8; from the half-faded level it would come out lower.
    EXPECT_FLOAT_EQ(source->Volume, 0.4f);
    Destroy(&source->Object());
    // The manager has to get through these steps although the source it was playing is gone.
    Step(2);
}

TEST_F(SoundManagerTest, AnObjectWithASoundPlaysWhileItStands) {
    SceneObject* const bell = Create("Bell");
    // Kept inactive while it is put together, so that waking finds the clip and the flag already
    // set.
    bell->SetActive(false);
    auto* const source = bell->Add<SoundSource>();
    source->Clip = clip;
    bell->Add<SoundDef>();
    bell->Add<SoundObject>()->playOnAwake = true;
    bell->SetActive(true);
    EXPECT_TRUE(source->IsPlaying());
    const Ref<SceneObject> managers = manager->Object();
    Destroy(managers);
    Step();
    // No manager is made for it.
    Instantiate(*bell);
    EXPECT_FALSE(SoundManager::Exists());
}

TEST_F(SoundManagerTest, IsHeardAlsoWhereNoCameraListens) {
    Mixer& mixer = Platform::Sound::GameMixer();
    mixer.SetOutput(SoundOutput::OpenInMemory(44100, 4));
    // Renders a tenth of a second, 4410 frames of two channels, and returns the highest sample.
    const auto listen = [&] {
        Step();
        std::vector<float> samples(4410 * 2);
        mixer.Output()->Render(samples);
        return *std::ranges::max_element(samples);
    };
    manager->PlayAudioClip(Args(SoundCategory::UI, clip));
    // One block is dropped after each change, so that the measured block starts well after it.
    listen();
    const float full = listen();
    EXPECT_GT(full, 0.2f);
    manager->SetCategoryVolume(SoundCategory::UI, 0.5f);
    listen();
    EXPECT_NEAR(listen(), full / 2, 0.05f);
}

TEST_F(SoundManagerTest, CategoriesFollowThePlayersSliders) {
    // A reference to the shared options, not a copy. They are cleared at the end so that later
    // tests do not inherit them.
    Data::VolumeConfigData& options = GetVolumeConfig() = {.Effects = 0.8f};
    SetCategoryVolumeWithOptions(*manager, SoundCategory::UI, 0.5f);
    EXPECT_FLOAT_EQ(manager->GetCategoryVolume(SoundCategory::UI), 0.4f);
    SetCategoryVolumeWithOptions(*manager, SoundCategory::None, 0.5f);
    // None follows no slider, while UI above got 0.5 * 0.8 = 0.4.
    EXPECT_FLOAT_EQ(manager->GetCategoryVolume(SoundCategory::None), 0.5f);

    options = {.Music = 0.3f, .Voice = 0.6f, .MuteEffects = true};
    ResetAllCategoryVolumesWithOptions(*manager);
    std::string volumes;
    for (const auto category : Values<SoundCategory>()) {
        volumes += Format("{0} ", int(manager->GetCategoryVolume(category) * 10 + 0.5f));
    }
    // Levels in rounded tenths: 3 follows music, 6 follows voice, 0 is a muted effect, and 5 is
    // what None was given above.
    EXPECT_EQ(volumes, "5 0 0 3 3 6 3 0 0 0 6 ");
    EXPECT_FALSE(manager->IsCategoryAudible(SoundCategory::Foley));
    options = {};
}

TEST(SoundDefs, VolumeAndPitchVaryWithinZeroAndOne) {
    struct Case {
        float value, variation, lowest, highest;
    };
    // The bounds are cut separately. 0.8 + 0.3 is cut to 1 and 0.1 - 0.3 to 0; for 1.2 the upper
    // bound is cut to 1 while the lower stays 1.1, so the draws lie between 1 and 1.1.
    for (const Case& c : {Case{0.8f, 0.3f, 0.5f, 1}, {0.1f, 0.3f, 0, 0.4f}, {1.2f, 0.1f, 1, 1.1f}}) {
        SoundValues values;
        values.Volume = values.Pitch = c.value;
        values.VolumeVariation = values.PitchVariation = c.variation;
        float lowest = 9, highest = 0;
        for (int i = 0; i < 500; ++i) {
            for (const float drawn : {GetRandomVolume(&values), GetRandomPitch(&values)}) {
                lowest = std::min(lowest, drawn);
                highest = std::max(highest, drawn);
            }
        }
        // A thousand draws come close to both ends; the tighter checks below make sure that none
        // goes past them.
        EXPECT_NEAR(lowest, c.lowest, 0.02);
        EXPECT_NEAR(highest, c.highest, 0.02);
        EXPECT_GE(lowest, c.lowest - 1e-5);
        EXPECT_LE(highest, c.highest + 1e-5);
    }
    EXPECT_EQ(GetRandomVolume(nullptr), 1);
}

}
