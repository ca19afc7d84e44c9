#pragma once

#include "platform/core/Event.h"
#include "ui/widgets/Control.h"

namespace Tovanel::UI {

struct RadioButtonColorBlock {
    static Color Grey(float value, float alpha = 255) { return Color(value, value, value, alpha) / 255.0f; }

    Color normalColor = Grey(245), pressedColor = Grey(200), clickedColor = Grey(225),
          selectedColor = Grey(255), disabledColor = Grey(200, 128);
    float colorMultiplier = 1;
    float fadeDuration = 0.1f;
    FIELDS(normalColor, pressedColor, clickedColor, selectedColor, disabledColor, colorMultiplier,
           fadeDuration);
};

struct RadioButtonSpriteState {
    Asset<Sprite> pressedSprite, clickedSprite, selectedSprite, disabledSprite;
    FIELDS(pressedSprite, clickedSprite, selectedSprite, disabledSprite);
};

struct RadioButtonAnimationTriggers {
    std::string normalTrigger = "Normal", pressedTrigger = "Pressed", clickedTrigger = "Clicked",
                selectedTrigger = "Selected", disabledTrigger = "Disabled";
    FIELDS(normalTrigger, pressedTrigger, clickedTrigger, selectedTrigger, disabledTrigger);
};

// One choice of a RadioGroup. The kit's bring their look along; others tint a graphic, swap its sprite or
// drive an animator.
class RadioButton : public Control {
  public:
    ENUM(TransitionType, (None, 0), (ColorTint, 1), (SpriteSwap, 2), (Animation, 3));
    // Clicked is selected too, by a tap.
    ENUM(SelectionState, (Normal, 0), (Pressed, 1), (Clicked, 2), (Selected, 3), (Disabled, 4));

    Event<RadioButton&> OnClick;

    bool IsSelected() const { return _isSelected; }
    void SetSelected(bool isSelected);
    SelectionState CurrentSelectionState() const { return _currentSelectionState; }

    Graphic* TargetGraphic() const { return _targetGraphic.Get(); }
    void SetTargetGraphic(Graphic* graphic) { Change(_targetGraphic, graphic); }
    void SetTransition(TransitionType transition) { Change(_transition, transition); }
    const RadioButtonColorBlock& Colors() const { return _colors; }
    void SetColors(const RadioButtonColorBlock& colors) { Change(_colors, colors); }
    const RadioButtonSpriteState& SpriteState() const { return _spriteState; }
    void SetSpriteState(const RadioButtonSpriteState& sprites) { Change(_spriteState, sprites); }
    void SetAnimationTriggers(const RadioButtonAnimationTriggers& names) {
        Change(_animationTriggers, names);
    }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    void OnCreated() override;
    void OnAnimated() override { ShowCurrentState(false); }
    void OnDisabled() override { InstantClearState(); }

    FIELDS_AFTER(Control, _invokeIfAlreadySelected, _targetGraphic, _transition, _colors, _spriteState,
                 _animationTriggers);

  protected:
    virtual void DoStateTransition(SelectionState state, bool instant);
    virtual void InstantClearState();

    void UpdateSelectionState() override;
    void ShowCurrentState(bool instant) override;

  private:
    template <class Field, class Value>
    void Change(Field& field, const Value& value) {
        field = value;
        ShowCurrentState(false);
    }
    bool IgnoresTaps(const PointerEvent& event) const;
    void Trigger(SelectionState state) const;

    bool _invokeIfAlreadySelected = false;
    // None is the graphic beside it.
    OptionalRef<Graphic> _targetGraphic;
    TransitionType _transition = TransitionType::ColorTint;
    RadioButtonColorBlock _colors;
    RadioButtonSpriteState _spriteState;
    RadioButtonAnimationTriggers _animationTriggers;

    SelectionState _currentSelectionState = SelectionState::Normal;
    // A tap that no state has followed yet.
    bool _isPointerClick = false;
    bool _isSelected = false;
};

}
