/*
 * Turns the state of a button or radio button into what is seen: a tint, a swapped sprite, a text
 * material or an animator trigger, as the transition fields say. DoStateTransition applies one
 * state, and InstantClearState takes tints and sprites back at once. A button drives a background
 * and an icon, each with its own transition, while a radio button drives one graphic.
 */
#include "ui/widgets/OwnLooks.h"

#include <initializer_list>

#include "foundation/numbers/ColorExtensions.h"
#include "platform/animation/Animator.h"
#include "platform/core/Id.h"
#include "platform/text/RichText.h"
#include "platform/ui/Image.h"

namespace Tovanel::UI {

namespace {

constexpr float NormalIconAlpha = 1, PressedIconAlpha = 0.5f;

// In the order of the states.
template <class T>
T Choose(RadioButtonState state, std::initializer_list<T> values) {
    // The state's number is the index, so a list needs its values as normal, pressed, clicked,
    // selected, disabled. A change in the enum's order must be made in the lists too.
    return values.begin()[size_t(state)];
}

// A clicked button looks as a normal one.
template <class T>
const T& Choose(ButtonState state, const T& normal, const T& pressed, const T& disabled) {
    return state == ButtonState::Pressed ? pressed : state == ButtonState::Disabled ? disabled : normal;
}

Color ColorOf(ButtonState state, const UIColorState& colors) {
    return Choose(state, colors.normalColor, colors.pressedColor, colors.disabledColor);
}

// The normal state has no sprite of its own here: an empty override leaves the image with the one
// it was given.
Asset<Sprite> SpriteOf(ButtonState state, const UISpriteState& sprites) {
    return Choose(state, {}, sprites.pressedSprite, sprites.disabledSprite);
}

void Tint(Graphic* graphic, const Color& color, float seconds) {
    if (graphic) graphic->FadeTint(color, seconds);
}

void SwapSprite(Graphic* graphic, const Asset<Sprite>& sprite) {
    if (auto* image = dynamic_cast<Image*>(graphic)) image->SetOverrideSprite(sprite.Shared());
}

void TriggerAnimation(const SceneObject& object, const std::string& name,
                      std::initializer_list<std::string_view> all) {
    Animator* const animator = object.Get<Animator>();
    // An empty name is allowed, for a state without an animation; it leaves the older triggers as
    // they are.
    if (!animator || !animator->IsActiveAndEnabled() || !animator->HasStates() || name.empty()) return;
    for (const std::string_view trigger : all) animator->ResetTrigger(Id(trigger));
    animator->SetTrigger(Id(name));
}

}

void ButtonLook::OnCreated() {
    // Only the background falls back to the graphic on the object; an icon has to be named.
    if (!_background) _background = Object().Get<Graphic>();
}

// The longer of the two fades: 0.1 and 0.3 give 0.3. It doesn't ask whether either part is tinted
// at all.
float ButtonLook::FadeSeconds() const {
    return std::max(_backgroundColors.fadeDuration, _iconImageColors.fadeDuration);
}

void ButtonLook::DoStateTransition(SelectionState state, bool instant) {
    // This holds for an animated button too: without a background and an icon its triggers aren't
    // set.
    if (!_background && !_icon) return;
    if (_transition == TransitionType::Animation) {
        const auto& [normal, pressed, clicked, disabled] = _animationTriggers;
        // Only an animation has a look for a click. Choose would give the normal one, so the click
        // is picked out before it.
        return TriggerAnimation(
            Object(), state == ButtonState::Clicked ? clicked : Choose(state, normal, pressed, disabled),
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

// What an icon can change depends on its exact type: a RichText its material, an Image its sprite
// or tint. Other graphics, derived types among them, are left alone.
void ButtonLook::ShowIcon(SelectionState state, bool instant) {
    const float alpha = state == ButtonState::Pressed ? PressedIconAlpha : NormalIconAlpha;
    if (_icon.IsExactly<RichText>()) {
        const auto& [normal, pressed, disabled] = _iconTextMaterials;
        const Asset<Material>& material = Choose(state, normal, pressed, disabled);
        // A state without a material keeps the one that is there.
        if (_iconTextTransition == RichTextTransition::Material && material)
            _icon->SetMaterial(material.Shared());
    } else if (!_icon.IsExactly<Image>()) {
        return;
    } else if (_iconImageTransition == ImageTransition::SpriteSwap) {
        SwapSprite(_icon.Get(), SpriteOf(state, _iconImageSprites));
    } else {
        if (_iconImageTransition != ImageTransition::ColorTint) return;
        const Color color = ColorOf(state, _iconImageColors);
        // Here the alpha goes into the tint, in place of the one in the chosen color; only the
        // disabled color keeps its own. It returns so that the alpha isn't put into the graphic's
        // color as well.
        return Tint(_icon.Get(),
                    (state == ButtonState::Disabled ? color : Foundation::Alpha(color, alpha)) *
                        _iconImageColors.colorMultiplier,
                    instant ? 0 : _iconImageColors.fadeDuration);
    }
    // For text and for images that swap sprites. The alpha is set and not multiplied, so presses
    // don't add up: 0.5 while pressed, 1 in any other state.
    _icon->SetColor(Foundation::Alpha(_icon->GetColor(), alpha));
}

void ButtonLook::InstantClearState() {
    Control::InstantClearState();
    // Goes by the transition, so that a graphic whose tint or sprite isn't driven from here is not
    // touched.
    const auto clear = [](Graphic* graphic, ImageTransition transition) {
        if (transition == ImageTransition::SpriteSwap) SwapSprite(graphic, {});
        if (transition == ImageTransition::ColorTint) Tint(graphic, Color(1), 0);
    };
    clear(_background.Get(), _backgroundTransition);
    if (!_icon) return;
    clear(_icon.Get(), _iconImageTransition);
    if (_iconTextTransition == RichTextTransition::Material && _iconTextMaterials.normalMaterial)
        _icon->SetMaterial(_iconTextMaterials.normalMaterial.Shared());
    // Comes for any icon, whatever its transition, so an icon that was authored half transparent
    // is opaque after this.
    _icon->SetColor(Foundation::Alpha(_icon->GetColor(), NormalIconAlpha));
}

void RadioButtonLook::OnCreated() {
    // Without a named graphic the one on the object is driven.
    if (!_targetGraphic) _targetGraphic = Object().Get<Graphic>();
}

void RadioButtonLook::DoStateTransition(SelectionState state, bool instant) {
    if (_transition == TransitionType::ColorTint) {
        // Unlike a button, a radio button has its own color for clicked and for selected.
        const Color color = Choose(state, {_colors.normalColor, _colors.pressedColor, _colors.clickedColor,
                                           _colors.selectedColor, _colors.disabledColor});
        Tint(_targetGraphic.Get(), color * _colors.colorMultiplier, instant ? 0 : _colors.fadeDuration);
    } else if (_transition == TransitionType::SpriteSwap) {
        // Four sprites for five states: the empty one put first below stands for normal and keeps
        // the others at their index.
        const auto& [pressed, clicked, selected, disabled] = _spriteState;
        SwapSprite(_targetGraphic.Get(),
                   Choose<Asset<Sprite>>(state, {{}, pressed, clicked, selected, disabled}));
    } else if (_transition == TransitionType::Animation) {
        Trigger(state);
    }
}

// Used for a change of state and for clearing. The names are given twice, once to choose from by
// index and once to reset them all.
void RadioButtonLook::Trigger(SelectionState state) const {
    const auto& [normal, pressed, clicked, selected, disabled] = _animationTriggers;
    TriggerAnimation(Object(), Choose(state, {normal, pressed, clicked, selected, disabled}),
                     {normal, pressed, clicked, selected, disabled});
}

void RadioButtonLook::InstantClearState() {
    Control::InstantClearState();
    if (_transition == TransitionType::ColorTint) Tint(_targetGraphic.Get(), Color(1), 0);
    if (_transition == TransitionType::SpriteSwap) SwapSprite(_targetGraphic.Get(), {});
    // An animator has no tint or sprite to take back, so it is sent to its normal state, if it is
    // active.
    if (_transition == TransitionType::Animation) Trigger(SelectionState::Normal);
}

}
