/*
 * Checks the geometry of rectangles: sizes from anchors and offsets, places in the world, the
 * scaling of the canvas and its view through a camera. Most expectations are read straight after a
 * setter, without a Step, because sizes and corners have to follow at once, also for rectangles
 * below the changed one. A frame is stepped where the screen or the camera changes, since the
 * canvas adapts to those. The screen is taller than the usual one and has unusable strips at the
 * top and bottom.
 */
#include "platform/drawing/Camera.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/NoAssets.h"
#include "platform/scene/Template.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class RectangleTest : public CanvasTest {
  protected:
    RectangleTest() : CanvasTest({.Width = 1080, .Height = 2400, .Top = 120, .Bottom = 70}) {}

    // Fills its parent: with the anchors at opposite corners and no size difference, its size is
    // the parent's.
    Rectangle& Stretched(SceneObject* parent = nullptr) {
        auto& area = *Create("area", parent ? parent : &canvas->Object())->Add<Rectangle>();
        area.SetAnchors({0, 0}, {1, 1});
        area.SetSizeDelta({0, 0});
        return area;
    }
};

TEST_F(RectangleTest, SizesAndPlacesAreRightBeforeAnyLayout) {
    Rectangle& safe = Stretched();
    const Device::Area area = Device::SafeArea();
    // The safe area counts y from the top and offsets count from the bottom, so its lower edge
    // becomes 2400 - 2330 = 70. What remains is 2400 - 120 - 70 = 2210 high.
    safe.SetOffsetMin({area.xMin, 2400 - area.yMax});
    safe.SetOffsetMax({area.xMax - 1080, -area.yMin});
    EXPECT_EQ(safe.Size(), glm::vec2(1080, 2210));
    EXPECT_EQ(safe.WorldCorners()[0], glm::vec3(0, 70, 0));

    Rectangle& footer = Stretched(&safe.Object());
    footer.SetInset(Edge::Bottom, 10, 200);
    EXPECT_EQ(footer.Size(), glm::vec2(1080, 200));
    // The safe area begins at 70, the footer 10 above that and it is 200 high, so its upper edge
    // lies at 280.
    EXPECT_EQ(footer.WorldCorners()[2], glm::vec3(1080, 280, 0));
    safe.SetOffsetMin({40, 0});
    EXPECT_EQ(footer.WorldCorners()[0], glm::vec3(40, 10, 0)) << "it follows those above";
}

TEST_F(RectangleTest, TheWholeReferenceAreaIsInView) {
    Device::SetScreen({.Width = 540, .Height = 960});
    Step();
    EXPECT_EQ(canvas->PixelsPerUnit(), 0.5f);
    EXPECT_EQ(Stretched().Size(), glm::vec2(1080, 1920));
    Device::SetScreen({.Width = 1080, .Height = 2400});
    Step();
    // The smaller of the two ratios sets the scale: 1080 / 1080 = 1 against 2400 / 1920 = 1.25.
    // The canvas keeps its width and gains height, so nothing of the 1080 x 1920 is cut off.
    EXPECT_EQ(Stretched().Size(), glm::vec2(1080, 2400));
}

TEST_F(RectangleTest, AnObjectThatIsPutSomewhereKeepsItsAnchors) {
    Rectangle& area = Stretched();
    area.SetInset(Edge::Top, 0, 100);
    area.Object().SetWorldPosition({540, 1000, 0});
    EXPECT_EQ(area.Object().WorldPosition(), glm::vec3(540, 1000, 0));
    // The inset has put both vertical anchors at the top edge, 2400, so a height of 1000 is 1000 -
    // 2400 = -1400 from them. Moving the object changes this distance and leaves the anchors
    // alone.
    EXPECT_EQ(area.AnchoredPosition(), glm::vec2(0, -1400));
    EXPECT_EQ(area.AnchorMin(), glm::vec2(0, 1));
}

TEST_F(RectangleTest, ACanvasBeforeACameraCoversItsViewAndFollowsIt) {
    Camera& camera = *Create("camera")->Add<Camera>();
    camera.Object().SetWorldPosition({10, 20, 30});
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetCamera(&camera);
    Rectangle& area = Stretched();
    EXPECT_EQ(area.Size(), glm::vec2(1080, 2400));
    camera.Object().SetWorldEuler({0, 90, 0});
    Step();
    const auto corners = area.WorldCorners();
    // Whichever way the camera looks, the lower left corner has to land on the left edge of the
    // screen and the upper right one on its top.
    EXPECT_NEAR(camera.ToScreen(corners[0]).x, 0, 0.01);
    EXPECT_NEAR(camera.ToScreen(corners[2]).y, 2400, 0.01);

    const auto local = ScreenToLocal(area, {540, 1300}, &camera);
    ASSERT_TRUE(local);
    // The point is 100 above the middle of the screen, 1200, and local positions count from the
    // middle of the area.
    EXPECT_NEAR(local->y, 100, 0.01);
    EXPECT_TRUE(Contains(area, {1, 1}, &camera));
    EXPECT_FALSE(Contains(area, {-1, 1}, &camera));
}

class Row : public Component {
  public:
    Ref<Rectangle> caption;
    FIELDS(caption);
    glm::vec2 sizeWhenCreated{};
    // Keeps the size as it is during the hook, since a later look could not tell whether it was
    // right by then.
    void OnCreated() override { sizeWhenCreated = caption->Size(); }
};
COMPONENT(Row);

TEST_F(RectangleTest, ACreatedHookOfATemplateFindsTheSizesBelow) {
    NoAssets none;
    const auto row = ReadTemplate("row.json", R"({
        "name": "Row", "position": [0, 0, 0],
        "components": [
            {"type": "Row", "caption": "#Caption"},
            {"type": "Rectangle", "anchorMin": [0, 1], "anchorMax": [1, 1], "size": [-80, 200]}],
        "children": [{"name": "Caption", "components": [
            {"type": "Rectangle", "anchorMin": [0, 0], "anchorMax": [0.5, 1], "size": [0, -20]}]}]
    })",
                                  none);
    ASSERT_TRUE(row) << row.Error();
    // Without a parent there is nothing to stretch over, so the size is the bare difference,
    // negative width included.
    EXPECT_EQ((*row)->Get<Rectangle>()->Size(), glm::vec2(-80, 200)) << "alone it has its difference";
    const Row* copy = Instantiate(*(*row)->Get<Row>(), &canvas->Object());
    // Below the canvas the row is 1080 - 80 = 1000 wide, and the caption takes half of it, 500,
    // and 200 - 20 = 180 in height. The copy must have its parent before the hook runs.
    EXPECT_EQ(copy->sizeWhenCreated, glm::vec2(500, 180));
}

TEST_F(RectangleTest, BoundsOfSeveralAreSeenFromAnother) {
    const Rectangle* areas[] = {&Area("a", {100, 100, 50, 50}), &Area("b", {300, 200, 10, 100})};
    const Bounds3 bounds = BoundsFrom(Area("from", {100, 100, 0, 0}).Object(), areas);
    // Seen from (100, 100), the far corner of b at (310, 300) is 210 to the right and 200 down,
    // which is negative as y points up. No rectangles at all give default bounds.
    EXPECT_EQ(bounds.Min(), glm::vec3(0, -200, 0));
    EXPECT_EQ(bounds.Max(), glm::vec3(210, 0, 0));
    EXPECT_EQ(BoundsFrom(canvas->Object(), {}), Bounds3());
}

}

}
