/*
 * Holds what a button or radio button needs to show its own state. Enums choose the kind of
 * transition, small structs hold the colours, sprites, materials or trigger names for the states,
 * and two classes built on Control keep these as settings. ButtonLook treats a background and an
 * icon separately and offers getters for the two graphics and the triggers. RadioButtonLook has
 * one target graphic, and its setters pass through one private template that stores the value and
 * shows the current state again. Subclasses join in by overriding the protected transition methods
 * and calling the base.
 */
#pragma once

#include <string>

#include "platform/scene/OptionalRef.h"
#include "platform/ui/Graphic.h"
#include "ui/widgets/Control.h"

// How a button or radio button can show its state without a StateLook beside it.
namespace Tovanel::UI {

// Disabled is 3 here but 4 in RadioButtonState, where Selected takes the 3, so a number from one
// enum must not be read as the other.
ENUM(ButtonState, (Normal, 0), (Pressed, 1), (Clicked, 2), (Disabled, 3));
// Clicked is selected too, by a tap.
ENUM(RadioButtonState, (Normal, 0), (Pressed, 1), (Clicked, 2), (Selected, 3), (Disabled, 4));

// Channels run from 0 to 1. Clicked has no colour of its own here, unlike in
// RadioButtonColorBlock.
struct UIColorState {
    Color normalColor{1, 1, 1, 1};
    // White at about half alpha, 128 / 255.0f = 0.502. The divisor must stay a float: as integers
    // 128 / 255 would be 0.
    Color pressedColor{1, 1, 1, 128 / 255.0f};
    Color disabledColor{100 / 255.0f, 100 / 255.0f, 100 / 255.0f, 1};
    float colorMultiplier = 1;
    float fadeDuration = 0.1f;
    FIELDS(normalColor, pressedColor, disabledColor, colorMultiplier, fadeDuration);
    bool operator==(const UIColorState&) const = default;
};

// Neither Normal nor Clicked has a sprite here, so code that shows those states must get the
// picture from elsewhere.
struct UISpriteState {
    Asset<Sprite> pressedSprite, disabledSprite;
    FIELDS(pressedSprite, disabledSprite);
    bool operator==(const UISpriteState&) const = default;
};

// Unlike the sprites, the materials include one for the normal state, so the way back from pressed
// or disabled is part of the settings.
struct UIMaterialState {
    Asset<Material> normalMaterial, pressedMaterial, disabledMaterial;
    FIELDS(normalMaterial, pressedMaterial, disabledMaterial);
    bool operator==(const UIMaterialState&) const = default;
};

// Tints or swaps a background and an icon, or drives the animator beside it.
class ButtonLook : public Control<ButtonState> {
  public:
    // With Animation the animator gets triggers, and no graphic is touched.
    ENUM(TransitionType, (None, 0), (Image, 1), (ColorTint, 2), (Animation, 3));
    // The numbers differ from TransitionType above: ColorTint is 1 here and 2 there. Convert by
    // name, not by number.
    ENUM(ImageTransition, (None, 0), (ColorTint, 1), (SpriteSwap, 2), (Animation, 3));
    ENUM(RichTextTransition, (None, 0), (Material, 1));
    // One name for each ButtonState value. The defaults are spelled like the states.
    struct AnimationTriggers {
        std::string normalTrigger = "Normal", pressedTrigger = "Pressed", clickedTrigger = "Clicked",
                    disabledTrigger = "Disabled";
        FIELDS(normalTrigger, pressedTrigger, clickedTrigger, disabledTrigger);
        bool operator==(const AnimationTriggers&) const = default;
    };

    Graphic* Background() const { return _background.Get(); }
    Graphic* Icon() const { return _icon.Get(); }
    // Nothing uses it yet.
    const AnimationTriggers& AnimTriggers() const { return _animationTriggers; }

    void OnCreated() override;

    FIELDS_AFTER(Control, _transition, _background, _backgroundTransition, _backgroundColors,
                 _backgroundSprites, _icon, _iconImageTransition, _iconImageColors, _iconImageSprites,
                 _iconTextTransition, _iconTextMaterials, _animationTriggers);

  protected:
    void DoStateTransition(SelectionState state, bool instant) override;
    void InstantClearState() override;
    float FadeSeconds() const;

  private:
    void ShowIcon(SelectionState state, bool instant);

    // Starts at None, whereas RadioButtonLook starts at ColorTint.
    TransitionType _transition = TransitionType::None;
    // None is the graphic beside it.
    OptionalRef<Graphic> _background;
    // Set apart from the icon's transition, so the background can tint while the icon swaps
    // sprites.
    ImageTransition _backgroundTransition = ImageTransition::None;
    UIColorState _backgroundColors;
    UISpriteState _backgroundSprites;
    // An image or a rich text.
    OptionalRef<Graphic> _icon;
    ImageTransition _iconImageTransition = ImageTransition::None;
    UIColorState _iconImageColors;
    UISpriteState _iconImageSprites;
    // The icon has two sets of settings because it can be either kind of graphic: the image ones
    // above, and this one with its materials for a rich text.
    RichTextTransition _iconTextTransition = RichTextTransition::None;
    UIMaterialState _iconTextMaterials;
    AnimationTriggers _animationTriggers;
};

// Gives each of the five radio states a colour, clicked and selected included.
struct RadioButtonColorBlock {
    // Takes value and alpha on a scale of 0 to 255 and divides both: Grey(200, 128) gives 0.784
    // grey at 0.502 alpha. An alpha of 1 would be nearly invisible, not opaque.
    static Color Grey(float value, float alpha = 255) { return Color(value, value, value, alpha) / 255.0f; }

    // Selected is full white and normal slightly darker, 245 / 255 = 0.961. Disabled has the same
    // grey as pressed and differs from it by its alpha alone.
    Color normalColor = Grey(245), pressedColor = Grey(200), clickedColor = Grey(225),
          selectedColor = Grey(255), disabledColor = Grey(200, 128);
    float colorMultiplier = 1;
    float fadeDuration = 0.1f;
    FIELDS(normalColor, pressedColor, clickedColor, selectedColor, disabledColor, colorMultiplier,
           fadeDuration);
    bool operator==(const RadioButtonColorBlock&) const = default;
};

// Normal has no sprite here, but clicked and selected each have one.
struct RadioButtonSpriteState {
    Asset<Sprite> pressedSprite, clickedSprite, selectedSprite, disabledSprite;
    FIELDS(pressedSprite, clickedSprite, selectedSprite, disabledSprite);
    bool operator==(const RadioButtonSpriteState&) const = default;
};

// Cannot be compared with ==, unlike the colour and sprite blocks. Change does not need that, as
// it stores without comparing.
struct RadioButtonAnimationTriggers {
    std::string normalTrigger = "Normal", pressedTrigger = "Pressed", clickedTrigger = "Clicked",
                selectedTrigger = "Selected", disabledTrigger = "Disabled";
    FIELDS(normalTrigger, pressedTrigger, clickedTrigger, selectedTrigger, disabledTrigger);
};

// Tints a graphic, swaps its sprite or drives the animator beside it.
class RadioButtonLook : public Control<RadioButtonState> {
  public:
    // Numbered differently from ButtonLook's enum of the same name: 1 is ColorTint here and Image
    // there.
    ENUM(TransitionType, (None, 0), (ColorTint, 1), (SpriteSwap, 2), (Animation, 3));

    // The reference is optional, so callers should be ready for null.
    Graphic* TargetGraphic() const { return _targetGraphic.Get(); }
    void SetTargetGraphic(Graphic* graphic) { Change(_targetGraphic, graphic); }
    TransitionType Transition() const { return _transition; }
    void SetTransition(TransitionType transition) { Change(_transition, transition); }
    const RadioButtonColorBlock& Colors() const { return _colors; }
    void SetColors(const RadioButtonColorBlock& colors) { Change(_colors, colors); }
    const RadioButtonSpriteState& SpriteState() const { return _spriteState; }
    void SetSpriteState(const RadioButtonSpriteState& sprites) { Change(_spriteState, sprites); }
    const RadioButtonAnimationTriggers& AnimationTriggers() const { return _animationTriggers; }
    void SetAnimationTriggers(const RadioButtonAnimationTriggers& names) {
        Change(_animationTriggers, names);
    }

    void OnCreated() override;
    // Does for animated values what Change does for the setters, since an animation does not pass
    // through those.
    void OnAnimated() override { ShowCurrentState(false); }

    FIELDS_AFTER(Control, _targetGraphic, _transition, _colors, _spriteState, _animationTriggers);

  protected:
    void DoStateTransition(SelectionState state, bool instant) override;
    void InstantClearState() override;

  private:
    // Stores and shows again even if the value is the same as before. Field and Value are separate
    // types because the target graphic is kept as an OptionalRef but comes in as a plain pointer.
    // Passing false asks for a transition that is not instant.
    template <class Field, class Value>
    void Change(Field& field, const Value& value) {
        field = value;
        ShowCurrentState(false);
    }
    void Trigger(SelectionState state) const;

    // None is the graphic beside it.
    OptionalRef<Graphic> _targetGraphic;
    TransitionType _transition = TransitionType::ColorTint;
    RadioButtonColorBlock _colors;
    RadioButtonSpriteState _spriteState;
    RadioButtonAnimationTriggers _animationTriggers;
};

}
