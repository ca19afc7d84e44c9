/*
 * Checks how rectangles gather into draw calls and how they look once drawn. One test counts calls
 * while rectangles are added and never draws them. The other fills a list with blended, clipped
 * and masked rectangles, draws it into a target of its own and compares the pixels with a stored
 * picture.
 */
#include <gtest/gtest.h>

#include "platform/drawing/DrawList.h"
#include "platform/drawing/Graphics.h"
#include "tests/Pictures.h"

using namespace Platform;

namespace {

const Color s_red{1, 0, 0, 1}, s_green{0, 1, 0, 1}, s_blue{0, 0, 1, 1};

std::shared_ptr<Texture> Disc() {
    std::vector<uint8_t> bytes;
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            // The centre lies between pixels 15 and 16, so column 0 gives at least 240.25 and
            // stays clear, leaving a transparent rim around the disc.
            const bool inside = (x - 15.5) * (x - 15.5) + (y - 15.5) * (y - 15.5) < 240;
            bytes.insert(bytes.end(), {255, 255, 255, uint8_t(inside ? 255 : 0)});
        }
    return std::make_shared<Texture>(32, 32, bytes);
}

}

TEST(DrawList, JoinsWhatLooksAlikeUnlessSomethingElseLiesBetween) {
    const auto picture = Disc();
    DrawList list;
    for (int row = 0; row < 100; ++row) {
        const float y = float(row) * 20;
        list.AddRect({0, y, 300, 18}, s_blue, {});
        list.AddRect({10, y, 16, 16}, s_red, {.Picture = picture});
    }
    // No red square touches the blue of another row, so painting the blue first and the red after
    // it changes nothing.
    EXPECT_EQ(list.DrawCalls(), 2);
    // This one lies on the red square of row 0. Joined to the plain blue ones it would be painted
    // beneath that square.
    list.AddRect({12, 2, 4, 4}, s_green, {});
    EXPECT_EQ(list.DrawCalls(), 3);
    list.AddRect({0, 0, 300, 2000}, {1, 1, 1, 0}, {.Picture = Texture::Black()});
    EXPECT_EQ(list.DrawCalls(), 3) << "what is clear needs none";
}

TEST(DrawList, DrawsInOrderBlendedCutAndMasked) {
    RenderTexture target(160, 100, 24);
    Graphics::SetActiveTarget(&target);
    Graphics::Clear({0.2f, 0.2f, 0.2f, 1});
    const auto disc = Disc();

    DrawList list;
    list.AddRect({5, 5, 60, 60}, s_red, {});
    list.AddRect({25, 25, 60, 60}, {0, 1, 0, 0.5f}, {});
    const Rect clip{90, 10, 30, 80};
    list.AddRect({80, 20, 60, 60}, Color(1), {.Picture = disc, .Clip = &clip});
    const DrawList::Vertex corners[] = {
        {{125, 50, 0}, {0, 0}}, {{125, 80, 0}, {0, 1}}, {{155, 80, 0}, {1, 1}}, {{155, 50, 0}, {1, 0}}};
    list.BeginMask(corners, {.Picture = disc}, false);
    list.AddRect({120, 40, 40, 25}, s_blue, {});
    list.EndMask();
    list.AddRect({125, 5, 20, 20}, s_blue, {});
    list.Draw();

    ExpectPicture(Graphics::ReadPixels(), "draw-list");
    Graphics::SetActiveTarget(nullptr);
}
