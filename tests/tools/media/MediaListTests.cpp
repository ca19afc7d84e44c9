/*
 * Runs the picture and sound makers on small lists and checks what they produce. The fixture
 * writes sources and lists into a temporary folder; the makers return named items with their
 * bytes, and the tests decode those bytes again to measure pixels, loudness, length and seams.
 * Broken lists must give an error that names the entry at fault. Trimming the start of a sound is
 * tested directly on samples, without a list.
 */
#include <gmock/gmock.h>

#include "platform/drawing/pictures/Picture.h"
#include "platform/sound/SoundClip.h"
#include "platform/system/Files.h"
#include "tests/platform/sound/MadeMedia.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tools/media/MediaLists.h"
#include "tools/media/SoundLevel.h"
#include "tools/media/Tune.h"

using namespace Platform;
using testing::HasSubstr;

namespace {

struct MediaListTest : testing::Test {
    MediaListTest() {
        // The variable belongs to the whole process, so the destructor takes it away again before
        // the folder itself goes.
        setenv("DRAVIK_MEDIA", folder.Path.c_str(), 1);
        Write("icons.json", R"({"icons": {"plate": {"body": "<path fill=\"x\" d=\"M0 0H8V8H0z\"/>"}}})");
    }
    ~MediaListTest() override { unsetenv("DRAVIK_MEDIA"); }

    std::string Write(const std::string& file, std::string_view bytes) const {
        EXPECT_TRUE(Files::WriteAll(folder.Path + '/' + file, bytes));
        return folder.Path + '/' + file;
    }
    // Picks the maker by the text of the list: one that contains "notes" goes to the sounds,
    // another to the pictures. Success gives an empty string, which fails the substring checks of
    // the callers.
    std::string ErrorOf(const char* list) const {
        const auto made = std::string_view(list).find("notes") == std::string_view::npos
                              ? Media::MakePictures(Write("list", list), "x")
                              : Media::MakeSounds(Write("list", list), "x");
        return made ? "" : made.Error();
    }

    const TemporaryFolder folder;
};

std::shared_ptr<SoundClip> ClipOf(const std::string& bytes) {
    return *SoundClip::Read("made", std::make_shared<const std::string>(bytes));
}

// The highest positive sample, as a share of full scale: 16384 gives 0.5. The buffer has one
// sample for each frame read, so the clip must be mono. A smaller value for seconds measures just
// the beginning.
float LoudestOf(const std::string& wav, double seconds = 60) {
    const auto clip = ClipOf(wav);
    std::vector<int16_t> samples(size_t(std::min(clip->Length(), seconds) * clip->Rate()));
    SoundReader(clip, 0).Read(samples.data(), samples.size(), false);
    return float(*std::ranges::max_element(samples)) / 32768;
}

}

TEST_F(MediaListTest, PicturesAreDrawnInTheirColoursWithOrWithoutAPlate) {
    // The first word names the icon and the colour after it paints it; a second colour, as the
    // Hero has, asks for a plate behind.
    const auto made = Media::MakePictures(Write("list", R"({"size": 64, "pictures": {
        "Sword": "plate ff0000", "Hero": "plate ffffff 6a6a7a"}})"),
                                          "icons/things");
    ASSERT_TRUE(made);
    EXPECT_EQ((*made)[0].Name, "icons/things/Sword");
    EXPECT_EQ((*made)[0].Type, "Texture");
    // A pixel takes four bytes in a picture 64 wide, so (32, 4) begins at byte (4 * 64 + 32) * 4 =
    // 1152. The last of the four is the opacity.
    const auto pixel = [&](size_t item, int x, int y) {
        const std::string& png = (*made)[item].Bytes;
        const auto picture = DecodePicture({reinterpret_cast<const uint8_t*>(png.data()), png.size()});
        const uint8_t* const at = &picture->Bytes.at(size_t(y * 64 + x) * 4);
        return std::vector<int>(at, at + 4);
    };
    EXPECT_GT(pixel(0, 32, 32)[0], 200);
    EXPECT_LT(pixel(0, 32, 32)[1], 100);
    EXPECT_EQ(pixel(0, 0, 0)[3], 0);
    EXPECT_EQ(pixel(1, 32, 4)[3], 255);  // the plate behind the icon
}

TEST_F(MediaListTest, ShortSoundsBecomeEquallyLoudAndMusicStaysAsItIs) {
    Write("loud.wav", *Tests::MakeSound("wav", {.Seconds = 0.5, .Amplitude = 0.9}));
    Write("quiet.wav", *Tests::MakeSound("wav", {.Seconds = 0.5, .Amplitude = 0.01}));
    Write("low.wav", *Tests::MakeSound("wav", {.Seconds = 0.5, .Hertz = 100, .Amplitude = 0.1}));
    const auto music = Tests::MakeSound("wav", {.Seconds = 12, .Rate = 8000});
    Write("music.wav", *music);
    // Results come in the order of the list, so Low is item 4. No file none.ogg is written, so
    // Other has to be played from its notes, while the entries whose files exist must not use
    // theirs.
    const auto made = Media::MakeSounds(Write("list", R"({
        "Loud": {"file": "loud.wav", "notes": "drop 0.1 A4"}, "Quiet": {"file": "quiet.wav", "notes": "drop 0.1 A4"},
        "Music": {"file": "music.wav", "notes": "drop 0.1 A4"}, "Other": {"file": "none.ogg", "notes": "bell 0.1 A4 C5+E5 -"},
        "Low": {"file": "low.wav", "notes": "drop 0.1 A4"}})"),
                                        "sounds");
    ASSERT_TRUE(made);
    EXPECT_NEAR(LoudestOf((*made)[0].Bytes), LoudestOf((*made)[1].Bytes), 0.01);
    EXPECT_GT(LoudestOf((*made)[4].Bytes), 2 * LoudestOf((*made)[0].Bytes));  // for small speakers
    EXPECT_EQ((*made)[2].Bytes, *music);
    EXPECT_GT(LoudestOf((*made)[3].Bytes), 0.1);
}

// The sound has 1600 frames, of which the first 400 count as silence, so about 1200 must be left.
TEST(SoundLevel, ASoundBeginsWhereItIsHeard) {
    constexpr int rate = 8000, leadIn = 400;
    Media::Samples sound{rate, 2, {}};
    for (int i = 0; i < 4 * leadIn; ++i) {
        // Loud, but too low for any ear, and then a tone.
        const float rumble = std::sin(float(i) * 0.004f), tone = std::sin(float(i));
        // At one radian a frame the tone is near 1273 hertz, and the rumble near 5. The lead-in
        // thus peaks at about 0.3 but holds the audible tone at just a fiftieth of its later
        // strength, so trimming by plain amplitude would cut too little.
        const float value = i < leadIn ? 0.3f * rumble + 0.01f * tone : 0.5f * tone;
        sound.Values.insert(sound.Values.end(), {value, value});
    }
    Media::TrimStart(sound);
    // Both channels are stored side by side, hence half the values are frames.
    EXPECT_NEAR(double(sound.Values.size()) / 2, 3 * leadIn, 4);
}

TEST_F(MediaListTest, WhatLoopsRunsOnWithoutASeam) {
    // At 300.3 hertz three seconds hold 900.9 waves, so the raw ends do not meet and simply
    // repeating the file would click.
    Write("wind.wav", *Tests::MakeSound("wav", {.Seconds = 3, .Hertz = 300.3, .Amplitude = 0.01}));
    const auto made = Media::MakeSounds(
        Write("list", R"({"Wind": {"file": "wind.wav", "notes": "drop 0.1 A4", "loops": true}})"), "sounds");
    ASSERT_TRUE(made);
    const auto clip = ClipOf((*made)[0].Bytes);
    // Of the three seconds two remain, so the loop is shorter than its source.
    EXPECT_NEAR(clip->Length(), 2, 0.01);
    std::vector<int16_t> samples(size_t(clip->Length() * clip->Rate()));
    ASSERT_EQ(SoundReader(clip, 0).Read(samples.data(), samples.size(), false), samples.size());
    int widest = 0;
    for (size_t i = 1; i < samples.size(); ++i)
        widest = std::max(widest, std::abs(samples[i] - samples[i - 1]));
    // A silent clip would pass the seam check below without proving anything. The step from the
    // last sample back to the first may be no wider than the widest step inside the clip.
    EXPECT_GT(widest, 50);
    EXPECT_LE(std::abs(samples.front() - samples.back()), widest);
}

TEST_F(MediaListTest, MusicBeginsAnewOnItsBeatAndATuneAfterItsRests) {
    Write("song.ogg", *Tests::MakeSound("ogg", {.Seconds = 14, .Channels = 2}));
    const auto made = Media::MakeSounds(Write("list", R"({
        "Song": {"file": "song.ogg", "length": 12.345, "notes": "drop 0.1 A4"},
        "Tune": {"notes": "drop 0.1 - - - A4"}})"),
                                        "sounds");
    ASSERT_TRUE(made);
    const auto song = ClipOf((*made)[0].Bytes);
    // Room for 14 seconds in two channels. Read counts frames, so it is given half the number of
    // samples, and the count it returns shows where the song ends.
    std::vector<int16_t> samples(size_t(song->Rate()) * 2 * 14);
    EXPECT_NEAR(double(SoundReader(song, 0).Read(samples.data(), samples.size() / 2, false)) / song->Rate(),
                12.345, 0.001);
    // Three rests of 0.1 seconds put the note at 0.3: the first 0.29 seconds must be fully silent,
    // and the first 0.35 must already contain the note.
    EXPECT_EQ(LoudestOf((*made)[1].Bytes, 0.29), 0);
    EXPECT_GT(LoudestOf((*made)[1].Bytes, 0.35), 0.1);
}

TEST_F(MediaListTest, SaysWhichEntryIsWrong) {
    EXPECT_THAT(ErrorOf(R"({"pictures": {"Sword": "sowrd"}})"),
                HasSubstr("Sword: there is no icon \"sowrd\""));
    EXPECT_THAT(ErrorOf(R"({"pictures": {"Sword": "plate red"}})"), HasSubstr("Sword: \"red\""));
    EXPECT_THAT(ErrorOf(R"({"Tap": {"notes": "dorp 0.1 A4"}})"), HasSubstr("Tap: "));
    EXPECT_THAT(ErrorOf(R"({"Tap": {"notes": "drop 0.1 H4"}})"), HasSubstr("Tap: \"H4\" is no note"));
}
