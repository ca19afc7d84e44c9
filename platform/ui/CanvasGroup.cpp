/*
 * Tells those below when a group changes what may be used, and finds the nearest group that
 * forbids it.
 */
#include "platform/ui/CanvasGroup.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Hooks.h"

namespace Platform {

COMPONENT(CanvasGroup);

void CanvasGroup::SetInteractable(bool interactable) {
    if (std::exchange(_interactable, interactable) != interactable) Tell();
}

void CanvasGroup::SetIgnoresGroupsAbove(bool ignores) {
    if (std::exchange(_ignoreAbove, ignores) != ignores) Tell();
}

void CanvasGroup::Tell() {
    if (!Object().IsActiveInHierarchy() || Object().IsDying()) return;
    std::vector<Ref<Component>> takers;
    for (TakesGroupChange* taker : Object().GetAllBelow<TakesGroupChange>(Inactive::Skip))
        takers.emplace_back(dynamic_cast<Component*>(taker));
    // The takers were gathered beforehand as references, because one that is told may destroy
    // another.
    for (const Ref<Component>& taker : takers)
        if (taker) ComponentAs<TakesGroupChange>(taker.Get())->OnCanvasGroupChanged();
}

const CanvasGroup* CanvasGroup::Forbidding(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        bool ignoresAbove = false;
        for (const CanvasGroup* group : at->GetAll<CanvasGroup>()) {
            if (!group->IsEnabled()) continue;
            if (!group->_interactable) return group;
            ignoresAbove |= group->_ignoreAbove;
        }
        // Checked after all groups of the object: one that ignores those above does not hide its
        // neighbours. Groups that are off neither forbid nor stop the search.
        if (ignoresAbove) break;
    }
    return nullptr;
}

}
