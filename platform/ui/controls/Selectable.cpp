/*
 * Turns whether a control can be used, is pressed or is selected into one state, and shows that
 * state on a graphic. The hooks change what the state is made of and then come to
 * ShowCurrentState, which hands the result of State to Show for a tint or a sprite. The button
 * adds a click, from the pointer or from Return.
 */
#include "platform/ui/controls/Selectable.h"

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Image.h"

namespace Platform {

COMPONENT(Selectable);
COMPONENT(PlainButton);

Graphic* Selectable::GetTarget() const { return _target ? _target.Get() : Object().Get<Graphic>(); }

void Selectable::OnPointerDown(PointerEvent& event) {
    Pressable::OnPointerDown(event);
    if (event.Button == 0 && IsInteractable()) Selection::Select(&Object());
}

void Selectable::OnSelect() {
    _selected = true;
    ShowCurrentState(false);
}

void Selectable::OnDeselect() {
    _selected = false;
    ShowCurrentState(false);
}

void Selectable::OnEnabled() {
    // The selection can end without a call, so the flag is read anew here and not kept from
    // before.
    _selected = Selection::Selected() == &Object();
    Pressable::OnEnabled();
}

void Selectable::OnDisabled() {
    Pressable::OnDisabled();
    _selected = false;
    // Goes to Show directly, since ShowCurrentState shows nothing for a component that is off.
    Show(SelectableState::Normal, true);
}

SelectableState Selectable::State() const {
    // The order is the precedence: a pressed one hides that it is selected, and a disabled one
    // hides both.
    if (!IsInteractable()) return SelectableState::Disabled;
    if (IsPressed()) return SelectableState::Pressed;
    return _selected ? SelectableState::Highlighted : SelectableState::Normal;
}

void Selectable::ShowCurrentState(bool instant) {
    if (IsActiveAndEnabled()) Show(State(), instant);
}

void Selectable::Show(SelectableState state, bool atOnce) {
    Graphic* const target = GetTarget();
    if (!target) return;
    // Both tables are indexed by the number of the state and must keep the order of the enum:
    // Pressed is 2 and takes the third entry.
    const Color* const colors[] = {&_colors.normal, &_colors.highlighted, &_colors.pressed,
                                   &_colors.disabled};
    const Asset<Sprite> none;
    const Asset<Sprite>* const sprites[] = {&none, &_sprites.highlighted, &_sprites.pressed,
                                            &_sprites.disabled};
    const auto index = size_t(state);
    if (_lookChange == LookChange::Tint) target->FadeTint(*colors[index], atOnce ? 0 : _colors.fadeSeconds);
    if (_lookChange == LookChange::Sprite)
        if (auto* const image = ComponentAs<Image>(target))
            image->SetOverrideSprite(sprites[index]->Shared());
}

void PlainButton::OnPointerClick(PointerEvent& event) {
    if (event.Button == 0) Click();
}

void PlainButton::OnSubmit() { Click(); }

void PlainButton::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    // A listener may destroy the button. The reference is then null, and the member with the calls
    // is not touched.
    const Ref<PlainButton> self = this;
    OnClick.RaiseSafely();
    if (!self) return;
    // Runs over a copy, since a call may change or destroy the owner of the list.
    for (const AuthoredCall& call : std::vector(_calls)) call.Run();
}

}
