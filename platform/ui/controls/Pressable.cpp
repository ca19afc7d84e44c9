/*
 * Keeps whether a finger is down and whether the control is on, and has the derived class show the
 * result. Each way in updates these flags first and then calls ShowCurrentState, at once when
 * enabled and otherwise with a transition.
 */
#include "platform/ui/controls/Pressable.h"

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Selection.h"

namespace Platform {

void Pressable::SetInteractable(bool interactable) {
    _interactable = interactable;
    if (interactable) {
        UpdateSelectionState();
    } else if (Selection::Selected() == &Object()) {
        // One that is off can't stay selected.
        Selection::Select(nullptr);
    }
    ShowCurrentState(false);
}

void Pressable::OnPointerDown(PointerEvent& event) {
    if (event.Button != 0) return;
    // Noted even while it is off, so that the state is right when it comes on again.
    _isPointerDown = true;
    EvaluateAndTransitionToSelectionState();
}

void Pressable::OnPointerUp(PointerEvent& event) {
    if (event.Button != 0) return;
    _isPointerDown = false;
    EvaluateAndTransitionToSelectionState();
}

void Pressable::OnCanvasGroupChanged() {
    const bool allow = CanvasGroup::AllowInteraction(Object());
    if (std::exchange(_groupsAllow, allow) == allow) return;
    // The finger may have gone while it was off.
    if (allow) UpdateSelectionState();
    ShowCurrentState(false);
}

void Pressable::OnEnabled() {
    _groupsAllow = CanvasGroup::AllowInteraction(Object());
    ShowCurrentState(true);
}

void Pressable::EvaluateAndTransitionToSelectionState() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    UpdateSelectionState();
    ShowCurrentState(false);
}

}
