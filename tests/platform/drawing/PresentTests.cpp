/*
 * Presents the screen into plain memory laid out like a window and looks at the bytes. The first
 * test goes through several window sizes and checks the place of the picture, its colours and the
 * bars beside it. The second shows an unchanged screen repeatedly and expects its version to stand
 * still. Both skip unless the processor paints.
 */
#include <array>
#include <gtest/gtest.h>
#include <vector>

#include "platform/core/GiveBack.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Graphics.h"

using namespace Platform;

namespace {

// Red, with a green band at its upper end.
void PaintScreen() {
    Graphics::Clear({1, 0, 0, 1});
    const float width = float(Graphics::Screen().Width()), height = float(Graphics::Screen().Height());
    DrawList band;
    band.AddRect({0, height * 0.75f, width, height * 0.25f}, {0, 1, 0, 1}, {});
    band.Draw(View::OfPixels(width, height));
}

}

// Where a graphics card draws, pictures take another way to the window.
TEST(Present, ShowsTheScreenInItsPlaceWithBarsAroundIt) {
    PaintScreen();
    if (!Graphics::ProcessorPaints()) GTEST_SKIP() << "Only what the processor paints goes through memory";
    // Enough for the largest use: 1200 pixels of width plus 10 of padding, and the 1920 rows that
    // are presented when the test ends. The buffer has to be declared before the object that
    // presents at the end, since that one still writes into it.
    std::vector<uint8_t> pixels(1210 * 1920 * 4);
    // The screen takes on fewer pixels for a small window.
    const GiveBack large([&] { Graphics::Present(1080, 1920, {0, 0, 1080, 1920}, pixels.data(), 1080 * 4); });

    for (const auto& [width, height] : {std::pair(1000, 800), std::pair(1200, 1600), std::pair(300, 400)}) {
        // Painted anew for each window, because the band is measured from the size that the screen
        // has at that moment.
        PaintScreen();
        // A window's rows may be longer than what is seen of them.
        const int pitch = (width + 10) * 4;
        const float shownWidth = float(height) / 2, left = (float(width) - shownWidth) / 2;
        Graphics::Present(width, height, {left, 0, shownWidth, float(height)}, pixels.data(), pitch);
        const auto at = [&, height = height](float x, float y) {
            const size_t row = size_t(y * float(height)), column = size_t(left + x * shownWidth);
            // A row is found by the pitch and not by the width: at a width of 300, rows start 1240
            // bytes apart and not 1200.
            const uint8_t* const pixel = &pixels[row * size_t(pitch) + column * 4];
            return std::array{pixel[0], pixel[1], pixel[2]};
        };
        // Bytes come as blue, green, red, so red has its 255 last. The fourth byte is not
        // compared.
        constexpr std::array<uint8_t, 3> red{0, 0, 255}, green{0, 255, 0}, black{};
        EXPECT_EQ(at(0.01f, 0.01f), green);
        EXPECT_EQ(at(0.99f, 0.24f), green);
        EXPECT_EQ(at(0.01f, 0.26f), red);
        EXPECT_EQ(at(0.99f, 0.99f), red);
        EXPECT_EQ(at(-0.02f, 0.5f), black);
        EXPECT_EQ(at(1.02f, 0.99f), black);
    }
}

TEST(Present, IsNoReasonToDrawTheScreenAgain) {
    Graphics::Clear({0, 0, 0, 1});
    if (!Graphics::ProcessorPaints()) GTEST_SKIP() << "Only what the processor paints goes through memory";
    std::vector<uint8_t> pixels(1080 * 1920 * 4);
    const auto show = [&] {
        Graphics::DrawFrameIfChanged();
        Graphics::Present(1080, 1920, {0, 0, 1080, 1920}, pixels.data(), 1080 * 4);
        // Read after presenting, so a change that presenting caused would show in the next round
        // at the latest.
        return Graphics::ScreenVersion();
    };
    // The first rounds may still change the screen; what counts is that two later ones in a row
    // agree.
    for (int i = 0; i < 3; ++i) show();
    const uint64_t version = show();
    EXPECT_EQ(show(), version);
}
