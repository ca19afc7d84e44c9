/*
 * Hangs the pieces of an accessory at the unit's bones, shows or hides them, and hands animation
 * kits to those with a controller. Calls on the accessory pass through EachPiece to its
 * components, which look up their place by the unit's race. That place can keep a piece hidden
 * even while the accessory is shown.
 */
#include "world/views/equipment/LegacyAccessory.h"

#include "platform/scene/ComponentFields.h"
#include "world/views/LegacyUnit.h"

namespace World {

COMPONENT(LegacyAccessoryComponent);

void LegacyAccessoryComponent::AttachToUnit(LegacyUnit& unit) {
    Attach(unit, GetAttachment(unit.Race, Attachments));
    SetVisible(true, unit);
}

void LegacyAccessoryComponent::SetVisible(bool value, const LegacyUnit& unit) {
    SetVisible(value && GetAttachment(unit.Race, Attachments).Visible);
}

void LegacyAccessory::AttachToUnit(LegacyUnit& unit) {
    EachPiece([&](LegacyAccessoryComponent& piece) { piece.AttachToUnit(unit); });
    // Moves only the accessory's own object; the pieces already hang at their bones.
    Object().SetParent(&unit.Object(), Keep::Local);
}

void LegacyAccessory::SetVisible(bool value, const LegacyUnit& unit) {
    _visible = value;
    EachPiece([&](LegacyAccessoryComponent& piece) { piece.SetVisible(value, unit); });
}

void LegacyAccessory::SetAnimations(const Asset<AnimationKit>& kit) {
    for (const Ref<ModelController>& controller : GetComponentControllers()) {
        if (controller) controller->SetAnimations(kit);
    }
}

void LegacyAccessory::SetAnimationOverrides(const Asset<AnimationKit>& kit, size_t index) {
    for (const Ref<ModelController>& controller : GetComponentControllers()) {
        if (controller) controller->SetAnimationOverrides(kit, index);
    }
}

}
