/*
 * Runs the search for players and turns what it finds into a filtered, sorted list. Changes of the
 * setting or of the found players lead to Prepare(), which rebuilds the shown list from
 * _fullModel. Find() waits a limited time; a search that takes longer goes on, and its result
 * replaces the early one.
 */
#include "features/social/characters/CharacterBrowser.h"

#include "world/mediators/Asking.h"

namespace Tovanel::UI {

void CharacterBrowser::OnCreated() {
    // Must come before WireShortcut(), which copies this pointer into each toggle's handler.
    _setting = SortFilter::Create(_settingName);
    _barSortFilter->OnClickSortAction = [this] { Transition(_toSortFilterEdit); };
    _barSortFilter->OnClickFilterAction = _barSortFilter->OnClickSortAction;
    _barSortFilter->OnClickSortDirectionAction = Bind<&CharacterBrowser::Prepare>(this);
    WireShortcut(*_toggleFilterFriend, CharacterCatalog::TagFollow);
    WireShortcut(*_toggleFilterEncounter, CharacterCatalog::TagRecommend);
    WireShortcut(*_toggleFilterArea, CharacterCatalog::TagArea);
}

void CharacterBrowser::WireShortcut(Toggle& toggle, int32_t tag) {
    const FilterShortcut shortcut{_setting, CharacterCatalog::TagGroup, tag};
    toggle.Changed += [this, shortcut](bool isOn) {
        if (shortcut.Apply(isOn)) Prepare();
    };
}

void CharacterBrowser::OnSortFilterSettingExitTransitionBegin(bool dirty) {
    if (dirty) Prepare();
}

Routine<> CharacterBrowser::Find(std::vector<int64_t> omit) {
    co_await World::InTime(_finding.Start(*this, FindAll(std::move(omit))));
    if (_finding.Running()) Prepare();
    // Still asking, so those known already are shown for now. Once the asking is over, FindAll()
    // goes on to ShowFound() by itself.
    if (_isSearching) _early.Start(*this, ShowFound());
    _isInitialized = true;
}

Routine<> CharacterBrowser::FindAll(std::vector<int64_t> omit) {
    _isSearching = true;
    co_await _known.Find(std::move(omit));
    _isSearching = false;
    // Otherwise an early ShowFound() still waiting in Admit() could finish last and put the older
    // list over the full one.
    _early.Stop();
    co_await ShowFound();
}

Routine<> CharacterBrowser::ShowFound() {
    CharacterList found = _known.All();
    const bool areAdmitted = co_await Admit(found);
    _isWhole = areAdmitted && _known.IsWhole();
    // Who stands there already may be ticked.
    if (areAdmitted) _fullModel = std::move(found);
    Prepare();
}

Routine<bool> CharacterBrowser::Admit(CharacterList&) { co_return true; }

void CharacterBrowser::Prepare() {
    using namespace CharacterCatalog;
    // Set silently, because Changed leads back here through WireShortcut().
    _toggleFilterFriend->SetSilently(_setting->Filter.Enable(TagGroup, TagFollow));
    _toggleFilterEncounter->SetSilently(_setting->Filter.Enable(TagGroup, TagRecommend));
    _toggleFilterArea->SetSilently(_setting->Filter.Enable(TagGroup, TagArea));

    _filteredModel = _fullModel;
    _setting->Filter.Process(_filteredModel, NewFilterItemFuncs(_setting->Name));
    _setting->Sort2.Process(_filteredModel, CharacterCatalog::SortItemFuncs());
    ShowList();
    _barSortFilter->Apply(_setting);
    // At most one of the three shows. With 5 players found and none passing the filter it is the
    // hidden one; with an empty _fullModel, _isWhole decides between the other two.
    _goZeroContentsText->SetActive(_fullModel.empty() && _isWhole);
    _notLoaded->SetActive(_fullModel.empty() && !_isWhole);
    _goHiddenContentsText->SetActive(_filteredModel.empty() && !_fullModel.empty());
}

}
