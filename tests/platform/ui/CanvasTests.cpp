/*
 * Draws whole canvases and checks them as pictures, by single pixels and by what a touch hits. The
 * fixture here makes a screen of 540 by 480 with a dark background, on which each test builds its
 * objects. The tests then change, cover, hide or destroy some of them and draw again, or set
 * canvases before a camera and in the world beside the overlay.
 */
#include "platform/drawing/Camera.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Mask.h"
#include "tests/Pictures.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

// A frame of 24 pixels, 8 of them border, with round corners and a light edge.
std::shared_ptr<Sprite> Frame() {
    std::vector<uint8_t> bytes;
    for (int y = 0; y < 24; ++y) {
        for (int x = 0; x < 24; ++x) {
            // Measures how far a pixel lies outside the middle square, beginning 4 from the
            // centre. In the middle of a side the outermost pixel has 7.5, so it is opaque and
            // light; at a corner it has about 10.6, above 7.7, and is transparent. Pixels above
            // 5.5 make the light edge, two wide along the sides.
            const glm::vec2 at = glm::abs(glm::vec2(x, y) - 11.5f) - 4.0f;
            const float out = glm::length(glm::max(at, 0.0f));
            const uint8_t light = out > 5.5f ? 255 : 60;
            bytes.insert(bytes.end(), {light, light, uint8_t(light / 2 + 60), uint8_t(out > 7.7f ? 0 : 255)});
        }
    }
    const auto texture = std::make_shared<Texture>(24, 24, bytes);
    return std::make_shared<Sprite>(texture, Rect{0, 0, 24, 24}, glm::vec2(0.5f), SpriteBorder{8, 8, 8, 8});
}

class CanvasPictures : public CanvasTest {
  protected:
    CanvasPictures() : CanvasTest({.Width = 540, .Height = 480}) {
        // The reference equals the screen, so one unit of the canvas is one pixel.
        canvas->Object().Get<CanvasScaler>()->reference = {540, 480};
        Add<Image>("background", {0, 0, 540, 480}).SetColor({0.13f, 0.17f, 0.24f, 1});
    }
};

TEST_F(CanvasPictures, ImagesTextsGroupsAndMasks) {
    const auto frame = Frame();
    Image& panel = Add<Image>("panel", {20, 20, 300, 200});
    panel.SetSprite(frame);
    panel.SetKind(ImageKind::Sliced);
    PlainText& text = Add<PlainText>("text", {16, 12, 268, 100}, &panel.Object());
    text.SetText("サンセールの港町へようこそ。ここは旅の始まりです。");
    RichText& title = Add<RichText>("title", {16, 130, 268, 60}, &panel.Object());
    title.SetText("ドラヴィク");
    title.SetFontSize(48);
    title.SetColor({1, 0.85f, 0.4f, 1});

    // Half of it shines through, and it is tinted.
    SceneObject& group = Area("group", {340, 20, 180, 200}).Object();
    group.Add<CanvasGroup>()->SetAlpha(0.5f);
    Add<Image>("red", {0, 0, 120, 120}, &group).SetColor({1, 0, 0, 1});
    Image& tinted = Add<Image>("tinted", {60, 60, 120, 120}, &group);
    tinted.SetTint({0, 1, 0, 1});

    for (int i = 0; i < 6; ++i) {
        Image& gauge = Add<Image>("gauge", {20 + float(i) * 70, 240, 60, 60});
        gauge.SetSprite(frame);
        gauge.SetKind(ImageKind::Filled);
        // The six gauges go through the values 0 to 5 of FillFrom, each filled to the same 0.7.
        gauge.SetFillFrom(FillFrom(i));
        gauge.SetFill(0.7f);
    }

    Rectangle& window = Area("window", {20, 320, 200, 140});
    window.Object().Add<Mask>();
    Add<Image>("below", {-30, -30, 120, 120}, &window.Object()).SetColor({0.3f, 0.7f, 1, 1});
    // The text begins at 60 and its area is 400 wide in a window of 200, so the mask has to cut it
    // on the right.
    Add<PlainText>("over", {60, 100, 400, 60}, &window.Object()).SetText("はみ出した文字は切られます");

    Image& shape = Add<Image>("shape", {260, 320, 120, 120});
    shape.SetSprite(frame);
    // This mask cuts by the picture, so the round corners of the frame must show in what lies
    // inside.
    shape.Object().Add<Mask>()->byPicture = true;
    Add<Image>("cut", {0, 40, 120, 120}, &shape.Object()).SetColor({0.9f, 0.3f, 0.5f, 1});

    Rectangle& turned = Area("turned", {420, 340, 90, 90});
    // The mask is turned with its object, so its edges are not parallel to the screen.
    turned.Object().SetLocalEuler({0, 0, 30});
    turned.Object().Add<Mask>();
    Add<Image>("inside", {0, 20, 200, 200}, &turned.Object());

    // Most glyphs come from workers.
    Draw();
    // The first frame asks for the glyphs and these steps let them arrive, so that the second is
    // complete.
    Step(2);
    ExpectPicture(Draw(), "canvas");
}

TEST_F(CanvasPictures, WhatChangesIsSeenInTheNextPicture) {
    const auto colorAt = [&](int x, int y) {
        const Picture picture = Draw();
        // The rows of the picture begin at the bottom while y counts from the top, so y = 120 is
        // row 359.
        const uint8_t* const pixel = &picture.Bytes[size_t((479 - y) * 540 + x) * 4];
        // Gives one digit each for red, green and blue: white is 111, red 100, green 10. The
        // background is below half in all three and gives 0.
        return (pixel[0] > 128) * 100 + (pixel[1] > 128) * 10 + (pixel[2] > 128);
    };
    Image& image = Add<Image>("image", {100, 100, 50, 50});
    SceneObject& object = image.Object();
    EXPECT_EQ(colorAt(120, 120), 111);
    image.SetColor({1, 0, 0, 1});
    EXPECT_EQ(colorAt(120, 120), 100);
    // The image now covers 200 to 250, so its former place must show the background again.
    object.Get<Rectangle>()->SetInset(Edge::Left, 200, 50);
    EXPECT_EQ(colorAt(120, 120), 0);
    EXPECT_EQ(colorAt(220, 120), 100);
    Image& above = Add<Image>("above", {200, 100, 50, 50});
    above.SetColor({0, 1, 0, 1});
    EXPECT_EQ(colorAt(220, 120), 10);
    // Later siblings are drawn above earlier ones, so the red image covers the green one again.
    object.MoveToLast();
    EXPECT_EQ(colorAt(220, 120), 100);
    image.SetEnabled(false);
    EXPECT_EQ(colorAt(220, 120), 10);
    above.Object().SetActive(false);
    EXPECT_EQ(colorAt(220, 120), 0);
    image.SetEnabled(true);
    EXPECT_EQ(colorAt(220, 120), 100);
    canvas->SetEnabled(false);
    EXPECT_EQ(colorAt(220, 120), 0);
    canvas->SetEnabled(true);
    // The green image is still inactive, so nothing but the background remains once the red one is
    // gone.
    Destroy(&object);
    EXPECT_EQ(colorAt(220, 120), 0);
}

// Orders decide among canvases of one camera, wherever they stand; an overlay is above all.
TEST_F(CanvasPictures, CanvasesBeforeACameraAndInTheWorldAreDrawnByTheirOrderAndTouched) {
    Camera& camera = *Create("camera")->Add<Camera>();
    camera.background = {0.2f, 0.3f, 0.2f, 1};
    camera.Object().SetWorldPosition({5, 5, 5});
    camera.Object().SetWorldEuler({0, 90, 0});
    // This is the background from the fixture; on the overlay it would cover both other canvases.
    Destroy(canvas->Object().Child(0));
    Add<Image>("overlay", {0, 0, 100, 100});
    const auto make = [&](const char* name, CanvasMode mode, int order) {
        Canvas& made = *Create(name)->Add<Canvas>();
        made.SetMode(mode);
        made.SetCamera(&camera);
        made.sortingOrder = order;
        return &made;
    };
    Canvas& front = *make("front", CanvasMode::Camera, 5);
    Add<Image>("red", {50, 50, 200, 200}, &front.Object()).SetColor({1, 0.2f, 0.2f, 1});
    PlainText& text = Add<PlainText>("text", {60, 60, 300, 60}, &front.Object());
    text.SetText("町の広場");
    Canvas& world = *make("world", CanvasMode::World, 2);
    world.Object().Get<Rectangle>()->SetSize({200, 100});
    // The camera looks along x, so this canvas stands ten units before it, and its 60 degrees
    // instead of 90 show it at a slant. Scaled by 0.03, its 200 by 100 are 6 by 3 units.
    world.Object().SetWorldPosition({15, 5, 5});
    world.Object().SetWorldEuler({0, 60, 0});
    world.Object().SetLocalScale(glm::vec3(0.03f));
    world.Object().Add<Image>()->SetColor({0.4f, 0.6f, 1, 1});
    Step();
    const auto hits = [](float x, float y) {
        std::string names;
        // Touches count y from the bottom, while the places here count from the top.
        for (const Graphic* hit : Hits({x, 480 - y})) names += hit->Object().Name() + " ";
        return names;
    };
    // The names come from the topmost down. The overlay ends at 100 and the text at y = 120, so
    // the second point meets only red and world, and the third is to the right of red, which ends
    // at 250.
    EXPECT_EQ(hits(90, 90), "overlay text red ");
    EXPECT_EQ(hits(240, 240), "red world ");
    EXPECT_EQ(hits(350, 240), "world ");
    Draw();
    Step(2);
    ExpectPicture(Draw(), "canvas-cameras");
}

}

}
