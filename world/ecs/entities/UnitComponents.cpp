/*
 * Carries out the setters of the unit aspects. Visibility is a stored flag that is announced only
 * on a change, while touchability is just the enabled state of the collider and is stored nowhere
 * else.
 */
#include "world/ecs/entities/UnitComponents.h"

#include "platform/physics/Collider.h"

namespace World {

void IVisibleUnitComponent::SetVisible(bool isVisible) {
    if (std::exchange(IsVisible, isVisible) == isVisible) return;
    if (RaisesSafely()) {
        OnVisibleChanged.RaiseSafely(isVisible);
    } else {
        OnVisibleChanged.Raise(isVisible);
    }
}

bool IVisibleUnitComponent::RaisesSafely() const {
    // Before the two colons the name means World::UnitKind; elsewhere it is the field of this
    // component.
    return UnitKind == UnitKind::Player || UnitKind == UnitKind::Character || UnitKind == UnitKind::Creature;
}

bool ITouchableUnitComponent::IsTouchable() const { return Collider && Collider->IsEnabled(); }

void ITouchableUnitComponent::SetTouchable(bool isTouchable) {
    if (Collider) Collider->SetEnabled(isTouchable);
}

void IUnitNameComponent::SetName(std::string name, int32_t nameStyleRef) {
    Name = std::move(name);
    NameStyleRef = nameStyleRef;
}

}
