#include "ui/cards/sorting/SortFilterBar.h"

#include "platform/scene/ComponentFields.h"
#include "ui/widgets/UiText.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(SortFilterBar);

namespace {

constexpr int32_t FilteredText = 10010, UnfilteredText = 10020;

}

void SortFilterBar::OnCreated() {
    Wire(_sortButton, Bind<&SortFilterBar::OnButtonSort>(this));
    Wire(_directionButton, Bind<&SortFilterBar::OnButtonSortDirection>(this));
    Wire(_filterButton, Bind<&SortFilterBar::OnButtonFilter>(this));
}

void SortFilterBar::Apply(std::shared_ptr<SortFilterSetting> setting) {
    _setting = std::move(setting);
    const bool isFiltered = Need(_setting).Filter.IsActive();
    _textFilter->SetText(
        UiText::Format(UiTextType::UiSortFilterText, isFiltered ? FilteredText : UnfilteredText));
    Need(_filterButton->Object().Get<StateLook>()).TakeLookOf(isFiltered ? *_filteredLook : *_unfilteredLook);

    const SortItem* const chosen = _setting->Sort2.Find(_setting->Sort2.Value().id);
    _textSort->SetText(chosen ? SortFilter::DisplayText(chosen->Name) : "");
    FlipSortDirectionMark(_setting->Sort2.Value().Reverse);
}

void SortFilterBar::SetFilterOperationEnabled(bool enabled) { _filterButton->Object().SetActive(enabled); }

void SortFilterBar::FlipSortDirectionMark(bool reverseSortDir) {
    _sortDirectionMark->SetLocalScale({1, reverseSortDir ? 1 : -1, 1});
}

void SortFilterBar::OnButtonSort() {
    if (!_setting) return;
    _setting->EditType = EditType::Sort;
    OnClickSortAction();
}

void SortFilterBar::OnButtonFilter() {
    if (!_setting) return;
    _setting->EditType = EditType::Filter;
    OnClickFilterAction();
}

void SortFilterBar::OnButtonSortDirection() {
    if (!_setting) return;
    const SortValue turned{_setting->Sort2.Value().id, !_setting->Sort2.Value().Reverse};
    _setting->Sort2.Set(turned);
    SortFilter::Save(*_setting);
    FlipSortDirectionMark(turned.Reverse);
    OnClickSortDirectionAction();
}

}
