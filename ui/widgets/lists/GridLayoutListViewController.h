#pragma once

#include <deque>
#include <optional>

#include "platform/scene/Authored.h"
#include "platform/scene/Template.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/controls/ScrollView.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/lists/ListViewItem.h"

namespace Tovanel::UI {

// All of a grid that does not depend on what it shows.
class GridLayoutListViewBase : public Component {
  public:
    ENUM(Constraint, (FixedColumnCount, 0), (FixedRowCount, 1));
    ENUM(Corner, (UpperLeft, 0), (UpperRight, 1), (LowerLeft, 2), (LowerRight, 3));
    static constexpr int32_t MaxItemNum = 50'000, RecycleLine = 2, AdditionalViewportLineCount = 3;

    Asset<ListViewItemBase> itemTemplate;
    glm::vec2 cellSize{100, 100}, spacing{0, 0};
    Platform::Padding padding;
    TextAnchor childAlignment = TextAnchor::UpperLeft;
    // Columns where it scrolls up and down, rows where it scrolls sideways.
    Constraint constraint = Constraint::FixedColumnCount;
    int32_t constraintCount = 2;
    Corner startCorner = Corner::UpperLeft;

    // Each completes what is playing first.
    virtual void Show(float delay = 0, Delegate<void()> onComplete = {});
    virtual void Hide(float delay = 0, Delegate<void()> onComplete = {});
    UIAnimation& Animation();

    virtual int32_t DataCount() const = 0;
    int32_t InstanceCount() const { return int32_t(_itemInstances.size()); }
    // The anchored position that the item of this entry has.
    glm::vec2 ItemPosition(int32_t dataIndex) const;

    // From 0 at the start to 1; a scroll bar says which end is the start.
    float ScrollPosition() const;
    void SetScrollPosition(float position);

    ScrollView& ScrollRect() const { return _scrollRect ? *_scrollRect : Need(Object().Get<ScrollView>()); }
    Rectangle& Content() const { return *ScrollRect().content; }
    void SetContent(Rectangle& content) { ScrollRect().content = content; }
    glm::vec2 ContentSize() const { return Content().Size(); }
    Platform::Rect ViewportRect() const { return Need(ScrollRect().Viewport()).Own(); }
    bool Horizontal() const { return ScrollRect().horizontal; }
    bool Vertical() const { return ScrollRect().vertical; }
    // In the direction of scrolling.
    float CellSizeIncludedSpacing() const { return (cellSize + spacing)[Axis()]; }
    float ContentAnchoredPosition() const;
    float ViewportAnchoredPosition() const {
        return Need(ScrollRect().Viewport()).AnchoredPosition()[Axis()];
    }
    // How many cells fit across.
    int32_t MaxConstraintCount() const;

    void OnCreated() override;

    FIELDS(itemTemplate, cellSize, spacing, padding, childAlignment, constraint, constraintCount, startCorner,
           _scrollRect, _uiAnimation);

  protected:
    // Binds at once, or between fading out what is shown and fading in again.
    void ChangeData(Delegate<void()> bind, bool playAnimation);
    // For entries that have been stored.
    void Arrange(std::optional<int32_t> newConstraintCount, float scrollPosition);
    static void WarnOfTooMany();
    ListViewItemBase* InstanceAt(int32_t index) const;

  private:
    virtual ListViewItemBase* MakeItem() = 0;
    virtual void Refresh(ListViewItemBase& item, int32_t dataIndex) = 0;

    int Axis() const { return Horizontal() ? 0 : 1; }
    int32_t PerLine() const { return std::max(constraintCount, 1); }
    int32_t LinesIn(float length) const;
    int32_t FirstLine() const;
    bool IsReversed() const;
    void InitializeItemInstances();
    void InitializePreCalculateValue();
    void SetContentSize();
    void RebuildLayout();
    void RefreshAll(int32_t firstLine);
    void UpdateItems(const glm::vec2& scroll);

    OptionalRef<ScrollView> _scrollRect;  // else the one beside it
    OptionalRef<UIAnimation> _uiAnimation;

    // In the order of the entries that they show, from the first of the recycled line on.
    std::deque<Ref<ListViewItemBase>> _itemInstances;
    int32_t _currentRecycledLine = 0, _viewportLineCount = 0;
    int32_t _cellsPerMainAxis = 1, _actualCellCountX = 1, _actualCellCountY = 1;
    glm::vec2 _startOffset{};
};

// The entries of a list: shared with their owner, or its own. It may be none.
template <class T>
struct DataList : std::shared_ptr<const std::vector<T>> {
    using std::shared_ptr<const std::vector<T>>::shared_ptr;
    DataList(std::vector<T> entries) : DataList(std::make_shared<std::vector<T>>(std::move(entries))) {}
};

// Shows any number of entries in cells of one size, with items for those in view and a few more. Items stay,
// so a screen wires them once. A screen's list is a class of one line, with COMPONENT(…), on a kit/Grid:
//     class WeaponList : public GridLayoutListViewController<WeaponModel, WeaponItem> {};
template <class T, std::derived_from<ListViewItem<T>> Item>
class GridLayoutListViewController : public GridLayoutListViewBase {
  public:
    // In place of a plain copy of the template.
    Delegate<Item*(const Item& original, SceneObject& parent)> BuildItemFunc;

    virtual void SetData(DataList<T> dataList, std::optional<int32_t> constraintCount = {},
                         bool playAnimation = false) {
        SetDataAt(std::move(dataList), constraintCount, playAnimation, 0);
    }
    int32_t DataCount() const final { return _dataList ? int32_t(_dataList->size()) : 0; }
    // None past the last.
    Item* GetItemInstance(int32_t index) const { return static_cast<Item*>(InstanceAt(index)); }

    void OnRead(AuthoredReader& reader) const {
        if (!dynamic_cast<const Item*>(itemTemplate.Get()))
            reader.Complain("the itemTemplate has no " + ShortTypeName(typeid(Item)) + " at its top");
    }

  protected:
    virtual void SetDataInternal(DataList<T> dataList, std::optional<int32_t> constraintCount,
                                 float scrollPosition) {
        _dataList = std::move(dataList);
        if (!_dataList) return;
        if (DataCount() > MaxItemNum) {
            WarnOfTooMany();
            _dataList = std::vector<T>(_dataList->begin(), _dataList->begin() + MaxItemNum);
        }
        Arrange(constraintCount, scrollPosition);
    }

    virtual Item* BuildItem(const Item& original, SceneObject& parent) {
        return BuildItemFunc ? BuildItemFunc(original, parent) : Instantiate(original, &parent);
    }

    // Called also for places before the first entry and behind the last, which are hidden.
    virtual void UpdateItem(Item& item, int32_t dataIndex) {
        item.Rect()->SetAnchoredPosition(ItemPosition(dataIndex));
        if (dataIndex < 0 || dataIndex >= DataCount()) return item.Hide();
        item.Setup((*_dataList)[size_t(dataIndex)]);
        item.Show();
    }

    void SetDataAt(DataList<T> dataList, std::optional<int32_t> constraintCount, bool playAnimation,
                   float position) {
        ChangeData(WhileAlive(*this, [=, this] { SetDataInternal(dataList, constraintCount, position); }),
                   playAnimation);
    }

  private:
    ListViewItemBase* MakeItem() final {
        return BuildItem(dynamic_cast<const Item&>(*itemTemplate), Content().Object());
    }
    void Refresh(ListViewItemBase& item, int32_t dataIndex) final {
        UpdateItem(static_cast<Item&>(item), dataIndex);
    }

    DataList<T> _dataList;
};

// New entries are shown as far along as the former ones were.
template <class T, class Item>
class KeepPositionGridLayoutViewController : public GridLayoutListViewController<T, Item> {
  public:
    void SetData(DataList<T> dataList, std::optional<int32_t> constraintCount = {},
                 bool playAnimation = false) override {
        this->SetDataAt(std::move(dataList), constraintCount, playAnimation,
                        CorrectScrollPosition(this->ScrollPosition(), &this->ScrollRect()));
    }

    static float CorrectScrollPosition(float scrollPos, const ScrollView* scrollView) {
        return scrollView && scrollView->Viewport()->Height() > scrollView->content->Height() ? 0 : scrollPos;
    }
};

}
