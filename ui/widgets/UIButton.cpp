#include "ui/widgets/UIButton.h"

#include "data/events/DialogEvents.h"
#include "foundation/numbers/ColorExtensions.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/RichText.h"
#include "platform/ui/Image.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(UIButton);
COMPONENT(UIResetTrigger);

namespace {

using State = UIButton::SelectionState;

constexpr float NormalIconAlpha = 1, PressedIconAlpha = 0.5f;

template <class T>
const T& Choose(State state, const T& normal, const T& pressed, const T& disabled) {
    return state == State::Pressed ? pressed : state == State::Disabled ? disabled : normal;
}

Color ColorOf(State state, const UIColorState& colors) {
    return Choose(state, colors.normalColor, colors.pressedColor, colors.disabledColor);
}

Asset<Sprite> SpriteOf(State state, const UISpriteState& sprites) {
    return Choose(state, {}, sprites.pressedSprite, sprites.disabledSprite);
}

}

void UIButton::OnCreated() {
    if (!_background) _background = Object().Get<Graphic>();
}

void UIButton::OnEnabled() {
    _currentSelectionState = State::Normal;
    Control::OnEnabled();
}

bool UIButton::Press() {
    if (!IsActiveAndEnabled()) return false;
    if (!IsInteractable()) {
        OnDisableButtonClick.RaiseSafely();
        return false;
    }
    if (std::exchange(_isTriggered, true)) return false;
    // What was asked for after a former click is not for this one.
    _rearm.Kill();
    PlayUISound(_sound);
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

void UIResetTrigger::OnPointerClick(PointerEvent&) {
    UIButton* const target = button ? button.Get() : Object().Get<UIButton>();
    // In whichever order the two hear of the click.
    if (target)
        CallAfter(0, WhileAlive(*target, [target, after = interval] { target->ResetTriggerAfter(after); }));
}

void UIButton::OnPointerDown(PointerEvent& event) {
    if (event.Button != 0) return;
    _isPointerDown = true;
    EvaluateAndTransitionToSelectionState();
}

void UIButton::OnPointerUp(PointerEvent& event) {
    if (event.Button != 0) return;
    _isPointerDown = false;
    EvaluateAndTransitionToSelectionState();
}

void UIButton::OnPointerClick(PointerEvent& event) {
    if (event.Button != 0 || !Press() || Object().IsDying()) return;
    _currentSelectionState = State::Clicked;
    ShowCurrentState(false);
}

void UIButton::OnSubmit() {
    Press();
    if (IsActiveAndEnabled() && IsInteractable()) Start(Flash());
}

Routine<> UIButton::Flash() {
    DoStateTransition(State::Pressed, false);
    co_await RealSeconds(std::max(_backgroundColors.fadeDuration, _iconImageColors.fadeDuration));
    ShowCurrentState(false);
}

void UIButton::UpdateSelectionState() {
    _currentSelectionState = IsPressed() ? State::Pressed : State::Normal;
}

void UIButton::ShowCurrentState(bool instant) {
    DoStateTransition(IsActiveAndEnabled() && !IsInteractable() ? State::Disabled : _currentSelectionState,
                      instant);
}

void UIButton::DoStateTransition(SelectionState state, bool instant) {
    if (!Object().IsActiveInHierarchy()) return;
    ShowBeside(Object(), Choose(state, ControlState::Normal, ControlState::Pressed, ControlState::Disabled),
               instant);
    if (!_background && !_icon) return;
    if (_transition == TransitionType::Animation) {
        const auto& [normal, pressed, clicked, disabled] = _animationTriggers;
        return TriggerAnimation(state == State::Clicked ? clicked : Choose(state, normal, pressed, disabled),
                                {normal, pressed, clicked, disabled});
    }
    if (_backgroundTransition == ImageTransition::SpriteSwap) {
        SwapSprite(_background.Get(), SpriteOf(state, _backgroundSprites));
    } else if (_backgroundTransition == ImageTransition::ColorTint) {
        Tint(_background.Get(), ColorOf(state, _backgroundColors) * _backgroundColors.colorMultiplier,
             instant ? 0 : _backgroundColors.fadeDuration);
    }
    ShowIcon(state, instant);
}

void UIButton::ShowIcon(SelectionState state, bool instant) {
    const float alpha = state == State::Pressed ? PressedIconAlpha : NormalIconAlpha;
    if (_icon.IsExactly<RichText>()) {
        const auto& [normal, pressed, disabled] = _iconTextMaterials;
        const Asset<Material>& material = Choose(state, normal, pressed, disabled);
        if (_iconTextTransition == RichTextTransition::Material && material)
            _icon->SetMaterial(material.Shared());
    } else if (!_icon.IsExactly<Image>()) {
        return;
    } else if (_iconImageTransition == ImageTransition::SpriteSwap) {
        SwapSprite(_icon.Get(), SpriteOf(state, _iconImageSprites));
    } else {
        if (_iconImageTransition != ImageTransition::ColorTint) return;
        const Color color = ColorOf(state, _iconImageColors);
        return Tint(_icon.Get(),
                    (state == State::Disabled ? color : Foundation::Alpha(color, alpha)) *
                        _iconImageColors.colorMultiplier,
                    instant ? 0 : _iconImageColors.fadeDuration);
    }
    _icon->SetColor(Foundation::Alpha(_icon->GetColor(), alpha));
}

void UIButton::InstantClearState() {
    _isPointerDown = false;
    const auto clear = [](Graphic* graphic, ImageTransition transition) {
        if (transition == ImageTransition::SpriteSwap) SwapSprite(graphic, {});
        if (transition == ImageTransition::ColorTint) Tint(graphic, Color(1), 0);
    };
    clear(_background.Get(), _backgroundTransition);
    if (!_icon) return;
    clear(_icon.Get(), _iconImageTransition);
    if (_iconTextTransition == RichTextTransition::Material && _iconTextMaterials.normalMaterial)
        _icon->SetMaterial(_iconTextMaterials.normalMaterial.Shared());
    _icon->SetColor(Foundation::Alpha(_icon->GetColor(), NormalIconAlpha));
}

}
