/*
 * Checks the lists that show large data with few item objects: which entries are bound, where they
 * appear and what is kept when the data is replaced. Items name their objects after their numbers,
 * so a test can look for "n6" on the screen and compare its corner with the place that follows
 * from index and pitch. The fixture registers the item template first, since the grids and the
 * column refer to it by name. Scrolling moves the content directly and then lets a little time
 * pass, in which the list binds again.
 */
#include <gmock/gmock.h>
#include <numeric>

#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Sight.h"
#include "platform/window/Input.h"
#include "tests/ui/UiTest.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"
#include "ui/widgets/lists/ListViewController.h"
#include "ui/widgets/lists/ScrollListExt.h"

namespace Tovanel::UI {

namespace {

// Counts bindings across all items and tests, so it is set to 0 right before a scroll that is to
// be measured.
int s_setUps = 0;

struct NumberItem : ListViewItem<int> {
    void Setup(const int& number) override {
        ListViewItem::Setup(number);
        Object().SetName("n" + std::to_string(number));
        ++s_setUps;
    }
};
struct NumberGrid : GridLayoutListViewController<int, NumberItem> {};
struct SteadyNumberGrid : KeepPositionGridLayoutViewController<int, NumberItem> {};
struct NumberColumn : ListViewController<int, NumberItem> {};
COMPONENT(NumberItem);
COMPONENT(NumberGrid);
COMPONENT(SteadyNumberGrid);
COMPONENT(NumberColumn);

std::vector<int> Numbers(int count, int first = 0) {
    std::vector<int> numbers(size_t(count), 0);
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

class Lists : public UiTest {
  protected:
    Lists() {
        Author("Item", R"({"NumberItem": {}, "style": "well", "size": [100, 100], "at": "UpperLeft"})");
    }

    // Four columns at a pitch of 120 in a viewport of 600, at the upper left of the screen.
    template <class Grid>
    Grid& ShowGrid() {
        // The type's name becomes a key of the template, so one layout serves each kind of grid.
        return *Show(
                    R"({"column": 0, "size": [480, 600], "at": "UpperLeft", "children": [{"template": "kit/Grid", ")" +
                    ShortTypeName(typeid(Grid)) +
                    R"(": {"itemTemplate": "Item", "spacing": [20, 20], "constraintCount": 4}}]})")
                    .template GetBelow<Grid>();
    }
    static void ScrollTo(Rectangle& content, float y) {
        content.SetAnchoredPosition({0, y});
        Fingers::Wait(0.02);
    }
    // From the upper left corner of the screen.
    static glm::vec2 CornerOf(std::string_view item) {
        // The wait gives a card time to come in before its place is read.
        const Rectangle& area = *Fingers::WaitFor(item, 0.3).Get<Rectangle>();
        return {area.WorldCorners()[1].x, 1920 - area.WorldCorners()[1].y};
    }
};

TEST_F(Lists, AGridBindsOnlyTheLinesThatComeIntoReach) {
    NumberGrid& grid = ShowGrid<NumberGrid>();
    grid.SetData(Numbers(2000));
    // Twelve lines of four. Five lines fill the viewport, and the others wait above and below it.
    EXPECT_EQ(grid.InstanceCount(), 48);
    EXPECT_FALSE(grid.GetItemInstance(7)->Object().IsActive()) << "two lines wait above the first";
    EXPECT_EQ(grid.GetItemInstance(48), nullptr);
    EXPECT_EQ(CornerOf("n6"), glm::vec2(240, 120));

    s_setUps = 0;
    ScrollTo(grid.Content(), 120);
    EXPECT_EQ(s_setUps, 4);
    // Instances 0 to 7 are the two lines above the view, so instance 47 held entry 47 - 8 = 39.
    // One line further on it holds 43.
    EXPECT_EQ(grid.GetItemInstance(47)->Data(), 43);
    ScrollTo(grid.Content(), 12000);
    EXPECT_EQ(s_setUps, 4 + 48) << "a jump binds each once";
    ScrollTo(grid.Content(), 11640);
    // 11640 / 120 = 97 lines are passed, so entry 388 is in the corner and 389 is next to it.
    EXPECT_EQ(CornerOf("n389"), glm::vec2(120, 0));

    grid.SetData(Numbers(0));
    EXPECT_EQ(grid.ContentSize().y, 0);
    EXPECT_EQ(grid.Content().Object().GetBelow<NumberItem>(), nullptr);
    grid.SetData(Numbers(60'000), 5);
    EXPECT_EQ(grid.DataCount(), 50'000);
    EXPECT_EQ(grid.InstanceCount(), 60);
    EXPECT_EQ(CornerOf("n6"), glm::vec2(120, 120));
}

TEST_F(Lists, AGridThatWasScrolledFarShowsTheFewEntriesThatAreLeft) {
    NumberGrid& grid = ShowGrid<NumberGrid>();
    grid.SetData(Numbers(2000));
    ScrollTo(grid.Content(), 12000);
    grid.SetData(Numbers(3));
    // Three entries fill one line, so the old offset of 12000 lies far beyond the end and must not
    // be kept.
    EXPECT_EQ(CornerOf("n0"), glm::vec2(0, 0));
}

TEST_F(Lists, AGridFadesBetweenItsEntriesAndTheLastOnesGivenStay) {
    NumberGrid& grid = ShowGrid<NumberGrid>();
    grid.SetData(Numbers(3), {}, true);
    EXPECT_EQ(grid.DataCount(), 3) << "nothing to fade out";
    Settle();
    grid.SetData(Numbers(4), {}, true);
    // The old entries stay until they have faded out. Giving new ones during the fade puts the
    // waiting four in place and lets the five wait.
    EXPECT_EQ(grid.DataCount(), 3);
    grid.SetData(Numbers(5), {}, true);
    EXPECT_EQ(grid.DataCount(), 4);
    // Without a fade this applies over the waiting five, which must not come in later and replace
    // it.
    grid.SetData(Numbers(6));
    Settle();
    EXPECT_EQ(grid.DataCount(), 6);
    EXPECT_EQ(grid.Object().Get<CanvasGroup>()->Alpha(), 1);
}

TEST_F(Lists, TheFirstCardsComeInOneAfterAnotherAndThoseThatReplaceThemDoNotBlink) {
    NumberGrid& grid = ShowGrid<NumberGrid>();
    grid.SetData(Numbers(40));
    Fingers::WaitFor("n0", 0.1);
    EXPECT_FALSE(Fingers::Shows("n19"));
    Fingers::WaitFor("n19", 0.35);
    grid.SetData(Numbers(40, 100));
    EXPECT_TRUE(Fingers::Shows("n100"));

    // Emptying the grid between fills cuts entrances short. Inactive cards are searched too, since
    // one left transparent would be used again later.
    grid.SetData(Numbers(0));
    grid.SetData(Numbers(40));
    grid.SetData(Numbers(0));
    grid.SetData(Numbers(40));
    Fingers::Wait(0.45);
    for (const CanvasGroup* group : grid.Object().GetAllBelow<CanvasGroup>(Inactive::Include))
        EXPECT_EQ(group->Alpha(), 1) << "an entrance that was cut short left " << group->Object().Name();
}

TEST_F(Lists, ASteadyGridStaysAsFarAlongAndTheWheelMovesIt) {
    SteadyNumberGrid& grid = ShowGrid<SteadyNumberGrid>();
    grid.SetData(Numbers(400));
    EXPECT_EQ(grid.ScrollPosition(), 0);
    Input::Turn(3, {200, 1700});
    Fingers::Wait(0.02);
    EXPECT_EQ(grid.ScrollPosition(), 0) << "not beyond its start";
    Input::Turn(-3, {200, 1700});
    Fingers::Wait(0.02);
    EXPECT_EQ(CornerOf("n16"), glm::vec2(0, 0));
    grid.SetData(Numbers(400, 1000));
    // The entry with the same index, 16, has to be in the same place after the change.
    EXPECT_NEAR(CornerOf("n1016").y, 0, 0.1);
}

TEST_F(Lists, CellsOfNoSizeShowNothing) {
    NumberGrid& grid = ShowGrid<NumberGrid>();
    // Neither a pitch of 0 nor 0 columns may upset the count of lines. Both counts must be 0 for
    // the sum to be.
    grid.cellSize = grid.spacing = {0, 0};
    grid.constraintCount = 0;
    grid.SetData(Numbers(9));
    EXPECT_EQ(grid.InstanceCount() + grid.MaxConstraintCount(), 0);
}

TEST_F(Lists, AColumnHasTheRightEntriesWhereverItIsScrolledTo) {
    auto& list = *Show(R"({"template": "kit/Grid", "size": [480, 600], "at": "UpperLeft",
                           "NumberColumn": {"itemTemplate": "Item"}})")
                      .Get<NumberColumn>();
    const auto numbers = std::make_shared<std::vector<int>>(Numbers(60'000));
    list.SetData(numbers);
    // The list shares the vector with its caller and shortens that very vector.
    EXPECT_EQ(numbers->size(), 50'000u);
    EXPECT_EQ(list.InstanceCount(), 10);
    // Small steps, steps back and far jumps. Rows are 100 high, so six of them fill the viewport
    // from the entry scrolled to.
    for (const int first : {0, 3, 2, 900, 911, 40, 0}) {
        s_setUps = 0;
        ScrollTo(list.Content(), float(first) * 100);
        EXPECT_LE(s_setUps, 12);
        for (int row = 0; row < 6; ++row)
            EXPECT_EQ(CornerOf("n" + std::to_string(first + row)).y, row * 100) << first;
    }
}

TEST_F(Lists, AWindowWhoseContentsFitAgainShowsAllOfThem) {
    Show(R"({"template": "kit/Window", "into": {"Body": [{
        "template": "kit/Scroll", "grow": 0, "height": 0, "ScrollAdjuster": {"window": "#"}, "into": {"Content": [
            {"name": "Above", "style": "well", "height": 900}, {"name": "Below", "style": "well", "height": 900}]}
    }]}})");
    Fingers::Wait(0.1);
    Fingers::TurnWheel(-10);
    SceneObject& below = Fingers::WaitFor("Below");
    // How far the upper end of the contents is scrolled out above the viewport.
    const auto hidden = [] { return CornerOf("Viewport").y - CornerOf("Above").y; };
    EXPECT_GT(hidden(), 100);
    // Axis 1 is the height. The contents shrink from 1800 to 1200 while scrolled, and the offset
    // must go with them.
    below.Get<LayoutElement>()->SetFixed(1, 300);
    Fingers::Wait(0.3);
    EXPECT_LE(hidden(), 0);
}

TEST_F(Lists, AListOfRowsThatFitTheirTextKeepsItsPlaceWhenItIsFilledAgain) {
    Author("Row", R"({"style": "body", "text": "a", "height": "fit"})");
    auto& list = *Show(R"({"template": "kit/List", "VirtualList": {"templates": ["Row"], "gap": [0, 0]}})")
                      .Get<VirtualList>();
    const auto build = [](VirtualList& of, int) { return of.NewRow(0); };
    ScrollListExt::Initialize(list, 2000, build);
    ASSERT_TRUE(list.RowAt(0));
    // Filling the list again with more rows must leave this offset as it is.
    list.SetContentPosition({0, 500});
    ScrollListExt::Initialize(list, 3000, build);
    EXPECT_EQ(list.RowCount(), 3000);
    EXPECT_EQ(list.ContentPosition().y, 500);
}

}

}
