#pragma once

#include <set>

#include "platform/core/Event.h"
#include "ui/cards/CardModels.h"
#include "world/ecs/components/WeaponCostCorrectionTable.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

using namespace Platform;

using WeaponPtr = std::shared_ptr<World::WeaponInfo>;

// What a weapon is measured by in the deck of one job.
struct DeckTerms {
    bool MayBeMain(Types::WeaponClass weaponClass) const;

    World::WeaponCostCorrectionTable CostCorrectionTable;
    // Null where the job has no master row.
    const Data::JobTable::JobRecord* JobSrc = nullptr;
    std::vector<Types::WeaponClass> EquippableMainWeaponClasses;
    // New or grown since the last visit.
    std::set<int32_t> UpdateWeaponIds;
};

// A slot of the deck, or an owned weapon in the stock. It changes in place, and its views follow.
class WeaponDeckEditCardModel {
  public:
    using Ptr = std::shared_ptr<WeaponDeckEditCardModel>;
    ENUM(Deck, (Main, 0), (Lead, 1), (Sub, 2), (Stock, 3), (Floating, 4));
    ENUM(UpdateType, (ChangeEquipped, 0), (SetWeaponModel, 1), (ChangeUnequippableReason, 2));
    ENUM(UnequippableReason, (None, 0), (DuplicateLimit, 1), (UnequippableForMainWeapon, 2), (SameWeapon, 3));
    static constexpr int32_t InvalidMasterWeaponId = -1;

    WeaponDeckEditCardModel(Deck deckType, WeaponPtr weaponInfo, const DeckTerms& terms, int32_t equipCount,
                            int64_t unlockLevel = 0);

    // No weapon empties it.
    void SetWeaponModel(WeaponPtr weaponInfo, const DeckTerms& terms, int32_t equipCount);
    // What it holds now no longer counts as a change.
    void Commit() { _initialMasterWeaponId = MasterWeaponId(); }

    Deck DeckType() const { return _deckType; }
    bool IsInDeck() const { return _deckType == Deck::Main || IsLeadOrSub(); }
    bool IsLeadOrSub() const { return _deckType == Deck::Lead || _deckType == Deck::Sub; }
    int64_t UnlockLevel() const { return _unlockLevel; }
    bool IsLocked() const { return _unlockLevel > 0; }

    bool IsEmpty() const { return !_model; }
    const std::shared_ptr<WeaponCardModel>& Model() const { return _model; }
    const WeaponPtr& WeaponInfo() const { return _weaponInfo; }
    int32_t MasterWeaponId() const { return _model ? _model->MasterWeaponId() : InvalidMasterWeaponId; }
    // An empty card is like no other, not even like itself.
    bool Holds(int32_t masterWeaponId) const { return _model && MasterWeaponId() == masterWeaponId; }
    bool HoldsSameWeapon(const WeaponDeckEditCardModel& other) const { return Holds(other.MasterWeaponId()); }
    bool IsChanged() const { return MasterWeaponId() != _initialMasterWeaponId; }
    bool IsUpdateView() const { return _isUpdate && _deckType == Deck::Stock; }

    // The copies of its weapon in the whole deck.
    int32_t EquippedCount() const { return _equippedCount; }
    void SetEquippedCount(int32_t count);
    bool IsEquipped() const { return _model && _equippedCount > 0; }
    bool IsAtDuplicateLimit() const { return _model && _equippedCount >= _weaponInfo->MaxCountPerDeck(); }

    // Why the card in hand can't come here; with none in hand, why this one can't be taken.
    UnequippableReason UnequipableReason() const { return _unequippableReason; }
    void SetUnequipableReason(UnequippableReason reason);
    bool IsEquippable() const { return _unequippableReason == UnequippableReason::None; }
    int32_t GetUnequippableReasonMessageId() const { return MessageIdOf(_unequippableReason); }
    static int32_t MessageIdOf(UnequippableReason reason);

    int32_t EpCost() const { return _isSpecialityWeapon ? 0 : _epCost; }
    int32_t CostCorrection() const { return _costCorrection; }
    bool IsSpecialityWeapon() const { return _isSpecialityWeapon; }
    // True also for a correction that raises it.
    bool IsCostReduced() const { return _isCostReduced; }
    bool IsEquippableMainWeaponClasses() const { return _isEquippableMainWeaponClasses; }

    Event<UpdateType> NotifyUpdate;

  private:
    void SetEpCost(int32_t baseCost, const World::WeaponCostCorrectionTable& table);

    const Deck _deckType;
    const int64_t _unlockLevel;
    std::shared_ptr<WeaponCardModel> _model;
    WeaponPtr _weaponInfo;
    int32_t _initialMasterWeaponId = InvalidMasterWeaponId;
    int32_t _equippedCount = 0, _epCost = 0, _costCorrection = 0;
    UnequippableReason _unequippableReason = UnequippableReason::None;
    bool _isUpdate = false, _isSpecialityWeapon = false, _isCostReduced = false;
    bool _isEquippableMainWeaponClasses = false;
};

using DeckCard = WeaponDeckEditCardModel;
using DeckCards = std::vector<DeckCard::Ptr>;

}
