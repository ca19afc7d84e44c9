/*
 * Reads made sound files back through SoundClip and SoundReader and compares length, loudness and
 * continuity with the tone they were made from. Short clips and 12 second ones are both tried,
 * since the long ones are streamed and take another way through the reader. The later tests feed
 * in bytes that are altered or are no sound, where an error is a proper answer.
 */
#include <cmath>
#include <cstring>
#include <gtest/gtest.h>
#include <random>

#include "platform/sound/SoundClip.h"
#include "tests/platform/sound/MadeMedia.h"

namespace Platform {

using Tests::MakeSound;

namespace {

// Read counts in frames, one sample for each channel, so its result is multiplied by the channels
// to get samples. It gives 0 at the end, which ends the loop; that needs the false for not
// looping.
std::vector<int16_t> ReadAll(const std::shared_ptr<const SoundClip>& clip, double from = 0) {
    SoundReader reader(clip, from);
    std::vector<int16_t> all, part(4096 * clip->Channels());
    while (const size_t read = reader.Read(part.data(), 4096, false)) {
        all.insert(all.end(), part.begin(), part.begin() + read * clip->Channels());
    }
    return all;
}

// The amplitude of a sine from its mean square, scaled so that 1 is the full range of 16 bits. No
// samples give NaN, which fails the comparison in the test.
double Loudness(const std::vector<int16_t>& samples) {
    double sum = 0;
    for (const double sample : samples) sum += sample * sample;
    return std::sqrt(2 * sum / samples.size()) / 32767;
}

}

TEST(SoundClip, EveryFormatGivesItsLengthAndItsSamples) {
    struct Case {
        const char* Format;
        double Seconds;
        int Channels;
        bool Streamed;
    };
    for (const Case& c : {Case{"wav", 0.5, 1, false},
                          {"ogg", 0.5, 2, false},
                          {"mp3", 0.5, 1, false},
                          {"wav", 12, 1, true},
                          {"ogg", 12, 2, true},
                          {"mp3", 12, 2, true}}) {
        SCOPED_TRACE(std::string(c.Format) + " " + std::to_string(c.Seconds));
        const auto clip =
            *SoundClip::Read("tone", MakeSound(c.Format, {.Seconds = c.Seconds, .Channels = c.Channels}));
        EXPECT_EQ(clip->IsStreamed(), c.Streamed);
        EXPECT_EQ(clip->Channels(), c.Channels);
        EXPECT_NEAR(clip->Length(), c.Seconds, 0.06);
        const auto samples = ReadAll(clip);
        EXPECT_NEAR(samples.size() / double(c.Channels) / clip->Rate(), c.Seconds, 0.06);
        EXPECT_NEAR(Loudness(samples), 0.5, 0.03);
        // Starting 0.2 seconds before the end must leave just these 0.2, also in a stream, where
        // it means starting at 11.8.
        EXPECT_NEAR(ReadAll(clip, c.Seconds - 0.2).size() / double(c.Channels) / clip->Rate(), 0.2, 0.06);
    }
}

TEST(SoundClip, AnOggFileThatEndsBeforeItsLastPacketIsNoLongerForThat) {
    std::string bytes = *MakeSound("ogg", {.Seconds = 0.5});
    // The last page of the file. Its end position stands at byte 6 and its checksum at byte 22.
    const size_t page = bytes.rfind("OggS");
    // 22050 - 3000 = 19050 samples, or 0.43 seconds, which is still within the 0.1 allowed around
    // 0.5.
    const int64_t end = 44100 / 2 - 3000;
    std::memcpy(&bytes[page + 6], &end, sizeof end);
    uint32_t sum = 0;
    // An Ogg checksum is reckoned with its own field at zero, so this must come before the loop.
    // Without a matching sum a reader would drop the changed page.
    std::memset(&bytes[page + 22], 0, sizeof sum);
    for (const uint8_t byte : bytes.substr(page)) {
        sum ^= uint32_t(byte) << 24;
        for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
    }
    std::memcpy(&bytes[page + 22], &sum, sizeof sum);
    EXPECT_NEAR((*SoundClip::Read("tone", std::make_shared<const std::string>(bytes)))->Length(), 0.5, 0.1);
}

TEST(SoundClip, ALoopGoesOnWithoutAGap) {
    for (const double seconds : {0.5, 12.0}) {
        const auto clip = *SoundClip::Read("tone", MakeSound("wav", {.Seconds = seconds, .Hertz = 100}));
        // Reads 0.2 seconds from 0.1 before the end, so the seam lies in the middle. Both lengths
        // hold whole periods of 100 Hz, so the wave itself has no jump there. Its steepest step is
        // 0.5 * 32767 * 2π * 100 / 44100, about 233, hence the limit of 300.
        SoundReader reader(clip, seconds - 0.1);
        std::vector<int16_t> samples(clip->Rate() / 5);
        ASSERT_EQ(reader.Read(samples.data(), samples.size(), true), samples.size());
        for (size_t i = 1; i < samples.size(); ++i)
            ASSERT_LT(std::abs(samples[i] - samples[i - 1]), 300) << i;
    }
}

TEST(SoundClip, WhatIsNoSoundIsAnErrorWithTheFilesName) {
    // The last one is a playlist, which only names another file and is no sound itself.
    for (const std::string& bytes : {std::string(), std::string("RIFF"), std::string(5000, 'x'),
                                     std::string("#EXTM3U\n#EXTINF:1,\nfile:///etc/passwd\n")}) {
        const auto clip = SoundClip::Read("sounds/tap.ogg", std::make_shared<const std::string>(bytes));
        EXPECT_FALSE(clip) << bytes.substr(0, 10);
        EXPECT_NE(clip.Error().find("sounds/tap.ogg"), std::string::npos) << clip.Error();
    }
}

TEST(SoundClip, DamagedFilesPlayInPartOrFail) {
    // A fixed seed, so that a failing round comes again in the next run.
    std::mt19937 random(1);
    for (const char* format : {"wav", "ogg", "mp3"}) {
        const std::string whole = *MakeSound(format, {.Seconds = 0.3});
        for (int round = 0; round < 60; ++round) {
            // Every third round also cuts the file at a random length, which may be 0.
            std::string damaged = whole.substr(0, round % 3 ? whole.size() : random() % whole.size());
            for (int i = 0; i < 8 && !damaged.empty(); ++i) {
                // Half of the damage falls on the headers.
                damaged[random() % (i % 2 ? damaged.size() : std::min<size_t>(damaged.size(), 100))] =
                    char(random());
            }
            auto clip = SoundClip::Read("damaged", std::make_shared<const std::string>(damaged));
            // A damaged header may claim any length, so the reading has to come to an end by
            // itself.
            if (clip) EXPECT_LT(ReadAll(*clip).size(), 200u * 1000 * 1000);
        }
    }
}

}
