/*
 * Keeps a unit's weapons and accessories in step with its controllers, animations and skills. Two
 * weapons can be held at once: the main one and the current one, which is either the same weapon
 * or another that takes its place for a while. The setters choose between them and then go through
 * AttachWeapon, which registers the weapon's controllers, hands out its animation overrides,
 * attaches it and makes its skills those of the unit. A weapon that is given up has its
 * controllers removed before it is stored in the WeaponRack or released.
 */
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/views/LegacyUnit.h"
#include "world/views/animation/UnitController.h"
#include "world/views/equipment/LegacyAccessory.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/equipment/WeaponRack.h"

namespace World {

namespace {

using Data::AccessoryType;

std::string NameOf(const Component* component) { return component ? component->Object().Name() : "none"; }

}

bool LegacyUnit::HasWeapon() const {
    return Race == Types::Race::None ? _hasWeapon : _currentWeapon || _mainWeapon;
}

// Undoes just the registration of controllers made in AttachWeapon. It has to come before the
// weapon is stored or released, while its controllers can still be asked for.
void LegacyUnit::TakeOff(const LegacyWeapon& weapon) {
    if (_unitController) _unitController->RemoveDependentControllers(weapon.GetComponentControllers());
}

void LegacyUnit::SetMainWeapon(LegacyWeapon* weapon, bool forceCurrent) {
    if (weapon == MainWeapon()) return;
    if (LegacyWeapon* const former = MainWeapon()) {
        // Forgotten here, so that what is left in _currentWeapon further down can only be a weapon
        // other than the former main one.
        if (_currentWeapon == former) _currentWeapon = nullptr;
        TakeOff(*former);
        if (WeaponRack* rack = WeaponRack::Get(true)) rack->Store(*former);
    }
    _mainWeapon = weapon;
    if (_currentWeapon) {
        // Another weapon is still in hand. Without force the new main weapon is just noted, and is
        // attached once SetCurrentWeapon is called with none.
        if (!forceCurrent) return;
        TakeOff(*_currentWeapon);
        ReleaseEquipment(_currentWeapon);
    }
    _currentWeapon = weapon;
    // With none this clears the weapon animations and the skills as well.
    AttachWeapon(weapon, true);
}

void LegacyUnit::SetCurrentWeapon(LegacyWeapon* weapon) {
    WeaponRack* const rack = WeaponRack::Get(true);
    LegacyWeapon *const former = CurrentWeapon(), *const main = MainWeapon();
    if (!weapon) weapon = main;
    // Without a rack a weapon that is put away could not be stored, so nothing changes at all.
    if (!rack || !weapon || weapon == former) return;
    try {
        _currentWeapon = weapon;
        // The main weapon still belongs to the unit while another takes its place, so it is hidden
        // and not stored. Any other former weapon goes back to the rack.
        if (former == main) {
            SetWeaponVisible(false);
        } else if (former) {
            TakeOff(*former);
            rack->Store(*former);
        }
        if (weapon == main) SetWeaponVisible(true);
        AttachWeapon(weapon, true);
    } catch (...) {
        // Each name may be missing, which is why NameOf accepts null. The error is passed on after
        // logging, and _currentWeapon already holds the new weapon by then.
        const std::string rule(32, '=');
        for (const std::string& line :
             {rule, Format("weapon: {0}", NameOf(weapon)), Format("currentWeapon: {0}", NameOf(former)),
              Format("mainWeapon: {0}", NameOf(main)),
              Format("unitController: {0}", NameOf(_unitController.Get())),
              Format("weaponRack: {0}", NameOf(rack)), rule})
            Log::Error(line);
        throw;
    }
}

// The one path by which a weapon's skills reach the unit. `setAnimations` is false for drawing and
// sheathing, where the same weapon changes place and its overrides are in force already.
void LegacyUnit::AttachWeapon(LegacyWeapon* weapon, bool setAnimations) {
    LeftWeapon = RightWeapon = nullptr;
    if (!weapon) {
        if (setAnimations) ClearAllWeaponAnimations();
        // Also empties the targets and listeners of a cast, since no skill is left to serve them.
        return ClearSkills();
    }
    if (_unitController) _unitController->AddDependentControllers(weapon->GetComponentControllers());
    if (setAnimations) {
        SetAnimationOverrides(weapon->CharacterAnimations, WeaponOverrideSlot);
        SetAccessoryAnimationOverrides(AccessoryType::Hat, weapon->HatAnimations, WeaponOverrideSlot);
        SetAccessoryAnimationOverrides(AccessoryType::Cloak, weapon->CloakAnimations, WeaponOverrideSlot);
        // Replayed after all three overrides are set, so that the state starts over with the new
        // clips. A dead unit is left as it is, or it would go through its death again.
        if (_unitController && !IsDead()) _unitController->ReplayState();
    }
    weapon->SetEffectVisible(ShowEffect);
    weapon->AttachToUnit(*this, _weaponIsDrawn, false);
    // The block is written afresh here, so a weapon that was away while colours or fades changed
    // catches up with the body.
    weapon->ApplyMaterialProperties(GetMaterialProperties());
    // Sheathing the main weapon must not take away the skill for which another one is in hand.
    Skills = (_currentWeapon ? *_currentWeapon : *weapon).Skills();
}

void LegacyUnit::AttachWeapon(bool setAnimations) {
    AttachWeapon(_currentWeapon ? CurrentWeapon() : MainWeapon(), setAnimations);
}

void LegacyUnit::RestoreWeapons() {
    if (_currentWeapon || _mainWeapon) AttachWeapon(true);
}

// A skill may have sent for its weapon before the main one was out: the hand takes only that.
void LegacyUnit::DrawWeapon() {
    // Without a main weapon only the flag changes; later calls to AttachToUnit pass it on.
    if (!std::exchange(_weaponIsDrawn, true) && _mainWeapon) AttachWeapon(false);
}

void LegacyUnit::SheatheWeapon() {
    if (!std::exchange(_weaponIsDrawn, false)) return;
    // The main weapon is named outright, because the overload without a weapon would prefer the
    // current one. The other weapon is hidden afterwards but stays current, and with it its
    // skills.
    if (_mainWeapon) AttachWeapon(MainWeapon(), false);
    if (_currentWeapon && _currentWeapon != _mainWeapon) _currentWeapon->SetVisible(false, *this, false);
}

// Raising and lowering differ in the last argument alone. They go past AttachWeapon, so skills and
// overrides are not touched.
void LegacyUnit::RaiseCurrentWeapon() {
    if (_currentWeapon) _currentWeapon->AttachToUnit(*this, _weaponIsDrawn, true);
}

void LegacyUnit::LowerCurrentWeapon() {
    if (_currentWeapon) _currentWeapon->AttachToUnit(*this, _weaponIsDrawn, false);
}

void LegacyUnit::SetWeaponVisible(bool value) {
    if (_mainWeapon) _mainWeapon->SetVisible(value, *this, _weaponIsDrawn);
}

void LegacyUnit::RemoveWeapons() {
    // When both are the same weapon one reference is dropped, or it would be taken off and
    // released twice.
    if (_currentWeapon == _mainWeapon) _currentWeapon = nullptr;
    // Both members are emptied before the first release, so nothing called from there finds a
    // weapon that is on its way out.
    for (const Ref<LegacyWeapon>& weapon :
         {std::exchange(_currentWeapon, {}), std::exchange(_mainWeapon, {})}) {
        if (weapon) TakeOff(*weapon);
        ReleaseEquipment(weapon);
    }
    LeftWeapon = RightWeapon = nullptr;
    Skills.clear();
}

void LegacyUnit::ClearAllWeaponAnimations() {
    // These kits serve accessories attached later. Those already worn keep their base animations
    // and lose just the override in the weapon slot.
    _hatAnimations = _cloakAnimations = {};
    for (const Ref<LegacyAccessory>& accessory : _accessories) {
        if (accessory) accessory->SetAnimationOverrides({}, WeaponOverrideSlot);
    }
    SetAnimationOverrides({}, WeaponOverrideSlot);
}

void LegacyUnit::AttachAccessory(LegacyAccessory& accessory) {
    if (std::ranges::count(_accessories, Ref(accessory))) return;
    _accessories.emplace_back(accessory);
    accessory.AttachToUnit(*this);
    if (accessory.Kind == AccessoryType::Hat) {
        accessory.SetAnimations(_hatAnimations);
        // An accessory put on after the weapon has missed the overrides that AttachWeapon handed
        // out, so it fetches them from the main weapon here.
        if (_mainWeapon) accessory.SetAnimationOverrides(_mainWeapon->HatAnimations, WeaponOverrideSlot);
    } else if (accessory.Kind == AccessoryType::Cloak) {
        accessory.SetAnimations(_cloakAnimations);
        if (_mainWeapon) accessory.SetAnimationOverrides(_mainWeapon->CloakAnimations, WeaponOverrideSlot);
    }
    accessory.ApplyMaterialProperties(GetMaterialProperties());
    if (_unitController) _unitController->AddDependentControllers(accessory.GetComponentControllers());
}

// Taken by value on purpose: RemoveAllAccessories passes an element of the very list that is
// erased from, and a reference to it would not survive the erase.
void LegacyUnit::RemoveAccessory(Ref<LegacyAccessory> accessory) {
    if (std::erase(_accessories, accessory) == 0) return;
    if (accessory && _unitController)
        _unitController->RemoveDependentControllers(accessory->GetComponentControllers());
    ReleaseEquipment(accessory);
}

// Each call erases the front entry along with its equals, so the list shrinks until the loop ends.
void LegacyUnit::RemoveAllAccessories() {
    while (!_accessories.empty()) RemoveAccessory(_accessories.front());
}

void LegacyUnit::SetAccessoriesVisible(bool visible) {
    for (const Ref<LegacyAccessory>& accessory : _accessories) {
        if (accessory) accessory->SetVisible(visible, *this);
    }
}

void LegacyUnit::SetAccessoryAnimationOverrides(AccessoryType type, const Asset<AnimationKit>& kit,
                                                size_t index) {
    for (const Ref<LegacyAccessory>& accessory : _accessories) {
        if (accessory && accessory->Kind == type) accessory->SetAnimationOverrides(kit, index);
    }
}

}
