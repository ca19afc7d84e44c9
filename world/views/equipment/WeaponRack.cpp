#include "world/views/equipment/WeaponRack.h"

#include "assets/AssetSystem.h"
#include "world/views/equipment/LegacyWeapon.h"

namespace World {

LegacyWeapon* WeaponRack::PickUp(int32_t id) {
    for (size_t i = weapons.size(); i-- > 0;) {
        LegacyWeapon* const weapon = weapons[i].Get();
        if (!weapon || weapon->ID != id || weapon->HasActiveSkill()) continue;
        weapons.erase(weapons.begin() + ptrdiff_t(i));
        weapon->OnPickedUp();
        return weapon;
    }
    return nullptr;
}

void WeaponRack::Store(LegacyWeapon& weapon) {
    // Takes its pieces off the unit in this very frame.
    weapon.OnStored(*this);
    ReleaseEquipment(weapon);
}

void WeaponRack::OnDestroyed() {
    for (const Ref<LegacyWeapon>& weapon : std::exchange(weapons, {})) ReleaseEquipment(weapon);
}

void ReleaseEquipment(const Ref<Component>& equipment) {
    // Its handle is known by its id, also when it is gone.
    if (equipment.Id()) Foundation::AssetSystem::Release(equipment);
    if (equipment) Destroy(&equipment->Object());
}

}
