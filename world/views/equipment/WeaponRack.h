#pragma once

#include "platform/scene/Singletons.h"
#include "world/views/ViewTypes.h"

namespace World {

class LegacyWeapon;

// Where weapons go that no unit holds any more. It keeps only those that are authored in it: one that is
// stored is given back to the asset system, and built anew when it is needed again.
class WeaponRack : public SingletonComponent<WeaponRack> {
  public:
    static constexpr SingletonOptions Options{
        .OrganizeInHierarchy = true, .Persistent = false, .CreateOnRequest = true};

    std::vector<Ref<LegacyWeapon>> weapons;
    FIELDS(weapons);

    // One of this master weapon none of whose skills is playing, or none.
    LegacyWeapon* PickUp(int32_t id);
    void Store(LegacyWeapon& weapon);

    void OnDestroyed() override;
};

// Ends a weapon or an accessory, with all that was loaded for it.
void ReleaseEquipment(const Ref<Component>& equipment);

}
