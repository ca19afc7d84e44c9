/*
 * Two buttons that show their state by switching objects on and off. One holds a flag, set through
 * SetOn or flipped when an animator state ends; the other holds a number that picks which groups
 * of objects are active.
 */
#include "ui/widgets/switches/StateButtons.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(UISwitchButton);
COMPONENT(OrnamentStateButton);

void UISwitchButton::OnEnabled() {
    UIButton::OnEnabled();
    SwitchGraphic(_isOn);
}

void UISwitchButton::SetOn(bool value, bool invokeOnValueChanged) {
    SwitchGraphic(value);
    // Compares with the former value, so _isOn is stored only afterwards. The event below is
    // raised even when nothing changed.
    if (value != _isOn) DoStateTransition(SelectionState::Normal, true);
    _isOn = value;
    if (invokeOnValueChanged) OnValueChanged.RaiseSafely(value);
}

void UISwitchButton::Animator_OnStateExit(Animator&, int, const std::string&) {
    _isOn = !_isOn;
    OnValueChanged.RaiseSafely(_isOn);
    // Reads the flag again, so a listener that has called SetOn meanwhile keeps its value.
    SwitchGraphic(_isOn);
}

void UISwitchButton::SwitchGraphic(bool value) {
    if (Animator* const animator = Object().Get<Animator>()) {
        animator->SetLayerWeight(0, !value);
        animator->SetLayerWeight(1, value);
    }
    if (_nodeOn) _nodeOn->SetActive(value);
    if (_nodeOff) _nodeOff->SetActive(!value);
}

// A value that no element has turns all the objects off.
void OrnamentStateButton::Set(int32_t value, bool sendCallback) {
    _state = value;
    for (const Element& element : _stateRoot) {
        for (const Ref<SceneObject>& object : element.Objects)
            if (object) object->SetActive(element.State == value);
    }
    if (sendCallback) OnValueChanged.RaiseSafely(*this);
}

}
