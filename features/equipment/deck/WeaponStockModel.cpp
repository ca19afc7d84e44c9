/*
 * Keeps a card for each weapon in the bag, with the number of times the deck holds it. Apply
 * renews those counts and the deck's terms on the same card objects, so pointers to them stay
 * valid. CheckForEquippable marks each card with the reason why it can't go into a given slot.
 */
#include "features/equipment/deck/WeaponStockModel.h"

#include <algorithm>

namespace Tovanel::UI {

using Reason = DeckCard::UnequippableReason;

namespace {

// The first match wins: a weapon that is in the slot and also at its limit is reported as the same
// weapon. Without a slot, only the limit can refuse a card.
Reason ReasonOf(const DeckCard& card, const DeckCard* slot) {
    if (slot && card.HoldsSameWeapon(*slot)) return Reason::SameWeapon;
    if (card.IsAtDuplicateLimit()) return Reason::DuplicateLimit;
    return slot && slot->DeckType() == DeckCard::Deck::Main && !card.IsEquippableMainWeaponClasses()
               ? Reason::UnequippableForMainWeapon
               : Reason::None;
}

// A weapon that the deck doesn't hold has no entry and counts as zero.
int32_t CountOf(const EquippedWeaponCounts& counts, const WeaponPtr& weapon) {
    const auto found = counts.find(weapon->MasterWeaponId());
    return found == counts.end() ? 0 : found->second;
}

}

WeaponStockModel::WeaponStockModel(const std::vector<WeaponPtr>& weaponBag, const WeaponDeckModel& deck) {
    const EquippedWeaponCounts counts = deck.CountEquippedWeapons();
    for (const WeaponPtr& weapon : weaponBag) {
        auto card =
            std::make_shared<DeckCard>(DeckCard::Deck::Stock, weapon, deck.Terms(), CountOf(counts, weapon));
        if (!card->IsEmpty()) _weaponCardModels.push_back(std::move(card));
    }
}

void WeaponStockModel::Apply(const WeaponDeckModel& deck) {
    const EquippedWeaponCounts counts = deck.CountEquippedWeapons();
    for (const DeckCard::Ptr& card : _weaponCardModels)
        card->SetWeaponModel(card->WeaponInfo(), deck.Terms(), CountOf(counts, card->WeaponInfo()));
}

DeckCard::Ptr WeaponStockModel::SearchWeapon(int32_t masterWeaponId) const {
    auto* const found = FirstWith(_weaponCardModels, &DeckCard::MasterWeaponId, masterWeaponId);
    return found ? *found : nullptr;
}

void WeaponStockModel::CheckForEquippable(const DeckCard* target) {
    // A stock card is no slot, so the marks stay as they are. For a slot only the filtered cards
    // are marked; for null, all of them.
    if (target && !target->IsInDeck()) return;
    for (const DeckCard::Ptr& card : target ? _filteredWeaponCardModels : _weaponCardModels)
        card->SetUnequipableReason(ReasonOf(*card, target));
}

void WeaponStockModel::ForceUpdate(int32_t masterWeaponId, DeckCard::UpdateType updateType) const {
    // An id that is not in the stock is ignored.
    if (const DeckCard::Ptr card = SearchWeapon(masterWeaponId)) card->NotifyUpdate.Raise(updateType);
}

}
