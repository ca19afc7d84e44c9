/*
 * Holds a toggle that reports its changes and a panel that animates its height, neither of which
 * refers to the other. The panel is told only that something changed and flips its own
 * CurrentState, so the two agree only while every change of the toggle reaches it.
 */
#include "ui/widgets/switches/Accordion.h"

#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/LayoutGroup.h"

namespace Tovanel::UI {

COMPONENT(AccordionToggle);
COMPONENT(AccordionViewPort);

void AccordionToggle::SetOn(bool isOn, bool sendCallback) {
    // Setting the value it already has ends here, with no turn and no callbacks.
    if (std::exchange(_isOn, isOn) == isOn) return;
    _turn.Kill();
    if (_icon)
        _turn = AnimateLocalRotation(_icon->Object(), isOn ? OnRotation : OffRotation, AnimationDuration);
    // A silent change has still turned the icon.
    if (!sendCallback) return;
    OnValueChanged.RaiseSafely(isOn);
    for (const AuthoredCall& call : _changed) call.Run();
}

void AccordionToggle::OnPointerClick(PointerEvent& event) {
    if (event.Button == 0) OnSubmit();
}

void AccordionToggle::OnSubmit() {
    if (IsActiveAndEnabled() && IsInteractable()) SetOn(!_isOn);
}

void AccordionViewPort::OnControllerValueChanged() {
    ForceOperateAccordion(CurrentState == AccordionState::Closed ? AccordionState::Opened
                                                                 : AccordionState::Closed);
}

void AccordionViewPort::OperateAccordion(AccordionState state) {
    if (state != CurrentState) ForceOperateAccordion(state);
}

// The state changes at once and the height follows, so a call in the middle of a fold reverses it
// from the height reached so far. The former animations are killed first, or two would write the
// same height and rotation.
void AccordionViewPort::ForceOperateAccordion(AccordionState state) {
    const bool opens = state == AccordionState::Opened;
    if (!opens && state != AccordionState::Closed) return;
    CurrentState = state;
    _fold.Kill();
    _turn.Kill();
    _fold = Animate([this] { return _panel->SizeDelta().y; }, [this](float height) { SetHeight(height); },
                    opens ? GetExpandedHeight() : -1, _motionTime)
                .Target(this);
    if (_statusIcon) _turn = AnimateLocalRotation(*_statusIcon, {0, 0, opens ? 180 : 360}, _motionTime);
}

// Runs the opening again, toward the height that the contents want now.
void AccordionViewPort::UpdateAccordion() {
    if (CurrentState == AccordionState::Opened) ForceOperateAccordion(CurrentState);
}

// Closing ends at -1, which the panel takes as it is, while the layout element gets 0.
void AccordionViewPort::SetHeight(float height) {
    _panel->SetSizeDelta({_panel->SizeDelta().x, height});
    // In a column, what stands below it follows.
    if (LayoutElement* const element = _panel->Object().Get<LayoutElement>())
        element->SetFixed(1, std::max(height, 0.0f));
}

float AccordionViewPort::GetExpandedHeight() const {
    // A layout group counts even while inactive; without one, the panel's own preferred size
    // decides.
    LayoutGroup* const contents = _panel->Object().GetBelow<LayoutGroup>(Inactive::Include);
    return contents ? contents->Wish(1).Preferred : PreferredSize(_panel->Object()).y;
}

}
