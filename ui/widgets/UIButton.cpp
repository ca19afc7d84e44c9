/*
 * Turns pointer clicks and submits into single clicks. Both go through Press, which sets the latch
 * _isTriggered, runs the authored calls and then raises OnClick. The latch stays until
 * ResetTrigger, called directly or by the timer _rearm. The remaining methods keep the visible
 * state in step with this.
 */
#include "ui/widgets/UIButton.h"

#include "data/events/DialogEvents.h"
#include "platform/core/Waits.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(UIButton);
COMPONENT(UIResetTrigger);

void UIButton::OnEnabled() {
    _currentSelectionState = SelectionState::Normal;
    ButtonLook::OnEnabled();
}

bool UIButton::Press() {
    if (!IsActiveAndEnabled()) return false;
    if (!IsInteractable()) {
        OnDisableButtonClick.RaiseSafely();
        return false;
    }
    // Tests and sets the latch in one step, before any call runs, so a call that presses this
    // button again gets false.
    if (std::exchange(_isTriggered, true)) return false;
    // What was asked for after a former click is not for this one.
    _rearm.Kill();
    PlayUISound(_sound);
    // Asked for before the calls run. While this timer is pending, a call that asks for another
    // interval changes nothing.
    if (!_clicked.empty()) ResetTriggerAfter(RearmSeconds);
    for (const AuthoredCall& call : _clicked) call.Run();
    OnClick.RaiseSafely();
    return true;
}

void UIButton::ResetTriggerAfter(double realSeconds) {
    if (!_rearm.IsActive()) _rearm = CallAfter(realSeconds, Bind<&UIButton::ResetTrigger>(this)).RealTime();
}

Routine<> UIButton::WaitForTriggered() {
    co_await Until([this] { return _isTriggered; });
}

void UIButton::AddDisableButtonClickMessage(int32_t masterSimpleNotificationId,
                                            std::vector<FormatArgument> formatParameter) {
    OnDisableButtonClick +=
        [=] { Events::SimpleNotificationEvent::Post(masterSimpleNotificationId, formatParameter); };
}

// Press kills a pending timer, so asking before it would be lost; hence the wait for a later turn.
// The interval is copied at the click.
void UIResetTrigger::OnPointerClick(PointerEvent&) {
    UIButton* const target = button ? button.Get() : Object().Get<UIButton>();
    // In whichever order the two hear of the click.
    if (target)
        CallAfter(0, WhileAlive(*target, [target, after = interval] { target->ResetTriggerAfter(after); }));
}

void UIButton::OnPointerClick(PointerEvent& event) {
    // The calls made by Press may destroy this object, so that is checked before its look is
    // touched.
    if (event.Button != 0 || !Press() || Object().IsDying()) return;
    _currentSelectionState = SelectionState::Clicked;
    ShowCurrentState(false);
}

void UIButton::OnSubmit() {
    Press();
    // Checked after Press, since the click may have turned the button off. A submit that the latch
    // swallowed still flashes.
    if (IsActiveAndEnabled() && IsInteractable()) Start(Flash());
}

Routine<> UIButton::Flash() {
    DoStateTransition(SelectionState::Pressed, false);
    co_await RealSeconds(FadeSeconds());
    ShowCurrentState(false);
}

// Clicked is not kept here, so the next update ends it.
void UIButton::UpdateSelectionState() {
    _currentSelectionState = IsPressed() ? SelectionState::Pressed : SelectionState::Normal;
}

void UIButton::DoStateTransition(SelectionState state, bool instant) {
    if (!Object().IsActiveInHierarchy()) return;
    using enum ControlState;
    // The look beside knows three states: Clicked, for one, shows there as Normal, while
    // ButtonLook gets the state itself.
    ShowBeside(Object(),
               state == SelectionState::Pressed    ? Pressed
               : state == SelectionState::Disabled ? Disabled
                                                   : Normal,
               instant);
    ButtonLook::DoStateTransition(state, instant);
}

}
