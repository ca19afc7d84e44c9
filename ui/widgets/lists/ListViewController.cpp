/*
 * Shows a long list through a small ring of items that are moved and bound again as the content
 * scrolls. Arrange sizes the content for all entries, tops up the ring and binds it from entry 0;
 * each update then carries items from one end of the deque to the other. Both must keep the deque
 * and _currentItemNo in step, since an item's entry follows from its place in the deque.
 */
#include "ui/widgets/lists/ListViewController.h"

#include <cmath>

#include "platform/scene/Template.h"

namespace Tovanel::UI {

void ListViewControllerBase::OnCreated() {
    const char* const error = !itemTemplate ? "Please Set itemTemplate"
                              : Horizontal() && Vertical()
                                  ? "InfitityList is support only one scorll direction"
                                  : nullptr;
    if (!error) return;
    Destroy(&Object());
    throw InvalidOperation(error);
}

// Falls below 0 as the content moves toward its end, in either direction.
float ListViewControllerBase::AnchoredPosition() const {
    return Horizontal() ? Content().AnchoredPosition().x : -Content().AnchoredPosition().y;
}

void ListViewControllerBase::Arrange() {
    ComputeContentSize();
    InitInstanceListItem();
    // The front item has just been bound to entry 0, wherever the content stands; the next update
    // catches up.
    _currentItemNo = 0;
}

void ListViewControllerBase::ComputeContentSize() {
    const float length = ItemSize() * float(DataCount());
    if (Horizontal()) {
        Content().SetWidth(length);
    } else {
        Content().SetHeight(length);
    }
}

void ListViewControllerBase::InitInstanceListItem() {
    if (!(ItemSize() > 0)) return;
    // A viewport of 400 with items of 100 gives 4 * 1.8 = 7.2, so 7 items.
    const auto needed = int32_t(std::clamp(ViewportSize() / ItemSize() * 1.8f, 0.0f, float(MaxItemNum)));
    while (InstanceCount() < needed)
        _itemInstances.emplace_back(Instantiate(itemTemplate, &Content().Object()));
    // After a viewport has shrunk, all that there are still take their turns.
    _itemInstanceCount = InstanceCount();
    for (int32_t index = 0; index < InstanceCount(); ++index) {
        ListViewItemBase& item = *_itemInstances[size_t(index)];
        // Put changes only the scrolling axis, so the other one is cleared here.
        item.Rect()->SetAnchoredPosition({0, 0});
        Put(item, index);
    }
}

void ListViewControllerBase::Put(ListViewItemBase& item, int32_t index) {
    glm::vec2 place = item.Rect()->AnchoredPosition();
    place[Axis()] = (Horizontal() ? 1 : -1) * ItemSize() * float(index);
    item.Rect()->SetAnchoredPosition(place);
    if (index < 0 || index >= DataCount()) return item.Hide();
    Setup(item, index);
    item.Show();
}

void ListViewControllerBase::UpdateItems() {
    if (DataCount() == 0 || _itemInstanceCount == 0 || !(ItemSize() > 0)) return;
    // How many items the content has moved past the first one; up to two stay above the viewport.
    const float passed = std::clamp(-AnchoredPosition() / ItemSize(), -1e6f, 1e6f);
    const auto ahead = [&] { return passed - float(_currentItemNo); };
    // After a jump no item is bound twice.
    if (std::abs(ahead()) > float(_itemInstanceCount + 2))
        _currentItemNo =
            ahead() > 0 ? int32_t(passed) - _itemInstanceCount - 2 : int32_t(passed) + _itemInstanceCount + 1;

    // After a jump each item has to take a turn, as it still shows an old entry. With 7 items and
    // passed going from 0 to 50, the number becomes 41, and seven turns end at 48 with entries 48
    // to 54 bound.
    for (; ahead() > 2; ++_currentItemNo) {
        _itemInstances.push_back(_itemInstances.front());
        _itemInstances.pop_front();
        Put(*_itemInstances.back(), _currentItemNo + _itemInstanceCount);
    }
    // From 0 to 2 neither loop runs, so small moves to and fro bind nothing. Pulled before the
    // start, the number drops below 0 and Put hides the item.
    while (ahead() < 0) {
        _itemInstances.push_front(_itemInstances.back());
        _itemInstances.pop_back();
        Put(*_itemInstances.front(), --_currentItemNo);
    }
}

}
