#include "ui/widgets/RadioButton.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Image.h"

namespace Tovanel::UI {

COMPONENT(RadioButton);

namespace {

using State = RadioButton::SelectionState;

// In the order of the states.
template <class T>
T Choose(State state, std::initializer_list<T> values) {
    return values.begin()[size_t(state)];
}

}

void RadioButton::OnCreated() {
    if (!_targetGraphic) _targetGraphic = Object().Get<Graphic>();
}

void RadioButton::SetSelected(bool isSelected) {
    _isSelected = isSelected;
    _isPointerClick &= isSelected;
    _currentSelectionState = isSelected ? State::Selected : State::Normal;
    if (IsActiveAndEnabled()) ShowCurrentState(false);
}

bool RadioButton::IgnoresTaps(const PointerEvent& event) const {
    return event.Button != 0 || (_isSelected && !_invokeIfAlreadySelected);
}

void RadioButton::OnPointerDown(PointerEvent& event) {
    if (IgnoresTaps(event)) return;
    _isPointerDown = true;
    EvaluateAndTransitionToSelectionState();
}

void RadioButton::OnPointerUp(PointerEvent& event) {
    if (event.Button == 0) _isPointerDown = false;
    if (IgnoresTaps(event) || !Interactable() || !IsActiveAndEnabled()) return;
    if (const SceneObject* under = event.UnderFinger(); under && under->IsBelow(Object())) {
        _isPointerClick = true;
        OnClick.RaiseSafely(*this);
    }
    EvaluateAndTransitionToSelectionState();
}

void RadioButton::UpdateSelectionState() {
    const bool wasTapped = std::exchange(_isPointerClick, false);
    _isSelected |= wasTapped;
    _currentSelectionState = wasTapped     ? State::Clicked
                             : IsPressed() ? State::Pressed
                             : _isSelected ? State::Selected
                                           : State::Normal;
}

void RadioButton::ShowCurrentState(bool instant) {
    DoStateTransition(IsActiveAndEnabled() && !IsInteractable() ? State::Disabled : _currentSelectionState,
                      instant);
}

void RadioButton::DoStateTransition(SelectionState state, bool instant) {
    if (!Object().IsActiveInHierarchy()) return;
    using enum ControlState;
    ShowBeside(Object(),
               Choose(state, {Normal, _isSelected ? Selected : Pressed, Selected, Selected, Disabled}),
               instant);
    if (_transition == TransitionType::ColorTint) {
        const Color color = Choose(state, {_colors.normalColor, _colors.pressedColor, _colors.clickedColor,
                                           _colors.selectedColor, _colors.disabledColor});
        Tint(_targetGraphic.Get(), color * _colors.colorMultiplier, instant ? 0 : _colors.fadeDuration);
    } else if (_transition == TransitionType::SpriteSwap) {
        const auto& [pressed, clicked, selected, disabled] = _spriteState;
        SwapSprite(_targetGraphic.Get(),
                   Choose<Asset<Sprite>>(state, {{}, pressed, clicked, selected, disabled}));
    } else if (_transition == TransitionType::Animation) {
        Trigger(state);
    }
}

void RadioButton::Trigger(SelectionState state) const {
    const auto& [normal, pressed, clicked, selected, disabled] = _animationTriggers;
    TriggerAnimation(Choose(state, {normal, pressed, clicked, selected, disabled}),
                     {normal, pressed, clicked, selected, disabled});
}

void RadioButton::InstantClearState() {
    _isPointerDown = false;
    // A tap that has hidden it has selected it all the same.
    UpdateSelectionState();
    if (_transition == TransitionType::ColorTint) Tint(_targetGraphic.Get(), Color(1), 0);
    if (_transition == TransitionType::SpriteSwap) SwapSprite(_targetGraphic.Get(), {});
    if (_transition == TransitionType::Animation) Trigger(State::Normal);
}

}
