#include <algorithm>
#include <gtest/gtest.h>

#include "platform/text/GlyphPage.h"

namespace Platform {

namespace {

GlyphPicture Inked(int width, int height, size_t bytes) {
    return {.Width = width,
            .Height = height,
            .Pixels = std::vector<uint8_t>(size_t(width * height) * bytes, 255)};
}

// A row of ink beside a letter is a dash above or below it wherever the screen is shown smaller.
TEST(GlyphPages, NothingIsAroundTheLetters) {
    for (const bool isColored : {false, true}) {
        GlyphPage page(isColored);
        const size_t bytes = isColored ? 4 : 1;
        int x = 0, y = 0;
        GlyphPicture all = Inked(GlyphPage::Side, GlyphPage::Side, bytes);
        ASSERT_TRUE(page.Put(all, x, y));
        page.DeviceName();  // as when it is drawn

        page.Clear();
        GlyphPicture letter = Inked(21, 18, bytes);
        ASSERT_TRUE(page.Put(letter, x, y));
        EXPECT_EQ(std::ranges::count(page.Pixels(), 255), 21 * 18 * int64_t(bytes));
    }
}

}

}
