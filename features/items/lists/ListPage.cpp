/*
 * Wires the sort bar and the ownership toggle of a list page to one refresh. A change of sort
 * direction, a toggle that altered the setting and a dirty exit from the sort and filter edit end
 * in ProcessFilterAndSort, which refills the grid through the subclass's FillGrid. SetUpSheet has
 * to run before that, since the refresh works on _setting.
 */
#include "features/items/lists/ListPage.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ListSheet);

void ListPageBase::SetUpSheet(std::shared_ptr<SortFilterSetting> setting,
                              std::optional<FilterShortcut> shortcut) {
    _setting = std::move(setting);
    _filterShortcut = std::move(shortcut);
    SortFilterBar& bar = *_sheet->sortFilterBar;
    bar.OnClickSortAction = bar.OnClickFilterAction =
        WhileAlive(*this, [this] { Transition(_toSortFilterEdit); });
    bar.OnClickSortDirectionAction = WhileAlive(*this, [this] { ProcessFilterAndSort(true); });
    // Without a shortcut the toggle is hidden, and OnFilterToggleChanged relies on that when it
    // dereferences _filterShortcut.
    _sheet->filterToggle->Object().SetActive(_filterShortcut.has_value());
    _sheet->filterToggle->Changed += Bind<&ListPageBase::OnFilterToggleChanged>(this);
}

void ListPageBase::ShowList(bool playAnimation) {
    // First, since a grid has to be on the screen to know its size.
    ShowPage();
    ProcessFilterAndSort(playAnimation);
}

void ListPageBase::ShowFailure() {
    ShowList(false);
    // Read before the next line clears it: with 0 cards the failure note replaces the empty note,
    // with 12 kept cards neither shows.
    _sheet->failedNote->SetActive(_sheet->emptyNote->IsActive());
    _sheet->emptyNote->SetActive(false);
}

void ListPageBase::ProcessFilterAndSort(bool playAnimation) {
    if (_filterShortcut) _sheet->filterToggle->SetSilently(_filterShortcut->Enable());
    _sheet->sortFilterBar->Apply(_setting);
    _sheet->failedNote->SetActive(false);
    _sheet->emptyNote->SetActive(FillGrid(playAnimation) == 0);
}

void ListPageBase::OnFilterToggleChanged(bool isOn) {
    if (_filterShortcut->Apply(isOn)) ProcessFilterAndSort(true);
}

void ListPageBase::OnSortFilterSettingExitTransitionBegin(bool dirty) {
    if (dirty) ProcessFilterAndSort(true);
}

}
