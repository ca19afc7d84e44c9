#include <gtest/gtest.h>

#include "platform/drawing/Graphics.h"
#include "platform/drawing/Picture.h"

using namespace Platform;

namespace {

const std::vector<uint8_t> s_corners{255, 0, 0,   255, 0,   255, 0,   255,   // bottom: red, green
                                     0,   0, 255, 255, 255, 255, 255, 255};  // top: blue, white

}

TEST(Picture, RowsCountFromTheBottomEverywhereButInFiles) {
    Texture source(2, 2, s_corners);
    RenderTexture target(2, 2);
    Graphics::Copy(source, &target);
    Graphics::SetActiveTarget(&target);
    const Picture read = Graphics::ReadPixels(PixelFormat::Rgb);
    Graphics::SetActiveTarget(nullptr);
    EXPECT_EQ(read.Bytes, (std::vector<uint8_t>{255, 0, 0, 0, 255, 0, 0, 0, 255, 255, 255, 255}));

    const std::optional<Picture> again = DecodePicture(EncodePng(read));
    ASSERT_TRUE(again);
    EXPECT_EQ(again->Bytes, s_corners);
}

TEST(Picture, DamagedFilesAreNone) {
    Picture noise{40, 30, PixelFormat::Rgba, {}};
    for (int i = 0; i < 40 * 30 * 4; ++i) noise.Bytes.push_back(uint8_t(i * i / 7));
    const std::vector<uint8_t> file = EncodePng(noise);
    EXPECT_FALSE(DecodePicture({}));
    for (size_t length = 1; length < file.size(); length += 37)
        EXPECT_FALSE(DecodePicture({file.data(), length}));
    for (size_t i = 0; i < file.size() - 12; i += 11) {
        std::vector<uint8_t> damaged = file;
        damaged[i] ^= 0x5a;
        EXPECT_FALSE(DecodePicture(damaged)) << "byte " << i;
    }
}
