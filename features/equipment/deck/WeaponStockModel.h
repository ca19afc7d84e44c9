#pragma once

#include "features/equipment/deck/WeaponDeckModel.h"

namespace Tovanel::UI {

// A card for each weapon that the player owns. The cards last as long as the stock.
class WeaponStockModel {
  public:
    WeaponStockModel(const std::vector<WeaponPtr>& weaponBag, const WeaponDeckModel& deck);

    // Shows what another job or deck takes.
    void Apply(const WeaponDeckModel& deck);

    // In the bag's order, and as the list shows them.
    const DeckCards& WeaponCardModels() const { return _weaponCardModels; }
    const DeckCards& FilteredWeaponCardModels() const { return _filteredWeaponCardModels; }
    void SetFilteredWeaponCardModels(DeckCards cards) { _filteredWeaponCardModels = std::move(cards); }
    // Null for one that is not owned.
    DeckCard::Ptr SearchWeapon(int32_t masterWeaponId) const;

    // Gives the shown cards their reasons against the deck's card in hand; with null, all theirs for not
    // being taken.
    void CheckForEquippable(const DeckCard* target);
    void ForceUpdate(int32_t masterWeaponId, DeckCard::UpdateType updateType) const;

  private:
    DeckCards _weaponCardModels, _filteredWeaponCardModels;
};

}
