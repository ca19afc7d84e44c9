#pragma once

#include <map>

#include "features/equipment/deck/WeaponDeckEditCardModel.h"
#include "world/ecs/components/FavoriteWeaponDeckInfo.h"
#include "world/ecs/components/JobInfo.h"

namespace Tovanel::UI {

// Copies, by master weapon id.
using EquippedWeaponCounts = std::map<int32_t, int32_t>;

// The deck of one job while it is edited, or a favourite one to look at.
class WeaponDeckModel {
  public:
    WeaponDeckModel(std::shared_ptr<World::JobInfo> jobInfo, const Data::JobTable::JobRecord* jobSrc,
                    std::set<int32_t> updateWeaponIds);
    WeaponDeckModel(const World::FavoriteWeaponDeckInfo& deckInfo,
                    const World::WeaponCostCorrectionTable& costCorrectionTable,
                    const Data::JobTable::JobRecord* jobSrc, std::set<int32_t> updateWeaponIds);

    // Null for a favourite.
    const std::shared_ptr<World::JobInfo>& JobInfo() const { return _jobInfo; }
    int32_t CurrentJobId() const { return _currentJobId; }
    int64_t DeckId() const { return _deckId; }
    const DeckTerms& Terms() const { return _terms; }

    const DeckCard::Ptr& MainWeapon() const { return _mainWeapon; }
    bool IsMainWeapon(const DeckCard& card) const { return _mainWeapon->HoldsSameWeapon(card); }
    const DeckCards& LeadWeapons() const { return _leadWeapons; }
    const DeckCards& SubWeapons() const { return _subWeapons; }
    // The main card, the leads, the subs.
    DeckCards Cards() const;
    // The first of those that holds it, or null.
    DeckCard::Ptr SearchWeapon(int32_t masterWeaponId) const;

    bool IsDirty() const;
    // Whether exactly the job's slots are filled.
    bool Validate() const;
    void Commit();
    World::WeaponDeckInfo ToWeaponDeckInfo() const;

    // Gives every card its reason against the one in hand; null clears them.
    void CheckForSwappable(const DeckCard* target);
    // It has as many cards as that deck afterwards.
    void ApplyRecommendDeck(const World::WeaponDeckInfo& weaponDeck);
    // Adds empty cards and drops surplus ones, so that the player can make it valid.
    void FitToSlots();

    EquippedWeaponCounts CountEquippedWeapons() const;
    int32_t CountEquippedWeapon(int32_t masterWeaponId) const;
    void UpdateEquippedWeaponCount();
    void ForceUpdate(int32_t masterWeaponId, DeckCard::UpdateType updateType) const;

    // By master ids, as far as this deck's slots go, whatever the job.
    bool IsSameDeck(const World::FavoriteWeaponDeckInfo* deckInfo) const;
    // True for the same job, and the very same records in all slots.
    bool Equals(const World::FavoriteWeaponDeckInfo& deckInfo) const;
    // True for the same job and main card, and the same weapons in the other slots. Nothing uses it yet.
    bool Equals(const WeaponDeckModel& other) const;

  private:
    DeckCard::Ptr MakeCard(DeckCard::Deck deckType, WeaponPtr weapon) const;
    void Fill(DeckCards& cards, DeckCard::Deck deckType, const World::WeaponSlots& weapons) const;

    std::shared_ptr<World::JobInfo> _jobInfo;
    int32_t _currentJobId;
    int64_t _deckId = 0;
    size_t _leadDeckSlotCount, _subDeckSlotCount;
    DeckTerms _terms;
    DeckCard::Ptr _mainWeapon;
    DeckCards _leadWeapons, _subWeapons;
};

}
