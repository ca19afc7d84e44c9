#pragma once

#include "features/social/GroupUtility.h"
#include "features/social/characters/CharacterListWindow.h"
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
                 AS(_goZeroContentsText, "zeroContents"), AS(_goHiddenContentsText, "hiddenContents"));

  protected:
    // Under this name the choices are kept.
    explicit CharacterBrowser(const char* settingName) : _settingName(settingName) {}

    // Filters and sorts _fullModel, and shows what is left.
    void Prepare();
    virtual void ShowList() = 0;

    CharacterList _fullModel, _filteredModel;

  private:
    void WireShortcut(Toggle& toggle, int32_t tag);

    UITransitionDestination _toSortFilterEdit;
    Ref<SortFilterBar> _barSortFilter;
    Ref<Toggle> _toggleFilterFriend, _toggleFilterEncounter, _toggleFilterArea;
    Ref<SceneObject> _goZeroContentsText, _goHiddenContentsText;

    const char* _settingName;
    std::shared_ptr<SortFilterSetting> _setting;
};

}
