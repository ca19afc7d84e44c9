/*
 * Draws small scenes on a 400 by 400 canvas and judges them by their pixels: soft rims, greyed
 * groups, covered backgrounds and turned shapes. The tests build objects with Add or Instantiate,
 * call Draw for a Picture and read it through At and Count. What ShowIn sets outlasts a test, so
 * tests of smaller windows hand the full size back through GiveBack. The last test draws no
 * picture and only checks that a listener may hide the canvas while it is being worked on.
 */
#include "platform/core/GiveBack.h"
#include "platform/core/Text.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Gl.h"
#include "platform/scene/NoAssets.h"
#include "platform/scene/Template.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Plate.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class Shapes : public CanvasTest {
  protected:
    Shapes() : CanvasTest({.Width = 400, .Height = 400}) {
        // With the reference as large as the canvas, one unit is one pixel; the areas and counts
        // expected below rely on that.
        canvas->Object().Get<CanvasScaler>()->reference = {400, 400};
    }

    // From the upper left corner.
    static glm::ivec3 At(const Picture& picture, int x, int y) {
        // Rows are stored from the bottom up, so y is turned around: (0, 0) is read from byte 399
        // * 400 * 4 = 638400. Nothing checks the range, so x and y have to be from 0 to 399.
        const uint8_t* const pixel = &picture.Bytes[size_t((399 - y) * 400 + x) * 4];
        return {pixel[0], pixel[1], pixel[2]};
    }
    template <class Is>
    static int Count(const Picture& picture, const Is& is) {
        int count = 0;
        // Goes row by row: i = 805 is x = 5, y = 2. This fits only pictures of 400 by 400, so
        // tests with a smaller window count for themselves.
        for (int i = 0; i < 400 * 400; ++i) count += is(At(picture, i % 400, i / 400));
        return count;
    }
    static bool IsLit(const glm::ivec3& color) { return color != glm::ivec3(0); }

    // Without a graphics card the screen has the window's pixels from then on.
    static void ShowIn(int width) {
        // These pixels are thrown away; the call is made for the window size it leaves behind.
        std::vector<uint8_t> window(size_t(width) * size_t(width) * 4);
        Graphics::Present(width, width, {0, 0, float(width), float(width)}, window.data(), width * 4);
    }
};

TEST_F(Shapes, ARoundMaskHasASmoothRimAndTakesNoFingerInItsCorners) {
    Mask& mask = Add<Mask>("mask", {100, 100, 200, 200});
    mask.radius = 100;
    // Reaches 50 past the mask on each side, so that the rim in the picture is the mask's and not
    // the image's own.
    Add<Image>("picture", {-50, -50, 300, 300}, &mask.Object());
    const Picture picture = Draw();
    // A disc of radius 100 has an area of 31416. Counting from half brightness on takes in about
    // half of the soft rim, which keeps the sum close to that.
    EXPECT_NEAR(Count(picture, [](auto color) { return color.r >= 128; }), 31416, 200);
    // A hard rim would have next to no pixels between dark and bright. The circle is about 628
    // pixels long, so 400 soft ones mean that most of it is smooth.
    EXPECT_GT(Count(picture, [](auto color) { return color.r > 30 && color.r < 225; }), 400);
    int outside = 0;
    // Measures from the middle of each pixel, hence the 0.5, and allows one pixel of softness
    // beyond the radius.
    for (int i = 0; i < 400 * 400; ++i)
        outside += glm::distance(glm::vec2(i % 400, i / 400) + 0.5f, glm::vec2(200)) > 101 &&
                   At(picture, i % 400, i / 400).r > 50;
    EXPECT_EQ(outside, 0);
    // (110, 110) is in the mask's square but 127 from its centre, outside the radius of 100. (140,
    // 140) is 85 from it and has to be hit.
    EXPECT_TRUE(Hits({110, 110}).empty());
    EXPECT_FALSE(Hits({140, 140}).empty());
}

TEST_F(Shapes, InASmallerWindowRimsAreAsSoftForEachOfItsPixels) {
    if (!Gl::IsWithoutCard()) GTEST_SKIP() << "With a graphics card the screen keeps its pixels";
    // Set up before anything can fail, so that later tests get the large window back even when an
    // ASSERT leaves this one early.
    const GiveBack large([] { ShowIn(400); });
    const auto softPixels = [&] {
        const Picture picture = Draw();
        int count = 0;
        // Looks at the red byte alone, which is enough for white shapes on black, and goes by the
        // number of bytes, since the picture's size follows the window.
        for (size_t i = 0; i < picture.Bytes.size(); i += 4)
            count += picture.Bytes[i] > 30 && picture.Bytes[i] < 225;
        return count;
    };
    Mask& mask = Add<Mask>("mask", {100, 100, 200, 200});
    mask.radius = 100;
    Add<Image>("picture", {-50, -50, 300, 300}, &mask.Object());
    NoAssets none;
    const auto plate = ReadTemplate(
        "plate.json", R"({"components": [{"type": "Plate", "fill": [[1, 1, 1, 1]], "radius": 100}]})", none);
    ASSERT_TRUE(plate) << plate.Error();
    Rectangle& disc = *Instantiate(**plate, &canvas->Object())->Get<Rectangle>();
    disc.SetInset(Edge::Left, 100, 200);
    disc.SetInset(Edge::Top, 100, 200);
    for (SceneObject* const shape : {&mask.Object(), &disc.Object()}) {
        SCOPED_TRACE(shape->Name());
        // Only one of the two is shown at a time, as both cover the same ground and one would hide
        // the other's rim.
        mask.Object().SetActive(shape == &mask.Object());
        disc.Object().SetActive(shape == &disc.Object());
        ShowIn(400);
        const int all = softPixels();
        ShowIn(200);
        // In half the width the rim is half as long, so about half of the soft pixels remain if it
        // stays as many pixels wide. With 600 before, more than 240 are needed.
        EXPECT_GT(softPixels(), all * 0.4f) << "of " << all;
    }
}

TEST_F(Shapes, InASmallerWindowAPictureKeepsItsThinLines) {
    if (!Gl::IsWithoutCard()) GTEST_SKIP() << "With a graphics card the screen keeps its pixels";
    const GiveBack large([] { ShowIn(400); });
    constexpr int size = 128;
    std::vector<uint8_t> lines(size * size);
    for (size_t i = 0; i < lines.size(); ++i) lines[i] = i % 16 < 2 ? 255 : 0;
    // 128 texels on 80 units are 40 pixels in a window of 200, so 3.2 texels share a pixel, more
    // than a line is wide.
    Add<RawImage>("lines", {0, 0, 80, 80})
        .SetTexture(std::make_shared<Texture>(size, size, lines, PixelFormat::Alpha));
    ShowIn(200);
    const Picture picture = Draw();
    uint8_t brightest = 0;
    for (size_t i = 0; i < picture.Bytes.size(); i += 4) brightest = std::max(brightest, picture.Bytes[i]);
    // A plain average over 3.2 texels would leave a line at no more than 255 * 2 / 3.2 = 159, so
    // the picture has to stay sharper than that.
    EXPECT_GT(brightest, 170);
}

TEST_F(Shapes, AGreyGroupGreysPlatesAndBothKindsOfText) {
    CanvasGroup& group = Add<CanvasGroup>("card", {0, 0, 400, 400});
    Add<Plate>("plate", {0, 0, 50, 50}, &group.Object()).SetFill({{Color(1, 0, 0, 1)}});
    for (TextElement* text : {(TextElement*)&Add<PlainText>("plain", {0, 100, 99, 99}, &group.Object()),
                              (TextElement*)&Add<RichText>("rich", {0, 200, 99, 99}, &group.Object())}) {
        text->SetText("剣");
        text->SetColor({0, 1, 0, 1});
    }
    // The plate is red and the texts are green, so each differs in these two channels, while grey
    // and the black background do not.
    const auto isColored = [](auto color) { return color.r != color.g; };
    const int colored = Count(Draw(), isColored);
    group.SetGrey(true);
    EXPECT_EQ(Count(Draw(), isColored), 0);
    // Makes sure that the group has turned grey and not vanished: about as many pixels are lit as
    // were coloured before.
    EXPECT_NEAR(Count(Draw(), IsLit), colored, 30);
}

// Where the field is left out, its background would show through a hole.
TEST_F(Shapes, TheFieldIsLeftOutOnlyWhereASolidPlateCoversIt) {
    // Makes a canvas with a camera of its own. The one that clears the colour has depth 0 and is
    // the field; the other has depth 1 and clears only the depth, so the field stays visible
    // beneath it.
    const auto canvasBefore = [&](CameraClear clear) -> Canvas& {
        Camera& camera = *Create("camera")->Add<Camera>();
        camera.clear = clear;
        camera.depth = clear == CameraClear::Color ? 0 : 1;
        Canvas& made = *Create("canvas")->Add<Canvas>();
        made.SetMode(CanvasMode::Camera);
        made.SetCamera(&camera);
        return made;
    };
    Canvas &field = canvasBefore(CameraClear::Color), &front = canvasBefore(CameraClear::Depth);
    Add<Image>("field", {0, 0, 400, 400}, &field.Object());

    NoAssets none;
    struct Case {
        const char* Panel;
        bool IsLeftOut;
    };
    // Only the first panel is solid up to the top, as its round corners are at the bottom. The
    // others have round corners at the top too, a fill that turns half clear, or a group that
    // makes the whole panel half clear.
    for (const auto& [panel, isLeftOut] : {
             Case{R"({"type": "Plate", "fill": [[1, 0, 0, 1]], "radius": 40, "corners": "Bottom"})", true},
             Case{R"({"type": "Plate", "fill": [[1, 0, 0, 1]], "radius": 40})", false},
             Case{R"({"type": "Plate", "fill": [[1, 0, 0, 1], [1, 0, 0, 0.5]]})", false},
             Case{R"({"type": "Plate", "fill": [[1, 0, 0, 1]]}, {"type": "CanvasGroup", "alpha": 0.5})",
                  false},
         }) {
        SCOPED_TRACE(panel);
        const auto read = ReadTemplate("panel.json", R"({"components": [)" + std::string(panel) + "]}", none);
        ASSERT_TRUE(read) << read.Error();
        SceneObject& shown = *Instantiate(**read, &front.Object());
        Rectangle& area = *shown.Get<Rectangle>();
        // The panel spans -2 to 402 across and -2 to 200 down, so it covers the upper half and its
        // outermost rim is out of sight.
        area.SetInset(Edge::Left, -2, 404);
        area.SetInset(Edge::Top, -2, 202);
        // The white field and the red panels both have full red, even when mixed, so a darker
        // pixel is bare background.
        EXPECT_EQ(Count(Draw(), [](auto color) { return color.r < 250; }), 0);
        EXPECT_EQ(front.Covers(front.GetCamera()->View()).YMax() >= 1, isLeftOut);
        // Taken away at once, or it would still cover the field in the next case.
        Destroy(&shown);
    }
}

TEST_F(Shapes, ATurnedPlateHasNoHoles) {
    NoAssets none;
    // Fill and edges are all white, so a darker pixel inside the plate can only be a gap between
    // its parts.
    const auto read = ReadTemplate("plate.json", R"({"components": [{"type": "Plate", "fill": [[1, 1, 1, 1]],
        "edge": [[1, 1, 1, 1], [1, 1, 1, 1], [1, 1, 1, 1]], "edgeWidth": 9}]})",
                                   none);
    ASSERT_TRUE(read) << read.Error();
    SceneObject& plate = *Instantiate(**read, &canvas->Object());
    plate.Get<Rectangle>()->SetInset(Edge::Left, 100, 200);
    plate.Get<Rectangle>()->SetInset(Edge::Top, 100, 200);
    for (const float degrees : {12.0f, 41.0f, 49.0f, 78.0f}) {
        plate.SetLocalEuler({0, 0, degrees});
        const Picture picture = Draw();
        int holes = 0;
        // The square's sides are 100 from the centre at any angle, so a circle of 95 stays within
        // the plate however it is turned.
        for (int i = 0; i < 400 * 400; ++i)
            holes += glm::distance(glm::vec2(i % 400, i / 400), glm::vec2(200)) < 95 &&
                     At(picture, i % 400, i / 400).r < 200;
        EXPECT_EQ(holes, 0) << degrees;
    }
}

TEST_F(Shapes, WhatTurnsOutOfAnOverlayIsStillSeenWhole) {
    Add<Image>("card", {100, 100, 200, 100}).Object().SetLocalEuler({0, 60, 0});
    // Turned by 60 degrees, the width of 200 looks like 200 * cos 60 = 100. One half turns towards
    // the viewer and one away, and neither may be cut off.
    EXPECT_NEAR(Count(Draw(), IsLit), 100 * 100, 200);
}

TEST_F(Shapes, APictureThatIsAskedForHasAllItsGlyphs) {
    std::u16string rare;
    for (char16_t kanji = 0x9b31; rare.size() < 200; ++kanji) rare += kanji;
    Add<PlainText>("text", {0, 0, 400, 400}).SetText(ToUtf8(rare));
    // 200 characters with 100 lit pixels each on average; glyphs that came only with a later
    // picture would leave the count short.
    EXPECT_GT(Count(Draw(), IsLit), 20'000);
}

TEST_F(Shapes, WhoHearsOfANewSizeMayHideTheCanvas) {
    PlainText& text = Add<PlainText>("text", {0, 0, 100, 100});
    // Settles the new text first, so that the listener added next is called for the change of
    // width alone.
    Step();
    text.OnVerticesDirty += [&] { canvas->Object().SetActive(false); };
    text.GetRectangle().SetWidth(300);
    Step();
    EXPECT_FALSE(canvas->IsActiveAndEnabled());
}

}

}
