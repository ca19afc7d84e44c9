/*
 * Scrolls a view by finger and by code, snaps pages, and checks a list that makes objects for just
 * the rows near its view. The list lives on the same object as the scroll view and sizes the
 * view's content, so places are measured on the content or its rows after either has moved. Code
 * that scrolls takes effect within the call, while fingers, coasting and springing back need
 * frames. Row builders count their calls, which shows how much the list really makes.
 */
#include "platform/scene/Template.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/VirtualList.h"
#include "platform/ui/touch/Pointers.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class ScrollViewTest : public CanvasTest {
  protected:
    ScrollViewTest() {
        view.content = &content;
        Step(1, 0.02);
    }

    // 600 high, with contents of 1600.
    ScrollView& view = *Add<Image>("view", {0, 0, 400, 600}).Object().Add<ScrollView>();
    Rectangle& content = Area("content", {0, 0, 400, 1600}, &view.Object());

    // Moves in five equal parts over five frames, so the view sees a steady speed. The finger is
    // lifted in the frame of the last move, without a rest, which lets the contents coast.
    void Drag(float way, bool release = true) {
        const int64_t finger = Input::Press({200, 1500});
        for (int i = 1; i <= 5; ++i) {
            Step(1, 0.02);
            Input::Move(finger, {200, 1500 + way * float(i) / 5});
        }
        if (release) Input::Release(finger);
        Step(1, 0.02);
    }
    // How far the contents are scrolled: 0 at the top, positive further down, negative when pulled
    // below the top edge.
    float Top() const { return content.WorldCorners()[1].y - 1920; }
};

TEST_F(ScrollViewTest, ItsPositionIsOneAtTheTopAndCodeMovesItNow) {
    EXPECT_EQ(view.NormalizedPosition(), glm::vec2(0, 1));
    view.SetVerticalPosition(0);
    // The contents can travel 1600 - 600 = 1000, which is position 0, and half of that is 500.
    EXPECT_EQ(Top(), 1000);
    view.SetVerticalPosition(0.5f);
    EXPECT_EQ(Top(), 500);
    content.SetHeight(300);
    EXPECT_EQ(view.NormalizedPosition(), glm::vec2(0, 0)) << "contents that fit";
}

TEST_F(ScrollViewTest, FollowsTheFingerAndCoasts) {
    std::vector<float> heard;
    const Subscription changed =
        view.ValueChanged.Add([&](const glm::vec2& position) { heard.push_back(position.y); });
    Drag(300);
    const float lifted = Top();
    EXPECT_GT(lifted, 230);
    Step(10, 0.02);
    const float coasted = Top();
    EXPECT_GT(coasted, lifted + 50);
    EXPECT_GT(heard.size(), 10u);
    // Positions fall from 1 at the top towards 0 as the contents move up.
    EXPECT_LT(heard.back(), heard.front());

    Input::Press({200, 1500});
    Step(1, 0.02);
    const float held = Top();
    Step(5, 0.02);
    EXPECT_EQ(Top(), held) << "a finger stops it";
    // Cleared after the contents have come to rest, so any entry from here on would be a report
    // without a movement.
    heard.clear();
    Step(5, 0.02);
    EXPECT_TRUE(heard.empty()) << "nothing moved";
}

TEST_F(ScrollViewTest, PulledBeyondItsEndItSpringsBackUnlessItIsClamped) {
    Drag(-300, false);
    EXPECT_LT(Top(), -30);
    EXPECT_GT(Top(), -250) << "it follows less and less";
    EXPECT_GT(view.NormalizedPosition().y, 1);
    // Takes the finger away without an ordinary lift; the contents must spring back to exactly 0
    // all the same.
    Input::CancelAll();
    Step(60, 0.02);
    EXPECT_EQ(Top(), 0);
    view.movement = ScrollMovement::Clamped;
    Drag(-300, false);
    EXPECT_EQ(Top(), 0);
}

TEST_F(ScrollViewTest, PagesSnap) {
    PageView& pages = *Add<Image>("pages", {0, 800, 500, 400}).Object().Add<PageView>();
    pages.horizontal = true;
    pages.vertical = false;
    pages.content = &Area("content", {0, 0, 0, 400}, &pages.Object());
    for (int i = 0; i < 3; ++i) pages.Append(*Create("page"));
    Step(1, 0.02);
    const auto left = [&] { return pages.content->WorldCorners()[0].x; };
    EXPECT_EQ(left(), 0);
    const int64_t finger = Input::Press({400, 1000});
    Step(1, 0.02);
    Input::Move(finger, {370, 1000});
    Step(1, 0.02);
    Input::Move(finger, {100, 1000});
    // The finger rests for 0.4 s after moving 300 of the page's 500, so the snap to page 1 does
    // not hang on its speed.
    Step(20, 0.02);
    Input::Release(finger);
    Step(60, 0.02);
    EXPECT_EQ(pages.CurrentPage(), 1);
    EXPECT_NEAR(left(), -500, 0.1f);
    // Moves within the call, without a frame in between.
    pages.GoTo(2);
    EXPECT_NEAR(left(), -1000, 0.1f);
}

class VirtualListTest : public ScrollViewTest {
  protected:
    VirtualListTest() {
        const auto row = MakeTemplate("Row");
        row->Add<Rectangle>()->SetSize({400, 100});
        list.templates.emplace_back(row);
    }
    VirtualList& list = *view.Object().Add<VirtualList>();
    int built = 0;
    // Asked anew for each row that is built, so a test may replace it before Init. The template's
    // height stays 100 and can therefore differ from the real one.
    std::function<float(int)> heightOf = [](int) { return 100.0f; };
    const VirtualList::Builder build = [this](VirtualList& from, int index) -> VirtualRow* {
        ++built;
        VirtualRow* const row = from.NewRow("Row");
        row->Object().Get<Rectangle>()->SetHeight(heightOf(index));
        return row;
    };
    // From the top of the view, or no number.
    float PlaceOf(int row) const {
        const VirtualRow* const shown = list.RowAt(row);
        // NAN equals nothing, so a comparison with the place of a row that is not there fails
        // instead of passing by chance.
        return shown ? 1920 - shown->Object().Get<Rectangle>()->WorldCorners()[1].y : NAN;
    }
};

TEST_F(VirtualListTest, MakesObjectsForTheRowsInViewOnlyAndUsesThemAgain) {
    list.Init(10000, build);
    EXPECT_EQ(built, 6);
    EXPECT_EQ(content.Height(), 1000000);
    EXPECT_EQ(PlaceOf(3), 300);
    // A mark on the object of row 0, to be found again after the jump.
    list.RowAt(0)->IsSetUp = true;
    list.GoTo(5000, 50);
    EXPECT_EQ(PlaceOf(5000), 50);
    EXPECT_EQ(list.RowAt(0), nullptr);
    // With row 5000 at 50, the view of 600 cuts rows 4999 and 5005, so seven rows are in sight.
    EXPECT_LE(content.Object().ChildCount(), 7);
    int setUp = 0;
    for (int row = 4999; row < 5006; ++row) setUp += list.RowAt(row) && list.RowAt(row)->IsSetUp;
    // The marked object now serves another row and the list has not cleared the mark, so row code
    // can use it to do its setup once per object.
    EXPECT_EQ(setUp, 1);
    built = 0;
    // One row height as a share of the way, 1000000 - 600. One row leaves the view and one enters,
    // so a single build must do.
    view.SetVerticalPosition(view.NormalizedPosition().y - 100.0f / (1000000 - 600));
    Step();
    EXPECT_EQ(built, 1);
}

TEST_F(VirtualListTest, ARowThatCannotBeMadeLeavesAGap) {
    list.Init(50, [&](VirtualList& from, int index) {
        if (index == 2) throw InvalidOperation("on purpose");
        return build(from, index);
    });
    EXPECT_EQ(list.RowAt(2), nullptr);
    // The missing row takes up no height: rows 0 and 1 fill 200 and row 3 follows directly.
    EXPECT_EQ(PlaceOf(3), 200);
    list.GoTo(30, 0);
    EXPECT_EQ(PlaceOf(30), 0);
}

TEST_F(VirtualListTest, ARowWhoseLayoutFailsLeavesTheListAlive) {
    struct Unmeasurable final : Component, WishesSize {
        // Asked for by FitToContents, so the exception arises while the row is laid out and not in
        // the builder. The row counts as having no height.
        SizeWish Wish(int) override { throw InvalidOperation("on purpose"); }
    };
    list.Init(50, [&](VirtualList& from, int index) {
        VirtualRow* const row = build(from, index);
        if (index != 2) return row;
        row->Object().Add<FitToContents>();
        row->Object().Add<Unmeasurable>();
        return row;
    });
    EXPECT_EQ(PlaceOf(3), 200);
}

TEST_F(VirtualListTest, RowsWhoseTemplateHasNoHeightAreStillAskedFor) {
    list.templates[0]->Get<Rectangle>()->SetHeight(0);
    list.Init(2000, build);
    EXPECT_EQ(PlaceOf(3), 300);
    // With a height of 0 to go by, all 2000 rows would seem to fit into the view. The list has to
    // use the real heights as it builds and stop early.
    EXPECT_LT(built, 100);
}

TEST_F(VirtualListTest, ARowPastTheEndIsTheLastOne) {
    list.Init(5, build);
    // The largest int, so adding to the index before limiting it would overflow.
    list.GoTo(2147483647, 0);
    EXPECT_NE(list.RowAt(4), nullptr);
    list.SetCount(50, true);
    list.GoTo(2147483647, 0);
    // The last of 50 rows cannot come up to the top: its bottom meets the bottom of the view, at
    // 600 - 100 = 500.
    EXPECT_NEAR(PlaceOf(49), 500, 0.1f);
}

TEST_F(VirtualListTest, RowsOfUnknownHeightDoNotMoveTheOthers) {
    heightOf = [](int row) { return row % 2 ? 160.0f : 60.0f; };
    list.Init(200, build);
    list.GoTo(100, 0);
    EXPECT_NEAR(PlaceOf(100), 0, 0.1f);
    const float before = PlaceOf(101);
    view.ShiftContent({0, -40});
    Step();
    EXPECT_NEAR(PlaceOf(101), before + 40, 0.1f);
    // Row 100 is now at 40 and row 99 turns out to be 160 high, not the template's 100, so it
    // begins at 40 - 160 = -120. The difference has to go upwards, or the rows being read would
    // jump.
    EXPECT_NEAR(PlaceOf(99), -120, 0.1f);

    list.RowAt(99)->Object().Get<Rectangle>()->SetHeight(300);
    list.RowSizeChanged(99);
    EXPECT_NEAR(PlaceOf(101), before + 40, 0.1f);
    built = 0;
    list.Refresh(100);
    list.Refresh(3);
    // Row 100 is in view and built again; row 3 is not and costs nothing.
    EXPECT_EQ(built, 1);
}

TEST_F(VirtualListTest, ATalkBeginsAtTheBottomAndNewRowsLeaveWhatIsReadInPlace) {
    list.fromBottom = true;
    list.Init(2, build);
    // Row 0 lies at the bottom, 600 - 100 = 500, and later rows go on top of it. GoTo counts its
    // distance from the bottom here too.
    EXPECT_EQ(PlaceOf(0), 500);
    EXPECT_EQ(PlaceOf(1), 400);
    EXPECT_EQ(view.NormalizedPosition().y, 0);
    list.SetCount(40, true);
    EXPECT_EQ(PlaceOf(0), 500);
    list.GoTo(20, 0);
    EXPECT_EQ(PlaceOf(20), 500);
    // Taken before the count changes and put back after the rows are refreshed. With one more row
    // at the bottom, the same position shows index 21 where 20 was.
    const glm::vec2 position = list.ContentPosition();
    list.SetCount(41, true);
    list.RefreshAll();
    list.SetContentPosition(position);
    EXPECT_EQ(PlaceOf(21), 500) << "which row 20 is now";
}

TEST_F(VirtualListTest, AGridHasCellsSideBySide) {
    list.columns = 3;
    list.gap = {20, 10};
    list.padding = {10, 10, 30, 0};
    heightOf = [](int row) { return row == 1 ? 150.0f : 100.0f; };
    list.Init(7, build);
    const auto corner = [&](int row) {
        const glm::vec3 at = list.RowAt(row)->Object().Get<Rectangle>()->WorldCorners()[1];
        return glm::vec2(std::round(at.x), 1920 - at.y);
    };
    EXPECT_EQ(corner(0), glm::vec2(10, 30));
    // The cells share 400 - 20 - 2 * 20 = 340, which is 113.3 each, so the third begins at 10 + 2
    // * 133.3 = 276.7, rounded to 277.
    EXPECT_EQ(corner(2), glm::vec2(277, 30));
    // Below row 1, which is 150 high: 30 + 150 + 10 = 190. Row 6 is below two cells of 100 in its
    // own column, 30 + 2 * 110 = 250, and its column, the longest, sets the height of 350.
    EXPECT_EQ(corner(4), glm::vec2(143, 190)) << "each column by itself";
    EXPECT_EQ(corner(6), glm::vec2(10, 250));
    EXPECT_EQ(content.Height(), 350);
}

}

}
