#pragma once

#include "platform/text/TextElement.h"
#include "ui/cards/sorting/SortFilter.h"
#include "ui/widgets/StateLook.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// A list screen has these two, and the door
//     {"window": "ui/common/SortFilter", "in": "SortFilterSettingEditTransition", "blocker": false}
struct ISortFilterSettingProperty {
    virtual std::shared_ptr<SortFilterSetting> GetSortFilterSetting() = 0;
};
// What opens behind that edge.
struct ISortFilterSettingSet {
    virtual void SetSortFilterSetting(std::shared_ptr<SortFilterSetting> src) = 0;
};
struct ISortFilterSettingExitTransitionBeginHandler {
    // `dirty`: the list has to be filtered and sorted again.
    virtual void OnSortFilterSettingExitTransitionBegin(bool dirty) = 0;
};

struct ISortFilterSettingExitTransitionEndHandler {
    virtual void OnSortFilterSettingExitTransitionEnd(bool dirty) = 0;
};

// Shows how a list is sorted and filtered: ui/common/SortFilterBar.
class SortFilterBar final : public Component {
  public:
    void Apply(std::shared_ptr<SortFilterSetting> setting);
    void SetFilterOperationEnabled(bool enabled);

    // The setting's EditType is set by then: the screen only has to go through its door.
    Delegate<void()> OnClickSortAction, OnClickFilterAction;
    // The direction is turned and saved: the screen sorts again.
    Delegate<void()> OnClickSortDirectionAction;

    void OnCreated() override;

    FIELDS(_sortButton, _directionButton, _filterButton, _sortDirectionMark, _textSort, _textFilter,
           _filteredLook, _unfilteredLook);

  private:
    void OnButtonSort();
    void OnButtonSortDirection();
    void OnButtonFilter();
    void FlipSortDirectionMark(bool reverseSortDir);

    Ref<UIButton> _sortButton, _directionButton, _filterButton;
    Ref<SceneObject> _sortDirectionMark;
    Ref<TextElement> _textSort, _textFilter;
    Ref<StateLook> _filteredLook, _unfilteredLook;
    std::shared_ptr<SortFilterSetting> _setting;
};

}
