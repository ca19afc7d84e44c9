/*
 * Shows a long grid with few items: only enough instances for the viewport and some lines around
 * it exist, and they are moved to other data while the list scrolls. Arrange makes the instances,
 * sizes the content by the data and sets the scroll position, which ends in RebuildLayout. From
 * then on UpdateItems follows the scrolling. Instance i stands for data index _currentRecycledLine
 * * PerLine() + i, and the code that moves instances has to keep that order.
 */
#include "ui/widgets/lists/GridLayoutListViewController.h"

#include <cmath>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Slider.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/lists/Entrance.h"

namespace Tovanel::UI {

namespace {

// 7 by 3 gives 3. The divisor must be above 0.
int32_t DivideUp(int32_t count, int32_t by) { return (count + by - 1) / by; }

// A list in a row or column has its size only when that has been laid out.
void SettleSize(SceneObject& list) {
    SceneObject* top = nullptr;
    // Goes on to the outermost group, because an inner one gets its own size from those around it.
    for (SceneObject* above = list.Parent(); above; above = above->Parent())
        if (above->Get<LayoutGroup>()) top = above;
    if (top) LayoutNow(*top);
}

}

void GridLayoutListViewBase::OnCreated() {
    Animation();
    ScrollRect().ValueChanged += Bind<&GridLayoutListViewBase::UpdateItems>(this);
}

// Made on first use, so it may be called before OnCreated.
UIAnimation& GridLayoutListViewBase::Animation() {
    if (_uiAnimation) return *_uiAnimation;
    SceneObject& object = ScrollRect().Object();
    if (!object.Get<CanvasGroup>()) object.Add<CanvasGroup>();
    _uiAnimation = object.Add<UIAnimation>();
    _uiAnimation->TouchBlockDuringPlaying = true;
    if (const UIPreloadResources* const resources = UIPreloadResources::Get())
        _uiAnimation->preset = resources->DefaultGridLayoutListViewAnimation;
    return *_uiAnimation;
}

void GridLayoutListViewBase::Show(float delay, Delegate<void()> onComplete) {
    if (Animation().IsPlaying()) Animation().Stop(true);
    Animation().Play("Show", PlayMode::Play, delay, std::move(onComplete));
}

void GridLayoutListViewBase::Hide(float delay, Delegate<void()> onComplete) {
    if (Animation().IsPlaying()) Animation().Stop(true);
    Animation().Play("Hide", PlayMode::Play, delay, std::move(onComplete));
}

void GridLayoutListViewBase::ChangeData(Delegate<void()> bind, bool playAnimation) {
    // Entries that still wait for the end of a fade would come after these.
    if (_uiAnimation && _uiAnimation->IsPlaying() && (playAnimation || _uiAnimation->State() == "Hide"))
        _uiAnimation->Stop(true);
    const auto bindAndEnter = [this, bind] {
        bind();
        // The first RecycleLine lines lie before the viewport and are skipped. With 1 such line, 3
        // items per line and 4 lines in view, these are the instances 3 to 14.
        std::vector<SceneObject*> inView;
        for (int32_t i = RecycleLine * PerLine(); i < (RecycleLine + _viewportLineCount) * PerLine(); ++i) {
            ListViewItemBase* const item = InstanceAt(i);
            if (item && item->Object().IsActiveInHierarchy()) inView.push_back(&item->Object());
        }
        ComeInTurn(inView);
    };
    // Entries that only replace others must not blink.
    if (!playAnimation) return DataCount() > 0 ? bind() : bindAndEnter();
    const auto bindAndShow = [this, bindAndEnter] {
        bindAndEnter();
        Animation().Show();
    };
    // Old entries fade out first and are replaced only at the end of that fade; an empty list has
    // nothing to fade out.
    if (DataCount() > 0) {
        Animation().Hide(WhileAlive(*this, bindAndShow));
    } else {
        bindAndShow();
    }
}

void GridLayoutListViewBase::WarnOfTooMany() {
    Log::Warning(Format("This listview only support for {0} items", MaxItemNum));
}

void GridLayoutListViewBase::Arrange(std::optional<int32_t> newConstraintCount, float scrollPosition) {
    // An absent count compares as not greater than 0, so the present one stays.
    if (newConstraintCount > 0) constraintCount = *newConstraintCount;
    if (!(CellSizeIncludedSpacing() > 0)) return;
    if (_itemInstances.empty()) SettleSize(ScrollRect().Object());
    // The order matters: the scroll position rebuilds the layout, which needs the instances and
    // reads the content's size.
    InitializeItemInstances();
    SetContentSize();
    SetScrollPosition(scrollPosition);
}

int32_t GridLayoutListViewBase::LinesIn(float length) const {
    // Limited before the conversion, as a float outside the range of the integer has no defined
    // result. Rounds upwards, also below zero: at 100 per line, 250 gives 3 and -250 gives -2.
    return int32_t(std::ceil(std::clamp(length / CellSizeIncludedSpacing(), -1e6f, 1e6f)));
}

void GridLayoutListViewBase::InitializeItemInstances() {
    // Only adds to what is there. With 5 lines in view, 1 additional and 1 recycled at both ends,
    // 8 lines are needed, or 24 instances at 3 per line.
    const int32_t lines =
        LinesIn(ViewportRect().Size()[Axis()]) + AdditionalViewportLineCount + 2 * RecycleLine;
    while (InstanceCount() < lines * PerLine()) {
        ListViewItemBase& item = Need(MakeItem());
        Rectangle& area = Need(item.Rect());
        // What would fill its parent fills its cell.
        const glm::bvec2 fills = glm::notEqual(area.AnchorMin(), area.AnchorMax());
        // Placed from the top left corner, from which ItemPosition measures. Whether the item
        // stretches had to be read before this.
        area.SetAnchors({0, 1}, {0, 1});
        area.SetSizeDelta(glm::mix(area.SizeDelta(), cellSize, fills));
        item.Hide();
        _itemInstances.emplace_back(item);
    }
}

void GridLayoutListViewBase::InitializePreCalculateValue() {
    // Counts instances, not data. 24 of them in 3 fixed columns give 3 by 8 cells.
    const int32_t count = InstanceCount(), lines = DivideUp(count, PerLine());
    const bool byColumns = constraint == Constraint::FixedColumnCount;
    const int32_t x = byColumns ? PerLine() : lines, y = byColumns ? lines : PerLine();
    _cellsPerMainAxis = Vertical() ? x : y;
    _actualCellCountX = std::min(x, Vertical() ? count : DivideUp(count, _cellsPerMainAxis));
    _actualCellCountY = std::min(y, Vertical() ? DivideUp(count, _cellsPerMainAxis) : count);

    const glm::vec2 required =
        (cellSize + spacing) * glm::vec2(_actualCellCountX, _actualCellCountY) - spacing;
    const glm::vec2 before{padding.left, padding.top}, behind{padding.right, padding.bottom};
    // The alignment runs through a grid of three by three: 4 is column 1 and row 1, which gives
    // half of the free space on both axes.
    const glm::vec2 share = glm::vec2(int(childAlignment) % 3, int(childAlignment) / 3) * 0.5f;
    _startOffset = (ContentSize() - required - before - behind) * share + before;
}

glm::vec2 GridLayoutListViewBase::ItemPosition(int32_t dataIndex) const {
    int32_t column = dataIndex % _cellsPerMainAxis, row = dataIndex / _cellsPerMainAxis;
    if (!Vertical()) std::swap(column, row);
    // An odd corner counts columns from the right, and one from 2 on counts rows from the bottom.
    if (int(startCorner) % 2) column = _actualCellCountX - 1 - column;
    if (int(startCorner) / 2) row = _actualCellCountY - 1 - row;
    const glm::vec2 inset = _startOffset + (cellSize + spacing) * glm::vec2(column, row);
    const glm::vec2 pivot = Need(itemTemplate->Rect()).Pivot();
    // Heights are negative below the top. With cells of 100, a spacing of 10, 3 per line, no
    // offset and the pivot in the middle, index 4 is column 1 and row 1, inset 110, and stands at
    // 160, -160.
    return {inset.x + pivot.x * cellSize.x, -inset.y - (1 - pivot.y) * cellSize.y};
}

void GridLayoutListViewBase::SetContentSize() {
    // Sized for the data and not for the instances, so the scroll range is that of the full list:
    // 7 entries at 3 per line take 3 lines.
    const float length = CellSizeIncludedSpacing() * float(DivideUp(DataCount(), PerLine()));
    if (Horizontal()) {
        Content().SetWidth(length + padding.right);
    } else {
        Content().SetHeight(length + padding.bottom);
    }
}

bool GridLayoutListViewBase::IsReversed() const {
    const ScrollBar* const bar = (Horizontal() ? ScrollRect().horizontalBar : ScrollRect().verticalBar).Get();
    return bar &&
           bar->Direction() == (Horizontal() ? SlideDirection::RightToLeft : SlideDirection::BottomToTop);
}

float GridLayoutListViewBase::ScrollPosition() const {
    if (!Horizontal() && !Vertical()) return 0;
    const float position = ScrollRect().NormalizedPosition()[Axis()];
    return IsReversed() ? 1 - position : position;
}

void GridLayoutListViewBase::SetScrollPosition(float position) {
    // Written so that a value that is not a number also becomes 0.
    position = position > 0 ? std::min(position, 1.0f) : 0;
    if (IsReversed()) position = 1 - position;
    if (Horizontal()) {
        ScrollRect().SetHorizontalPosition(position);
    } else if (Vertical()) {
        ScrollRect().SetVerticalPosition(position);
    }
    RebuildLayout();
}

float GridLayoutListViewBase::ContentAnchoredPosition() const {
    // Falls on both axes as the list is scrolled on; the vertical one is turned round for that.
    return Horizontal() ? Content().AnchoredPosition().x : -Content().AnchoredPosition().y;
}

int32_t GridLayoutListViewBase::MaxConstraintCount() const {
    const int across = 1 - Axis();
    const float pitch = (cellSize + spacing)[across];
    // Whole cells that fit across: 350 at 100 each gives 3. Without a positive pitch it is 0.
    return pitch > 0 ? int32_t(std::min(ViewportRect().Size()[across] / pitch, 1e6f)) : 0;
}

ListViewItemBase* GridLayoutListViewBase::InstanceAt(int32_t index) const {
    return index >= 0 && index < InstanceCount() ? _itemInstances[size_t(index)].Get() : nullptr;
}

int32_t GridLayoutListViewBase::FirstLine() const {
    return std::abs(LinesIn(ContentAnchoredPosition() - ViewportAnchoredPosition())) - RecycleLine;
}

void GridLayoutListViewBase::RebuildLayout() {
    if (_itemInstances.empty() || !(CellSizeIncludedSpacing() > 0)) return;
    _viewportLineCount = LinesIn(ViewportRect().Size()[Axis()]);
    // Must come before the refresh, because ItemPosition reads the values that are worked out
    // here.
    InitializePreCalculateValue();
    RefreshAll(FirstLine());
}

void GridLayoutListViewBase::RefreshAll(int32_t firstLine) {
    _currentRecycledLine = firstLine;
    for (int32_t i = 0; i < InstanceCount(); ++i)
        Refresh(*_itemInstances[size_t(i)], firstLine * PerLine() + i);
}

void GridLayoutListViewBase::UpdateItems(const glm::vec2& scroll) {
    if (DataCount() == 0 || _itemInstances.empty() || !(CellSizeIncludedSpacing() > 0)) return;
    const int32_t line = FirstLine();
    // After a long jump hardly an instance would keep its data, so they are refreshed in place
    // instead of being moved one by one.
    if (std::abs(line - _currentRecycledLine) > _viewportLineCount) return RefreshAll(line);
    // Pulled beyond an end; what rounding leaves at the very end is not.
    if (scroll[Axis()] < -1e-4f || scroll[Axis()] > 1 + 1e-4f) return;

    const int32_t from = std::exchange(_currentRecycledLine, line) * PerLine(), to = line * PerLine();
    for (int32_t index = from; index < to; ++index) {
        _itemInstances.push_back(_itemInstances.front());
        _itemInstances.pop_front();
        Refresh(*_itemInstances.back(), index + InstanceCount());
    }
    // Runs downwards, since each one is put at the front and the lowest index has to end up first.
    for (int32_t index = from - 1; index >= to; --index) {
        _itemInstances.push_front(_itemInstances.back());
        _itemInstances.pop_back();
        Refresh(*_itemInstances.front(), index);
    }
}

}
