/*
 * Holds a value that is on or off, shows it with a graphic and keeps the toggles of a group apart.
 * Clicks and code both end in Switch, which turns the others of the group off before it reports
 * its own change.
 */
#include "platform/ui/controls/Toggle.h"

#include <algorithm>

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(Toggle);
COMPONENT(ToggleGroup);

void Toggle::Set(bool on) { Switch(on, false); }
void Toggle::SetSilently(bool on) { Switch(on, true); }

void Toggle::ShowCheck(bool on) {
    if (!_check) return;
    _check->SetEnabled(on);
    // On the toggle's own object the children are the toggle's own as well, and they stay as they
    // are.
    if (&_check->Object() == &Object()) return;
    for (SceneObject* child : _check->Object().Children()) child->SetActive(on);
}

void Toggle::Switch(bool on, bool silently) {
    ShowCheck(on);
    // Stored before anyone is told, so a listener that sets the same value again ends here.
    if (std::exchange(_isOn, on) == on) return;
    const Ref<Toggle> self = this;
    if (on && _group) {
        // Runs over a copy, since listeners of the others may change the group.
        for (const Ref<Toggle>& other : std::vector(_group->_toggles))
            if (other && other != this) other->Switch(false, silently);
    }
    if (silently || !self) return;
    const std::vector<AuthoredCall> calls = _calls;
    Changed.RaiseSafely(on);
    if (self)
        for (const AuthoredCall& call : calls) call.Run();
}

void Toggle::SetGroup(ToggleGroup* group) {
    // Also done when the group stays the same, so that enabling again does not enter the toggle
    // twice.
    if (_group) std::erase_if(_group->_toggles, [&](const Ref<Toggle>& toggle) { return toggle == this; });
    _group = group;
    if (!group) return;
    // Looked up before this one joins, or it would find itself. Whichever was on in the group
    // before stays on.
    const bool anotherIsOn = std::ranges::any_of(
        group->_toggles, [](const Ref<Toggle>& toggle) { return toggle && toggle->_isOn; });
    group->_toggles.emplace_back(this);
    if (_isOn && anotherIsOn) Set(false);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.Button != 0 || !IsActiveAndEnabled() || !IsInteractable()) return;
    if (_isOn && _group && !_group->allowNone) return;
    Set(!_isOn);
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    SetGroup(_group.Get());
    ShowCheck(_isOn);
}

}
