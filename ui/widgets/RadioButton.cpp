/*
 * Turns taps into a selection that stays. OnPointerUp notes the tap in a flag and raises OnClick;
 * UpdateSelectionState later consumes the flag, marks the button selected and reports Clicked
 * once. SetSelected sets the state directly and raises no event. Each transition goes both to the
 * look beside the button and to the button's own.
 */
#include "ui/widgets/RadioButton.h"

#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(RadioButton);

void RadioButton::SetSelected(bool isSelected) {
    _isSelected = isSelected;
    // Deselecting drops a tap still waiting, so an OnClick listener can refuse the selection this
    // way. Selecting leaves the flag as it was.
    _isPointerClick &= isSelected;
    _currentSelectionState = isSelected ? SelectionState::Selected : SelectionState::Normal;
    if (IsActiveAndEnabled()) ShowCurrentState(false);
}

bool RadioButton::IgnoresTaps(const PointerEvent& event) const {
    return event.Button != 0 || (_isSelected && !_invokeIfAlreadySelected);
}

void RadioButton::OnPointerDown(PointerEvent& event) {
    if (IgnoresTaps(event)) return;
    RadioButtonLook::OnPointerDown(event);
}

void RadioButton::OnPointerUp(PointerEvent& event) {
    // Done before the early returns: a button selected while the finger was down ignores the tap
    // but must not stay pressed.
    if (event.Button == 0) _isPointerDown = false;
    if (IgnoresTaps(event) || !IsActiveAndEnabled()) return;
    const SceneObject* const under = event.UnderFinger();
    const bool isTap = under && under->IsBelow(Object());
    if (!Interactable()) {
        if (isTap) OnDisableButtonClick.RaiseSafely();
        return;
    }
    if (isTap) {
        // Set before OnClick, so that listeners which deselect or hide the button find the tap
        // already noted.
        _isPointerClick = true;
        OnClick.RaiseSafely(*this);
    }
    EvaluateAndTransitionToSelectionState();
}

void RadioButton::UpdateSelectionState() {
    // Clears the flag as it reads it: the first update after a tap gives Clicked, the next one
    // Selected, or Pressed while held.
    const bool wasTapped = std::exchange(_isPointerClick, false);
    _isSelected |= wasTapped;
    using enum SelectionState;
    _currentSelectionState = wasTapped ? Clicked : IsPressed() ? Pressed : _isSelected ? Selected : Normal;
}

void RadioButton::DoStateTransition(SelectionState state, bool instant) {
    if (!Object().IsActiveInHierarchy()) return;
    using enum ControlState;
    // Indexed by the number of the radio state, so the order must match that enum: Clicked (2) and
    // Selected (3) both show as Selected, Disabled (4) comes last.
    constexpr ControlState Shown[] = {Normal, Pressed, Selected, Selected, Disabled};
    const bool isSelectedAndPressed = _isSelected && state == SelectionState::Pressed;
    ShowBeside(Object(), isSelectedAndPressed ? Selected : Shown[size_t(state)], instant);
    RadioButtonLook::DoStateTransition(state, instant);
}

void RadioButton::InstantClearState() {
    RadioButtonLook::InstantClearState();
    // A tap that has hidden it has selected it all the same.
    UpdateSelectionState();
}

}
