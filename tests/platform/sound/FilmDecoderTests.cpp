/*
 * Decodes films made in memory and checks the times, scaling and brightness of the pictures, which
 * picture is chosen when time has moved on, and how damaged bytes are handled.
 */
#include <gtest/gtest.h>
#include <random>

#include "platform/core/Error.h"
#include "platform/sound/FilmDecoder.h"
#include "tests/platform/sound/MadeMedia.h"

namespace Platform {

using Tests::MakeFilm;

TEST(FilmDecoder, GivesEveryPictureInItsTimeAndScaledWhole) {
    FilmDecoder film("film.mp4", MakeFilm(64, 48, {.Seconds = 1}));
    for (int round = 0; round < 2; ++round) {
        int count = 0;
        while (const auto shot = film.Next(37, 21, 0)) {
            ASSERT_EQ(shot->Pixels.size(), 37u * 21 * 4);
            EXPECT_NEAR(shot->Time, count * 0.04, 0.001);
            // The film goes from black to white over 25 pictures, so picture 12 is 255 * 12 / 24 =
            // 127. The tolerance of 6 allows for lossy coding.
            const int grey = 255 * count / 24;
            for (const size_t corner : {size_t(0), size_t(36 * 4), shot->Pixels.size() - 4}) {
                EXPECT_NEAR(shot->Pixels[corner], grey, 6);
                EXPECT_EQ(shot->Pixels[corner + 3], 255);
            }
            ++count;
        }
        EXPECT_EQ(count, 25);
        film.Seek(0);
    }
}

TEST(FilmDecoder, PassesOverWhatIsTooLateButForTheLastPicture) {
    FilmDecoder film("film.mp4", MakeFilm(64, 48, {.Seconds = 1}));
    // Pictures stand 0.04 apart. For 0.5 the one at 0.4 is still accepted, not the nearer 0.48.
    EXPECT_NEAR(film.Next(8, 8, 0.5)->Time, 0.4, 0.001);
    EXPECT_NEAR(film.Next(8, 8, 30)->Time, 0.96, 0.001);
    EXPECT_FALSE(film.Next(8, 8, 30));
}

TEST(FilmDecoder, DamagedFilmsFailWithTheFilesNameOrShowAPart) {
    // The fixed seed makes the same damage in each run. Every third round also cuts the film
    // short.
    std::mt19937 random(1);
    const std::string whole = *MakeFilm(64, 48, {.Seconds = 0.4});
    for (int round = 0; round < 80; ++round) {
        std::string damaged = whole.substr(0, round % 3 ? whole.size() : random() % whole.size());
        for (int i = 0; i < 6 && !damaged.empty(); ++i) damaged[random() % damaged.size()] = char(random());
        try {
            FilmDecoder film("films/draw.mp4", std::make_shared<const std::string>(damaged));
            int pictures = 0;
            while (film.Next(32, 32, 0)) ASSERT_LT(++pictures, 1000);
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find("films/draw.mp4"), std::string::npos) << error.what();
        }
    }
}

}
