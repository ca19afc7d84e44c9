/*
 * Decides when a control shows its state again, and holds the helpers that change its look.
 * Setting the interactable flag, a change in the canvas groups and enabling all lead to
 * ShowCurrentState. That shows an active control as disabled while it can't be used, and otherwise
 * in the state last decided.
 */
#include "ui/widgets/Control.h"

#include "platform/animation/Animator.h"
#include "platform/core/Id.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Selection.h"

namespace Tovanel::UI {

void ShowBeside(const SceneObject& object, ControlState state, bool instant) {
    for (ShowsControlState* look : object.GetAll<ShowsControlState>()) look->ShowControlState(state, instant);
}

void Control::SetInteractable(bool interactable) {
    _interactable = interactable;
    if (interactable) {
        UpdateSelectionState();
    } else if (Selection::Selected() == &Object()) {
        // A control that can't be used must not stay selected.
        Selection::Select(nullptr);
    }
    ShowCurrentState(false);
}

void Control::OnCanvasGroupChanged() {
    const bool allow = CanvasGroup::AllowInteraction(Object());
    // Shows again only if the answer has changed, since a change in a group needn't matter to this
    // control.
    if (std::exchange(_groupsAllowInteraction, allow) != allow) ShowCurrentState(false);
}

void Control::OnEnabled() {
    // Read anew, as the kept answer may be out of date by now; the state is then shown without a
    // fade.
    _groupsAllowInteraction = CanvasGroup::AllowInteraction(Object());
    ShowCurrentState(true);
}

void Control::EvaluateAndTransitionToSelectionState() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    UpdateSelectionState();
    ShowCurrentState(false);
}

void Control::Tint(Graphic* graphic, const Color& color, float seconds) {
    if (graphic) seconds > 0 ? graphic->FadeTint(color, seconds) : graphic->SetTint(color);
}

void Control::SwapSprite(Graphic* graphic, const Asset<Sprite>& sprite) {
    // Only an image has a sprite to swap; another graphic, or none, is passed over.
    if (auto* image = dynamic_cast<Image*>(graphic)) image->SetOverrideSprite(sprite.Shared());
}

void Control::TriggerAnimation(const std::string& name, std::initializer_list<std::string_view> all) const {
    Animator* const animator = Object().Get<Animator>();
    if (!animator || !animator->IsActiveAndEnabled() || !animator->HasStates() || name.empty()) return;
    // A trigger that was set but not yet used up would otherwise still fire after the new one.
    for (const std::string_view trigger : all) animator->ResetTrigger(Id(trigger));
    animator->SetTrigger(Id(name));
}

}
