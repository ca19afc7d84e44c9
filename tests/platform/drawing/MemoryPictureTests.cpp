/*
 * Paints a red screen with a green band into window-sized memory and probes single pixels. The
 * same picture object serves four rounds, two window sizes with either value of the last argument,
 * so what one round leaves behind must not show in the next.
 */
#include <gtest/gtest.h>

#include "platform/drawing/DrawList.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/MemoryPicture.h"

using namespace Platform;

// Where a graphics card draws, pictures take another way to the window.
TEST(MemoryPicture, ShowsTheScreenInItsPlaceWithBarsAroundIt) {
    // Red, with a green band at its upper end.
    Graphics::Clear({1, 0, 0, 1});
    const float width = float(Graphics::Screen().Width()), height = float(Graphics::Screen().Height());
    DrawList band;
    band.AddRect({0, height * 0.75f, width, height * 0.25f}, {0, 1, 0, 1}, {});
    band.Draw();
    if (!MemoryPicture::IsPossible()) GTEST_SKIP() << "Only the processor paints into memory";

    MemoryPicture picture;
    for (const bool muchSmaller : {false, true})
        for (const auto& [windowWidth, windowHeight] : {std::pair(1000, 800), std::pair(300, 400)}) {
            // The shown part is half as wide as it is high: a 1000 x 800 window gets 400 pixels
            // with bars of 300, a 300 x 400 one gets 200 with bars of 50.
            const float shownWidth = float(windowHeight) / 2, left = (float(windowWidth) - shownWidth) / 2;
            picture.Paint(windowWidth, windowHeight, {left, 0, shownWidth, float(windowHeight)}, muchSmaller);
            const auto* const pixels = static_cast<const uint32_t*>(picture.Painted());
            const auto at = [&](float x, float y) {
                // Rows start at the top here and follow each other without a gap.
                return pixels[int(y * float(windowHeight)) * windowWidth + int(left + x * shownWidth)];
            };
            EXPECT_EQ(at(0.01f, 0.01f), 0xff00ff00u);
            EXPECT_EQ(at(0.99f, 0.24f), 0xff00ff00u);
            EXPECT_EQ(at(0.01f, 0.26f), 0xffff0000u);
            EXPECT_EQ(at(0.99f, 0.99f), 0xffff0000u);
            EXPECT_EQ(at(-0.02f, 0.5f), 0xff000000u);
            EXPECT_EQ(at(1.02f, 0.99f), 0xff000000u);
        }
}
