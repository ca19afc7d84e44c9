#pragma once

#include <deque>

#include "platform/scene/Asset.h"
#include "platform/ui/controls/ScrollView.h"
#include "ui/widgets/lists/ListViewItem.h"

namespace Tovanel::UI {

// All of a list in one direction that does not depend on what it shows.
class ListViewControllerBase : public Component {
  public:
    static constexpr size_t MaxItemNum = 50'000;

    Asset<ListViewItemBase> itemTemplate;
    FIELDS(itemTemplate);

    int32_t InstanceCount() const { return int32_t(_itemInstances.size()); }
    ScrollView& ScrollRect() const { return Need(Object().Get<ScrollView>()); }
    Rectangle& Content() const { return *ScrollRect().content; }
    void SetContent(Rectangle& content) { ScrollRect().content = content; }
    bool Horizontal() const { return ScrollRect().horizontal; }
    bool Vertical() const { return ScrollRect().vertical; }

    // In the direction of scrolling.
    float ItemSize() const { return Need(itemTemplate->Rect()).Size()[Axis()]; }
    float ViewportSize() const { return Need(ScrollRect().Viewport()).Size()[Axis()]; }
    float ContentSize() const { return Content().Size()[Axis()]; }
    float AnchoredPosition() const;

    // Without a template, or in a view that scrolls both ways, it destroys its object and throws.
    void OnCreated() override;
    void OnUpdate() override { UpdateItems(); }

  protected:
    // For entries that have been stored.
    void Arrange();
    virtual void ComputeContentSize();
    virtual void InitInstanceListItem();
    virtual void UpdateItems();

  private:
    virtual int32_t DataCount() const = 0;
    virtual void Setup(ListViewItemBase& item, int32_t index) = 0;

    int Axis() const { return Horizontal() ? 0 : 1; }
    void Put(ListViewItemBase& item, int32_t index);

    // The first shows the entry _currentItemNo.
    std::deque<Ref<ListViewItemBase>> _itemInstances;
    int32_t _itemInstanceCount = 0;
    int32_t _currentItemNo = 0;
};

// Entries of one size in a row or a column, in the scroll view beside it. Nothing uses it yet.
template <class T, std::derived_from<ListViewItem<T>> Item>
class ListViewController : public ListViewControllerBase {
  public:
    // It keeps this very list, and cuts one that is too long. The content stays where it is.
    virtual void SetData(std::shared_ptr<std::vector<T>> data) {
        _data = std::move(data);
        if (Need(_data).size() > MaxItemNum) _data->erase(_data->begin() + MaxItemNum, _data->end());
        Arrange();
    }

  private:
    int32_t DataCount() const final { return _data ? int32_t(_data->size()) : 0; }
    void Setup(ListViewItemBase& item, int32_t index) final {
        dynamic_cast<Item&>(item).Setup((*_data)[size_t(index)]);
    }

    std::shared_ptr<std::vector<T>> _data;
};

}
