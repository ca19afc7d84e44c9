#pragma once

#include "features/equipment/deck/WeaponDeckEditCardView.h"
#include "features/equipment/deck/WeaponDeckEditSortFilterSetting.h"
#include "features/equipment/deck/WeaponStockModel.h"

namespace Tovanel::UI {

class WeaponStockList;

// The owned weapons as the player has them filtered and sorted. It passes their cards' events on.
class WeaponStockView final : public Component, public DeckCardEvents {
  public:
    // The model has to outlast the view's use.
    void ApplyStockModel(WeaponStockModel& stockModel);
    // Unless it is to be initialized, the list stays as it is where the order does.
    void SetupCardList(bool initializeList);

    const std::shared_ptr<UI::SortFilterSetting>& SortFilterSetting();
    // Null while the card is far out of sight: the list's views take turns.
    DeckCardView* FindView(const DeckCard& card) const;

    void OnCreated() override;

    FIELDS(_weaponStockList, _empty);

  private:
    const WeaponDeckEditSortFilterSetting& Setting();

    Ref<WeaponStockList> _weaponStockList;
    Ref<SceneObject> _empty;

    WeaponStockModel* _stockModel = nullptr;
    std::optional<WeaponDeckEditSortFilterSetting> _sortFilterSetting;
};

}
