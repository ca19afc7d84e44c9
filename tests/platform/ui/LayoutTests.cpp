/*
 * Builds small trees of rectangles under layout groups and checks the places and sizes they end up
 * with. A layout is either forced at once with LayoutNow or left to the next Step, and the tests
 * use both ways because both must give the same final result. Expected places are worked out from
 * the upper left corner of the parent with y pointing down, the way the areas are created.
 */
#include "platform/text/PlainText.h"
#include "platform/ui/LayoutGroup.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class LayoutTest : public CanvasTest {
  protected:
    // Places and sizes of the children, from the upper left corner of their parent.
    static std::vector<Rect> Places(const Rectangle& parent) {
        std::vector<Rect> places;
        // Corner 1 is the upper left one. World y points up, so it is negated below to count
        // downwards.
        const glm::vec3 corner = parent.WorldCorners()[1];
        for (const SceneObject* child : parent.Object().Children()) {
            const Rectangle& area = *child->Get<Rectangle>();
            const glm::vec3 at = area.WorldCorners()[1] - corner;
            places.push_back({at.x, -at.y, area.Width(), area.Height()});
        }
        return places;
    }
};

TEST_F(LayoutTest, AFittedColumnIsRightInTheCallAfterARowHasGone) {
    Rectangle& column = Area("column", {0, 0, 300, 50});
    column.Object().Add<ColumnLayout>();
    column.Object().Add<FitToContents>();
    for (int i = 0; i < 3; ++i) Area("row", {0, 0, 200, 100}, &column.Object());
    LayoutNow(column.Object());
    EXPECT_EQ(column.Height(), 300);
    // The destroyed row must be out of the children at once: no frame passes before the next
    // layout, which has to find two rows, not three.
    Destroy(column.Object().Child(0));
    LayoutNow(column.Object());
    EXPECT_EQ(column.Height(), 200);
    EXPECT_EQ(Places(column), (std::vector<Rect>{{0, 0, 200, 100}, {0, 100, 200, 100}}));

    column.Object().Child(0)->SetActive(false);
    Step();
    EXPECT_EQ(column.Height(), 100) << "and by itself later in the frame";
    // The hidden row keeps its index, so child 1 is the one still shown.
    column.Object().Child(1)->Get<Rectangle>()->SetHeight(70);
    Step();
    EXPECT_EQ(column.Height(), 70);
}

TEST_F(LayoutTest, ARowSharesItsRoom) {
    Rectangle& row = Area("row", {0, 0, 500, 100});
    RowLayout& layout = *row.Object().Add<RowLayout>();
    layout.padding = {10, 10, 5, 5};
    layout.spacing = 20;
    layout.alignment = TextAnchor::MiddleCenter;
    Area("icon", {0, 0, 40, 40}, &row.Object());
    auto& element = *Area("rest", {0, 0, 1, 1}, &row.Object()).Object().Add<LayoutElement>();
    element.SetPreferred({100, 30});
    LayoutNow(row.Object());
    // The padding leaves 480 x 90. Contents are 40 + 20 + 100 = 160 wide, so centring begins at 10
    // + (480 - 160) / 2 = 170, and the second child at 170 + 40 + 20 = 230. That child is given
    // the full inner height of 90 rather than its preferred 30, while the icon keeps its own 40
    // and is centred.
    EXPECT_EQ(Places(row), (std::vector<Rect>{{170, 30, 40, 40}, {230, 5, 100, 90}}));
    element.SetFlexible({1, -1});
    Step();
    // A flexible child takes what is left: 480 - 40 - 20 = 420, beginning at 10 + 40 + 20 = 70.
    EXPECT_EQ(Places(row)[1], (Rect{70, 5, 420, 90}));
    // 40 + 20 + 600 is more than 480, so the child shrinks to 420, which is still above its least
    // width of 200.
    element.SetPreferred({600, 30});
    element.SetMin({200, 30});
    Step();
    EXPECT_EQ(Places(row)[1], (Rect{70, 5, 420, 90})) << "it gives way down to its least width";
    element.SetIgnored(true);
    Step();
    // The ignored child takes neither room nor spacing: 10 + (480 - 40) / 2 = 230.
    EXPECT_EQ(Places(row)[0], (Rect{230, 30, 40, 40}));
}

TEST_F(LayoutTest, AGridFillsItsRows) {
    Rectangle& grid = Area("grid", {0, 0, 350, 50});
    GridLayout& layout = *grid.Object().Add<GridLayout>();
    grid.Object().Add<FitToContents>();
    layout.spacing = {10, 20};
    for (int i = 0; i < 5; ++i) Area("cell", {0, 0, 1, 1}, &grid.Object());
    Step();
    // Three cells of 100 with gaps of 10 need 320 of the 350, and a fourth would not fit. Five
    // cells make two rows, 2 * 100 + 20 = 220.
    EXPECT_EQ(grid.Height(), 220);
    EXPECT_EQ(Places(grid)[4], (Rect{110, 120, 100, 100}));
    layout.limit = GridLimit::Columns;
    // The limit is a plain field, so the grid is marked by hand for the change to be laid out. Two
    // columns then make three rows, 3 * 100 + 2 * 20 = 340.
    MarkForLayout(grid.Object());
    Step();
    EXPECT_EQ(grid.Height(), 340);
}

TEST_F(LayoutTest, TextsAreAsHighAsTheirWidthMakesThem) {
    Rectangle& panel = Area("panel", {0, 0, 240, 10});
    panel.Object().Add<ColumnLayout>();
    panel.Object().Add<FitToContents>();
    PlainText& text = *Area("text", {0, 0, 10, 10}, &panel.Object()).Object().Add<PlainText>();
    text.SetText("装備");
    Step();
    const float line = panel.Height();
    EXPECT_GT(line, 24);
    text.SetText("装備中の武器を強化します");
    LayoutNow(panel.Object());
    // The twelve characters need two lines at a width of 240 and one at 480. The column has to
    // settle the width before it asks for the height, or the text would be measured at the 10 it
    // was created with.
    EXPECT_NEAR(panel.Height(), 2 * line, 0.1f);
    EXPECT_EQ(text.GetRectangle().Width(), 240);
    panel.SetWidth(480);
    Step();
    EXPECT_NEAR(panel.Height(), line, 0.1f);
}

TEST_F(LayoutTest, WhoWaitsForTheLayoutIsCalledOnceWithFinalSizes) {
    Rectangle& column = Area("column", {0, 0, 300, 50});
    column.Object().Add<ColumnLayout>();
    column.Object().Add<FitToContents>();
    Area("row", {0, 0, 200, 100}, &column.Object());
    std::vector<float> heights;
    const Delegate<void()> callback = [&] { heights.push_back(column.Height()); };
    AfterLayout(callback);
    // The same delegate is handed over twice but called once, and the second frame of the Step
    // does not call it again.
    AfterLayout(callback);
    Step(2);
    EXPECT_EQ(heights, std::vector{100.0f});
}

// Records its width at every call, so both a missing and a surplus notice show up in the
// comparison.
class Listener : public Component, public TakesSizeChange {
  public:
    std::vector<float> heard;
    void OnSizeChanged() override { heard.push_back(Object().Get<Rectangle>()->Width()); }
};

TEST_F(LayoutTest, ChangedSizesAreTold) {
    Rectangle& parent = Area("parent", {0, 0, 300, 50});
    Rectangle& area = Area("area", {0, 0, 0, 0}, &parent.Object());
    area.SetAnchors({0, 0}, {1, 1});
    Listener& listener = *area.Object().Add<Listener>();
    // Lets the first layout pass before the change. The expected list holds 400 alone, so the
    // starting width of 300 must not be told.
    Step(2);
    parent.SetWidth(400);
    Step(2);
    EXPECT_EQ(listener.heard, std::vector{400.0f});
}

}

}
