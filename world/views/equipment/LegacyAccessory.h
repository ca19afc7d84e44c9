/*
 * Declares an accessory and its pieces, whose place and visibility depend on the race of the unit
 * that wears them.
 */
#pragma once

#include "data/masterdata/EquipmentVisuals.h"
#include "world/views/equipment/Equipment.h"

namespace World {

class LegacyAccessoryComponent : public EquipmentPiece {
  public:
    // Searched anew at each attach and each change of visibility by unit.
    std::vector<ItemAttachment> Attachments;

    void AttachToUnit(LegacyUnit& unit);
    using EquipmentPiece::SetVisible;
    // Would hide the inherited SetVisible without the using declaration.
    void SetVisible(bool value, const LegacyUnit& unit);
};

// A hat, a cloak, a tail: something that is worn over the armour.
class LegacyAccessory : public Equipment<LegacyAccessoryComponent> {
  public:
    Data::AccessoryType Kind{};

    void AttachToUnit(LegacyUnit& unit);
    void SetVisible(bool value, const LegacyUnit& unit);
    void SetAnimations(const Asset<AnimationKit>& kit);
    void SetAnimationOverrides(const Asset<AnimationKit>& kit, size_t index);
};

}
