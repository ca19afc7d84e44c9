/*
 * Plays short made films through a FilmPlayer and steps the scene frame by frame. The player's
 * events are gathered as words in notes, so a test can check which came and in what order. The
 * films brighten evenly from black to white, so the grey of one pixel in the target texture tells
 * how far the picture has come.
 */
#include <gmock/gmock.h>

#include "platform/drawing/pictures/RenderTexture.h"
#include "platform/sound/FilmPlayer.h"
#include "platform/sound/Sound.h"
#include "platform/sound/SoundSource.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/platform/sound/MadeMedia.h"
#include "tests/platform/system/TemporaryFolder.h"

namespace Platform {

using testing::ElementsAre;

namespace {

class FilmPlayerTest : public SceneTest {
  protected:
    FilmPlayerTest() {
        player->Target = texture;
        player->Speaker = speaker;
        player->Prepared.Add([this] { Note("prepared"); }).Forever();
        player->Failed
            .Add([this](const std::string& why) {
                Note("failed");
                reason = why;
            })
            .Forever();
        player->Ended.Add([this] { Note("ended"); }).Forever();
    }
    // The sound system outlives a single test, so it is reset here.
    ~FilmPlayerTest() override { Sound::ResetForTests(); }

    void Note(const char* what) { notes.push_back(what); }
    static std::shared_ptr<Film> MakeFilm(double seconds) {
        auto film = std::make_shared<Film>();
        film->Name = "draw.mp4";
        film->Bytes = Tests::MakeFilm(32, 64, {.Seconds = seconds});
        return film;
    }
    // One pixel is enough, as each picture has a single grey. The value is about the time shown
    // divided by the film's length.
    float Grey() { return texture->PixelAt(3, 3).g; }

    SceneObject* object = Create("Film");
    FilmPlayer* player = object->Add<FilmPlayer>();
    SoundSource* speaker = object->Add<SoundSource>();
    std::shared_ptr<RenderTexture> texture = std::make_shared<RenderTexture>(16, 16);
    std::vector<std::string> notes;
    std::string reason;
};

}

TEST_F(FilmPlayerTest, PlaysToItsEndWithItsSoundAndKeepsTheLastPicture) {
    player->Clip = MakeFilm(1);
    player->Prepare();
    // Nothing may be told during Prepare itself; the event comes in a later frame.
    EXPECT_THAT(notes, ElementsAre());
    Step(3);
    EXPECT_THAT(notes, ElementsAre("prepared"));

    // The second round plays again without another Prepare, and must start from black.
    for (int round = 0; round < 2; ++round) {
        notes.clear();
        player->Play();
        EXPECT_TRUE(speaker->IsPlaying());
        EXPECT_NEAR(Grey(), 0, 0.03);
        // 25 steps of 0.02 make 0.5 seconds, half way and so half grey. With 24 more it is 0.98
        // and still playing; the last 4 go past the end at 1.
        Step(25, 0.02);
        EXPECT_NEAR(Grey(), 0.5, 0.06);
        Step(24, 0.02);
        EXPECT_TRUE(player->IsPlaying());
        Step(4, 0.02);
        EXPECT_FALSE(player->IsPlaying());
        EXPECT_THAT(notes, ElementsAre("ended"));
        EXPECT_NEAR(Grey(), 1, 0.03);
    }
}

TEST_F(FilmPlayerTest, StopGoesBackToTheStartAndHidingStops) {
    player->Clip = MakeFilm(1);
    player->Play();
    Step(6);
    EXPECT_TRUE(player->IsPlaying());
    player->Stop();
    EXPECT_FALSE(speaker->IsPlaying());
    EXPECT_TRUE(player->IsPrepared());
    player->Play();
    EXPECT_NEAR(Grey(), 0, 0.03);
    Step(5, 0.02);
    EXPECT_LT(Grey(), 0.2);
    object->SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
    object->SetActive(true);
    Step(20);
    // Only the first preparation is told: stopping and hiding are not an "ended", and showing the
    // object again does not resume the film.
    EXPECT_THAT(notes, ElementsAre("prepared"));
}

TEST_F(FilmPlayerTest, SeeksBothWaysAndLeapsToItsSoundAfterAStall) {
    player->SeekCompleted.Add([this] { Note("sought"); }).Forever();
    player->ClockResynced.Add([this](double) { Note("leapt"); }).Forever();
    player->Clip = MakeFilm(2);
    player->Play();
    Step(6);
    for (const double time : {1.6, 0.4}) {
        notes.clear();
        player->Seek(time);
        Step(5, 0.02);
        EXPECT_THAT(notes, ElementsAre("sought"));
        // Five steps add 0.1 seconds to the place sought, and the film lasts 2. For 1.6 that is
        // 1.7 / 2 = 0.85, and for 0.4 it is 0.25.
        EXPECT_NEAR(Grey(), (time + 0.1) / 2, 0.06);
    }

    notes.clear();
    // One frame of a whole second plays the stall. From about 0.5 the sound runs on to 1.5, and
    // five more steps give 1.6 / 2 = 0.8, so the picture has to leap instead of catching up
    // slowly.
    Step(1, 1);
    Step(5, 0.02);
    EXPECT_THAT(notes, ElementsAre("leapt"));
    EXPECT_NEAR(Grey(), 0.8, 0.06);

    notes.clear();
    // Far behind the end of the film: the seek still completes first, and then the film ends.
    player->Seek(60);
    Step(8, 0.02);
    EXPECT_THAT(notes, ElementsAre("sought", "ended"));
    EXPECT_FALSE(speaker->IsPlaying());
}

TEST_F(FilmPlayerTest, ALoopTellsOfEveryRound) {
    player->Clip = MakeFilm(0.4);
    player->Loop = true;
    player->Play();
    Step(60, 0.02);
    // 60 steps make 1.2 seconds, three times the film's 0.4. Since "prepared" is among the notes,
    // at least two must come from the rounds.
    EXPECT_GE(notes.size(), 3u);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_TRUE(speaker->IsPlaying());
}

TEST_F(FilmPlayerTest, WhateverCannotBePlayedFailsOnceInALaterFrame) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/broken.mp4", "no film"));
    for (const std::string& path : {folder.Path + "/missing.mp4", folder.Path + "/broken.mp4", std::string(),
                                    "file://" + folder.Path + "/missing.mp4"}) {
        SCOPED_TRACE(path);
        notes.clear();
        player->Path = path;
        player->Prepare();
        // A second call while the first is pending must not lead to a second "failed". Setting
        // Path again in the next round allows a fresh try.
        player->Prepare();
        EXPECT_THAT(notes, ElementsAre());
        Step(5);
        EXPECT_THAT(notes, ElementsAre("failed"));
        EXPECT_NE(reason.find(path), std::string::npos) << reason;
    }
}

TEST_F(FilmPlayerTest, PlaysAFileAndAnAddress) {
    const TemporaryFolder folder;
    const std::string path = folder.Path + "/film.mp4";
    ASSERT_TRUE(Files::WriteAll(path, *MakeFilm(0.2)->Bytes));
    // The same file is named once as a plain path and once as an address, and both must prepare.
    for (const std::string& source : {path, "file://" + path}) {
        notes.clear();
        player->Path = source;
        player->Prepare();
        Step(5);
        EXPECT_THAT(notes, ElementsAre("prepared")) << reason;
    }
}

}
