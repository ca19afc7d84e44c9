#pragma once

#include "features/items/lists/ListRules.h"
#include "features/items/lists/PagedContent.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/cards/sorting/SortFilterBar.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

namespace Tovanel::UI {

// The sheet on which a page lists its cards: ui/items/lists/Sheet.
struct ListSheet final : Component {
    Ref<GridLayoutListViewBase> grid;
    Ref<SortFilterBar> sortFilterBar;
    // Whether what is not owned is listed too.
    Ref<Toggle> filterToggle;
    Ref<SceneObject> emptyNote, failedNote;
    FIELDS(grid, sortFilterBar, filterToggle, emptyNote, failedNote);
};

// All of a page of cards that does not depend on their kind.
class ListPageBase : public ContentPage,
                     public ISortFilterSettingProperty,
                     public ISortFilterSettingExitTransitionBeginHandler {
  public:
    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() final { return _setting; }
    void OnSortFilterSettingExitTransitionBegin(bool dirty) final;

    FIELDS_AFTER(ContentPage, _sheet, _toSortFilterEdit);

  protected:
    void SetUpSheet(std::shared_ptr<SortFilterSetting> setting, std::optional<FilterShortcut> shortcut);
    // Shows the page, as ShowFailure does. After a failure it keeps the cards that it had.
    void ShowList(bool playAnimation);
    void ShowFailure();

    Ref<ListSheet> _sheet;
    std::shared_ptr<SortFilterSetting> _setting;

  private:
    // Gives the grid what passes the filter, sorted, and answers how many that are.
    virtual size_t FillGrid(bool playAnimation) = 0;

    void ProcessFilterAndSort(bool playAnimation);
    void OnFilterToggleChanged(bool isOn);

    UITransitionDestination _toSortFilterEdit = "SortFilter";
    std::optional<FilterShortcut> _filterShortcut;
};

// A page that lists models as cards, filtered and sorted as the player has chosen.
template <class Model, class Item>
class ListPage : public ListPageBase {
  public:
    void OnCreated() override {
        _rules = Rules();
        const auto setting = SortFilter::Create(_rules->SettingName);
        SetUpSheet(setting,
                   _rules->OwnershipGroup
                       ? std::optional(FilterShortcut{setting, *_rules->OwnershipGroup, _rules->NotOwnedItem})
                       : std::nullopt);
        Grid().BuildItemFunc = WhileAlive(*this, [this](const Item& original, SceneObject& parent) {
            Item* const item = Instantiate(original, &parent);
            Prepare(*item);
            return item;
        });
    }

  protected:
    virtual ListRules<Model> Rules() const = 0;
    // Once for each of the items with which the grid shows all models in turn.
    virtual void Prepare(Item& item) = 0;

    auto& Grid() const {
        return dynamic_cast<GridLayoutListViewController<std::shared_ptr<Model>, Item>&>(*_sheet->grid);
    }

    Listed<Model> _allModels;

  private:
    size_t FillGrid(bool playAnimation) final {
        const Listed<Model> filteredModels = _rules->Apply(_allModels, *_setting);
        Grid().SetData(filteredModels, {}, playAnimation);
        return filteredModels.size();
    }

    std::optional<ListRules<Model>> _rules;
};

}
