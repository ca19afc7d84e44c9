#pragma once

#include "features/social/characters/CharacterListWindow.h"
#include "features/social/characters/KnownCharacters.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/cards/sorting/SortFilterBar.h"

namespace Tovanel::UI {

// A window whose players are sorted and filtered as the player last chose: ui/social/parts/Browser.
class CharacterBrowser : public CharacterListWindow,
                         public ISortFilterSettingProperty,
                         public ISortFilterSettingExitTransitionBeginHandler {
  public:
    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() final { return _setting; }
    void OnSortFilterSettingExitTransitionBegin(bool dirty) final;

    void OnCreated() override;

    FIELDS_AFTER(CharacterListWindow, AS(_toSortFilterEdit, "toSortFilter"),
                 AS(_barSortFilter, "sortFilterBar"), AS(_toggleFilterFriend, "filterFriend"),
                 AS(_toggleFilterEncounter, "filterEncounter"), AS(_toggleFilterArea, "filterArea"),
                 AS(_goZeroContentsText, "zeroContents"), AS(_goHiddenContentsText, "hiddenContents"),
                 _notLoaded);

  protected:
    // Under this name the choices are kept.
    explicit CharacterBrowser(const char* settingName) : _settingName(settingName) {}

    // Looks for all but these, and ends when the window can stand. Who is found later is shown then.
    Routine<> Find(std::vector<int64_t> omit);
    // Strikes out whom the window does not take. False where that can't be known.
    virtual Routine<bool> Admit(CharacterList& found);
    // Filters and sorts _fullModel, and shows what is left.
    void Prepare();
    virtual void ShowList() = 0;

    CharacterList _fullModel, _filteredModel;

  private:
    void WireShortcut(Toggle& toggle, int32_t tag);
    Routine<> FindAll(std::vector<int64_t> omit);
    Routine<> ShowFound();

    UITransitionDestination _toSortFilterEdit;
    Ref<SortFilterBar> _barSortFilter;
    Ref<Toggle> _toggleFilterFriend, _toggleFilterEncounter, _toggleFilterArea;
    Ref<SceneObject> _goZeroContentsText, _goHiddenContentsText, _notLoaded;

    const char* _settingName;
    std::shared_ptr<SortFilterSetting> _setting;
    KnownCharacters _known;
    // Whether the list is all that there is.
    bool _isWhole = false;
    bool _isSearching = false;
    // Early: of those who are known while others are still being asked for.
    RoutineSlot _finding, _early;
};

}
