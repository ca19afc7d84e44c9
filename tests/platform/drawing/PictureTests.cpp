/*
 * Covers the way of pixels between textures, memory and picture files. Drawn pixels are read back,
 * encoded and decoded again, a small JPEG is decoded for its colours, and broken files have to
 * give no picture at all. Copying between textures is tested for what it refuses and for leaving
 * the active target alone.
 */
#include <gtest/gtest.h>

#include "platform/core/Error.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/pictures/Picture.h"

using namespace Platform;

namespace {

const std::vector<uint8_t> s_corners{255, 0, 0,   255, 0,   255, 0,   255,   // bottom: red, green
                                     0,   0, 255, 255, 255, 255, 255, 255};  // top: blue, white

// 16 x 16 pixels as JPEG: red above, blue below.
const std::vector<uint8_t> s_jpeg{
    255, 216, 255, 254, 0,   16, 76,  97,  118, 99, 53,  57,  46,  51,  55,  46,  49,  48, 48, 0,  255, 219,
    0,   67,  0,   8,   4,   4,  4,   4,   4,   5,  5,   5,   5,   5,   5,   6,   6,   6,  6,  6,  6,   6,
    6,   6,   6,   6,   6,   6,  7,   7,   7,   8,  8,   8,   7,   7,   7,   6,   6,   7,  7,  8,  8,   8,
    8,   9,   9,   9,   8,   8,  8,   8,   9,   9,  10,  10,  10,  12,  12,  11,  11,  14, 14, 14, 17,  17,
    20,  255, 196, 0,   76,  0,  1,   0,   0,   0,  0,   0,   0,   0,   0,   0,   0,   0,  0,  0,  0,   0,
    6,   1,   1,   1,   1,   0,  0,   0,   0,   0,  0,   0,   0,   0,   0,   0,   0,   0,  8,  6,  7,   16,
    1,   0,   0,   0,   0,   0,  0,   0,   0,   0,  0,   0,   0,   0,   0,   0,   0,   17, 1,  0,  0,   0,
    0,   0,   0,   0,   0,   0,  0,   0,   0,   0,  0,   0,   0,   255, 192, 0,   17,  8,  0,  16, 0,   16,
    3,   1,   18,  0,   2,   18, 0,   3,   18,  0,  255, 218, 0,   12,  3,   1,   0,   2,  17, 3,  17,  0,
    63,  0,   22,  32,  148, 42, 155, 248, 214, 94, 32,  42,  149, 68,  160, 214, 255, 217};

}

TEST(Picture, RowsCountFromTheBottomEverywhereButInFiles) {
    Texture source(2, 2, s_corners);
    RenderTexture target(2, 2);
    Graphics::Copy(source, &target);
    Graphics::SetActiveTarget(&target);
    // Reading takes the active target, so the copy alone would not be enough. Rgb drops the alpha
    // byte, leaving 12 of the 16 bytes.
    const Picture read = Graphics::ReadPixels(PixelFormat::Rgb);
    Graphics::SetActiveTarget(nullptr);
    EXPECT_EQ(read.Bytes, (std::vector<uint8_t>{255, 0, 0, 0, 255, 0, 0, 0, 255, 255, 255, 255}));

    const std::optional<Picture> again = DecodePicture(EncodePng(read));
    ASSERT_TRUE(again);
    // Decoding gives four bytes a pixel even for a file written from three, with alpha filled in
    // as 255.
    EXPECT_EQ(again->Bytes, s_corners);
}

TEST(Copy, RefusesATextureOntoItselfAndLeavesTheActiveTarget) {
    RenderTexture target(2, 2), other(2, 2);
    Graphics::SetActiveTarget(&other);
    EXPECT_THROW(Graphics::Copy(target, &target), ArgumentError);
    // A null target stands for the screen, which makes this a copy of the screen onto itself.
    EXPECT_THROW(Graphics::Copy(Graphics::Screen(), nullptr), ArgumentError);
    Graphics::Copy(*Texture::White(), &target);
    EXPECT_EQ(Graphics::ActiveTarget(), &other);
    // Releasing the active target must also make it inactive, or later drawing would go to
    // something that is gone.
    other.Release();
    EXPECT_EQ(Graphics::ActiveTarget(), nullptr);
}

TEST(Picture, JpegKeepsItsColours) {
    const std::optional<Picture> picture = DecodePicture(s_jpeg);
    ASSERT_TRUE(picture);
    ASSERT_EQ(picture->Width * picture->Height, 256);
    const auto near = [&](int y, std::vector<int> color) {
        // Column 8 of row y, at four bytes a pixel: row 14 starts its pixel at byte (14 * 16 + 8)
        // * 4 = 928. Row 14 is near the top, hence red.
        const uint8_t* pixel = &picture->Bytes[size_t(y * 16 + 8) * 4];
        // JPEG loses a little, so the colours may be off by up to 6.
        for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(pixel[i], color[i], 6) << "row " << y;
    };
    near(14, {255, 0, 0});
    near(1, {0, 0, 255});
    EXPECT_FALSE(DecodePicture({s_jpeg.data(), s_jpeg.size() / 2}));
}

TEST(Picture, DamagedFilesAreNone) {
    Picture noise{40, 30, PixelFormat::Rgba, {}};
    for (int i = 0; i < 40 * 30 * 4; ++i) noise.Bytes.push_back(uint8_t(i * i / 7));
    const std::vector<uint8_t> file = EncodePng(noise);
    EXPECT_FALSE(DecodePicture({}));
    // Every length tried is short of the whole file, so even a cut near its end has to be noticed.
    for (size_t length = 1; length < file.size(); length += 37)
        EXPECT_FALSE(DecodePicture({file.data(), length}));
    // The last 12 bytes, the size of PNG's empty closing chunk, are left out. Flipping bits with a
    // value other than zero makes sure that the byte really changes.
    for (size_t i = 0; i < file.size() - 12; i += 11) {
        std::vector<uint8_t> damaged = file;
        damaged[i] ^= 0x5a;
        EXPECT_FALSE(DecodePicture(damaged)) << "byte " << i;
    }
}
