/*
 * Shows the owned weapon cards in a grid, filtered and sorted by a setting that is made on first
 * use. ApplyStockModel must come first, since SetupCardList reads the cards from that model,
 * writes the filtered ones back to it and hands them to the list. Card events climb from the card
 * view through the list to this view's own listeners.
 */
#include "features/equipment/deck/WeaponStockView.h"

#include "ui/widgets/lists/GridLayoutListViewController.h"

namespace Tovanel::UI {

class WeaponStockListItem final : public ListViewItem<DeckCard::Ptr> {
  public:
    void Setup(const DeckCard::Ptr& data) override {
        ListViewItem::Setup(data);
        cardView->SetupCard(data);
    }

    Ref<DeckCardView> cardView;
    FIELDS(cardView);
};

class WeaponStockList final : public GridLayoutListViewController<DeckCard::Ptr, WeaponStockListItem>,
                              public DeckCardEvents {
    WeaponStockListItem* BuildItem(const WeaponStockListItem& original, SceneObject& parent) override {
        WeaponStockListItem* const item = Instantiate(original, &parent);
        item->cardView->SetScrollRect(ScrollRect());
        item->cardView->DraggableObject().ForwardTo(*this);
        return item;
    }
};

COMPONENT(WeaponStockListItem);
COMPONENT(WeaponStockList);
COMPONENT(WeaponStockView);

void WeaponStockView::OnCreated() { _weaponStockList->ForwardTo(*this); }

const WeaponDeckEditSortFilterSetting& WeaponStockView::Setting() {
    return _sortFilterSetting ? *_sortFilterSetting : _sortFilterSetting.emplace();
}

const std::shared_ptr<SortFilterSetting>& WeaponStockView::SortFilterSetting() {
    return Setting().SortFilterSetting;
}

void WeaponStockView::ApplyStockModel(WeaponStockModel& stockModel) {
    _stockModel = &stockModel;
    SetupCardList(true);
}

void WeaponStockView::SetupCardList(bool initializeList) {
    DeckCards cards = Setting().Process(Need(_stockModel).WeaponCardModels());
    // Compares the cards and their order with those last shown, so a refresh that changes neither
    // leaves the list alone.
    if (!initializeList && cards == _stockModel->FilteredWeaponCardModels()) return;
    _empty->SetActive(cards.empty());
    // The model gets its copy before the list takes the vector by move.
    _stockModel->SetFilteredWeaponCardModels(cards);
    _weaponStockList->SetData(std::move(cards), {}, true);
}

// Walks the list's views until GetItemInstance gives null. Inactive ones are passed over, and
// cards are matched by address, not by id.
DeckCardView* WeaponStockView::FindView(const DeckCard& card) const {
    for (int32_t i = 0; const WeaponStockListItem* const item = _weaponStockList->GetItemInstance(i); ++i)
        if (item->Object().IsActive() && item->Data().get() == &card) return item->cardView.Get();
    return nullptr;
}

}
