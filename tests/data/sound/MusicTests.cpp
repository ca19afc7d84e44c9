/*
 * Checks how the sound manager starts, fades, ducks and releases music, mostly by measuring
 * loudness after a number of frames. The fixture packs two tracks into a built-in bundle and gives
 * the manager an empty configuration. Both tracks have the same sound, and their volumes of 0.8
 * and 0.4 tell which of them is heard.
 */
#include "data/sound/SoundConfig.h"
#include "data/sound/SoundManager.h"
#include "platform/sound/Sound.h"
#include "tests/assets/AssetFixture.h"
#include "tests/platform/sound/MadeMedia.h"

namespace Tovanel::Sound {

namespace {

class MusicTest : public Foundation::AssetTest {
  protected:
    MusicTest() {
        const auto bytes = Tests::MakeSound("wav", {.Seconds = 12, .Rate = 8000});
        const auto written = WriteBundle(local + "/music.bundle",
                                         {{"town", "SoundClip", *bytes}, {"field", "SoundClip", *bytes}});
        EXPECT_TRUE(written);
        WriteBuiltIn({BundleAt("local://music.bundle", "music"), AssetIn("music", "town", "SoundClip"),
                      AssetIn("music", "field", "SoundClip")});
        EXPECT_EQ(Initialize(Foundation::InitializationMode::BuiltInOnly),
                  Foundation::AsyncOperationStatus::Succeeded);
        manager->Config = std::make_shared<SoundConfig>();
    }
    ~MusicTest() override { Platform::Sound::ResetForTests(); }

    // How loud all music is together.
    float Loudness() const {
        // Sources that play at the same time are added up, so a track started twice or one that
        // should be silent shows in the sum.
        float all = 0;
        for (const SoundSource* source : manager->Object().GetAllBelow<SoundSource>()) {
            if (source->IsPlaying()) all += source->Volume;
        }
        return all;
    }

    SoundManager* manager = SoundManager::Get(true);
    const MusicTrack town{.ID = 1, .Category = SoundCategory::Music, .ClipPath = "town", .Volume = 0.8f};
    const MusicTrack field{.ID = 2, .Category = SoundCategory::Music, .ClipPath = "field", .Volume = 0.4f};
};

}

TEST_F(MusicTest, BeginsAtOnceFadesOutAndComesBackFromWhereItIs) {
    EXPECT_TRUE(manager->PlayMusic(&town, -1));
    Step(3);
    EXPECT_FLOAT_EQ(Loudness(), 0.8f);
    manager->StopMusic(town, -1);
    Step(25);
    // Halfway through the fade 0.8 has come down to 0.4, and a track that is fading out still
    // counts as playing.
    EXPECT_NEAR(Loudness(), 0.4, 0.01);
    EXPECT_TRUE(manager->IsPlayingMusicTrack(town));

    // Master data that was loaded anew has the same track in another place.
    const MusicTrack again = town;
    manager->PlayMusic(&again, 1);
    Step(5);
    // The volume climbs from the 0.4 it had reached; a fresh start from silence would be lower
    // after five frames.
    EXPECT_NEAR(Loudness(), 0.6, 0.01);
    manager->Cleanup();
    Step(60);
    EXPECT_FALSE(manager->IsPlayingMusicTrack(town));
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(MusicTest, TheFieldIsHeardAgainOnceTheMusicOfAFightHasFaded) {
    auto config = std::make_shared<SoundConfig>();
    config->DuckingDefs = {{SoundCategory::CombatMusic, {{SoundCategory::Music, 0, 1, 1}}}};
    manager->Config = config;
    // The copy keeps the clip and the volume of 0.4, and its category alone makes the ducking rule
    // apply.
    MusicTrack fight = field;
    fight.Category = SoundCategory::CombatMusic;
    manager->PlayMusic(&town, 0);
    manager->PlayMusic(&fight, 0);
    Step(15);
    // The town is ducked to silence, so the 0.4 is the fight by itself.
    EXPECT_NEAR(Loudness(), 0.4, 0.01);
    manager->StopMusic(fight, 2);
    Step(12);
    // The fight is down to 0.4 of its 0.4, which is 0.16. The town must still be silent here, as
    // it returns when the fight is over.
    EXPECT_NEAR(Loudness(), 0.4 * 0.4, 0.03);
    Step(20);
    EXPECT_NEAR(Loudness(), 0.8, 0.01);
}

TEST_F(MusicTest, WhatLoadsCanBeStoppedAndStartsOnce) {
    manager->PlayMusic(&town, -1);
    // The clip has not been loaded yet, so stopping has to cancel the start that is pending.
    manager->StopMusic(town, -1);
    EXPECT_FALSE(manager->IsPlayingMusicTrack(town));
    manager->PlayMusic(&field, -1);
    manager->PlayMusic(&field, -1);
    Step(5);
    // Playing the same track twice while it loads gives one source: two would add up to 0.8.
    EXPECT_FLOAT_EQ(Loudness(), 0.4f);

    // Stopped at once and played again within a frame, it is there again.
    manager->StopMusic(field, 0);
    manager->PlayMusic(&field, -1);
    Step(5);
    EXPECT_FLOAT_EQ(Loudness(), 0.4f);
}

TEST_F(MusicTest, GivesTheClipBackAndSaysWhatCannotBeLoaded) {
    manager->PlayMusic(&town, -1);
    Step(3);
    // A weak pointer watches the clip without keeping it alive, so it expires once the manager has
    // let go.
    std::weak_ptr<SoundClip> clip = manager->Object().GetBelow<SoundSource>()->Clip.Shared();
    EXPECT_FALSE(clip.expired());
    manager->StopMusic(town, 0);
    Step(5);
    EXPECT_TRUE(clip.expired());

    EXPECT_FALSE(manager->PlayMusic(nullptr, 0));
    const MusicTrack none{.ID = 3, .ClipPath = "none"};
    // The result is true because the load has merely begun; that the clip does not exist shows
    // some frames later. A null track is refused at once.
    EXPECT_TRUE(manager->PlayMusic(&none, 0));
    Step(3);
    EXPECT_FALSE(manager->IsPlayingMusicTrack(none));
}

}
