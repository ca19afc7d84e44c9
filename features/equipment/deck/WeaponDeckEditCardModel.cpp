/*
 * Works out what a card shows about its weapon: cost, speciality, use as main weapon and equipped
 * count. SetWeaponModel derives these from the weapon and the terms of the job, then tells the
 * listeners. The two smaller setters raise an event only when their value really changes.
 */
#include "features/equipment/deck/WeaponDeckEditCardModel.h"

#include <algorithm>

#include "ui/cards/CardModelBuilder.h"

namespace Tovanel::UI {

bool DeckTerms::MayBeMain(Types::WeaponClass weaponClass) const {
    return std::ranges::count(EquippableMainWeaponClasses, weaponClass) > 0;
}

WeaponDeckEditCardModel::WeaponDeckEditCardModel(Deck deckType, WeaponPtr weaponInfo, const DeckTerms& terms,
                                                 int32_t equipCount, int64_t unlockLevel)
    : _deckType(deckType), _unlockLevel(unlockLevel) {
    SetWeaponModel(std::move(weaponInfo), terms, equipCount);
    // Comes last, so that the weapon given here is the one IsChanged compares with.
    Commit();
}

void WeaponDeckEditCardModel::SetWeaponModel(WeaponPtr weaponInfo, const DeckTerms& terms,
                                             int32_t equipCount) {
    _model =
        weaponInfo ? Need(CardModelBuilder::Get()).GetWeaponCardModel(weaponInfo->MasterWeaponId()) : nullptr;
    // A weapon without a card model counts as none, so the two pointers are either both set or
    // both null.
    _weaponInfo = _model ? std::move(weaponInfo) : nullptr;
    if (_model) {
        const Types::WeaponClass weaponClass = _model->WeaponClass();
        // Has to run before the speciality test, which falls back on _isCostReduced where the job
        // names no speciality classes.
        SetEpCost(_model->FatalSkillCost(), terms.CostCorrectionTable);
        _isUpdate = terms.UpdateWeaponIds.contains(MasterWeaponId());
        _isSpecialityWeapon = terms.JobSrc && !terms.JobSrc->SpecialityWeaponClasses.empty()
                                  ? std::ranges::count(terms.JobSrc->SpecialityWeaponClasses, weaponClass) > 0
                                  : _isCostReduced;
        _isEquippableMainWeaponClasses = terms.MayBeMain(weaponClass);
    }
    SetEquippedCount(_model ? equipCount : 0);
    NotifyUpdate.Raise(UpdateType::SetWeaponModel);
}

// A base cost of 10 with a correction of -3 gives 7, and with -12 it stops at 0. A pair missing
// from the table is corrected by 0.
void WeaponDeckEditCardModel::SetEpCost(int32_t baseCost, const World::WeaponCostCorrectionTable& table) {
    _costCorrection = table.TryGetCost(_model->WeaponClass(), _model->Element()).value_or(0);
    _epCost = std::max(0, baseCost + _costCorrection);
    _isCostReduced = _epCost != baseCost;
}

void WeaponDeckEditCardModel::SetEquippedCount(int32_t count) {
    if (std::exchange(_equippedCount, count) != count) NotifyUpdate.Raise(UpdateType::ChangeEquipped);
}

void WeaponDeckEditCardModel::SetUnequipableReason(UnequippableReason reason) {
    if (std::exchange(_unequippableReason, reason) != reason)
        NotifyUpdate.Raise(UpdateType::ChangeUnequippableReason);
}

// SameWeapon, which is 3, gives 40000003; None gives 0.
int32_t WeaponDeckEditCardModel::MessageIdOf(UnequippableReason reason) {
    return reason == UnequippableReason::None ? 0 : 40000000 + int32_t(reason);
}

}
