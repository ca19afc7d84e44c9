/*
 * Small additions to the toggle: one swaps a sprite, one reports clicks and one plays sounds. The
 * first and last follow the toggle's Changed event.
 */
#include "ui/widgets/Toggles.h"

#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(SimpleToggle);
COMPONENT(ClickableToggle);
COMPONENT(ToggleSound);

void SimpleToggle::OnCreated() {
    if (!_toggle) _toggle = Object().Get<Toggle>();
    if (!_image) _image = Object().Get<Image>();
}

void SimpleToggle::OnEnabled() {
    // Shows the present value first, as the subscription tells only of later changes.
    OnToggleValueChanged(_toggle->IsOn());
    _changes = _toggle->Changed.Add(Bind<&SimpleToggle::OnToggleValueChanged>(this));
}

void SimpleToggle::OnToggleValueChanged(bool isOn) {
    _image->SetSprite((isOn ? _toggleOnSprite : _toggleOffSprite).Shared());
}

void ClickableToggle::OnPointerClick(PointerEvent& event) {
    // Handlers run by the base call may destroy this toggle; the reference then turns null and
    // OnClicked is not touched.
    const Ref<ClickableToggle> self = this;
    Toggle::OnPointerClick(event);
    if (self && OnClicked) OnClicked();
}

void ToggleSound::OnCreated() {
    if (Toggle* const toggle = Object().Get<Toggle>())
        toggle->Changed += Bind<&ToggleSound::OnValueChanged>(this);
}

void ToggleSound::OnValueChanged(bool isOn) { PlayUISound(isOn ? onSoundName : offSoundName); }

}
