#pragma once

#include "platform/core/Event.h"
#include "platform/core/Format.h"
#include "platform/scene/Calls.h"
#include "platform/ui/controls/Selection.h"
#include "ui/widgets/Control.h"

namespace Tovanel::UI {

struct UIColorState {
    Color normalColor{1, 1, 1, 1};
    Color pressedColor{1, 1, 1, 128 / 255.0f};
    Color disabledColor{100 / 255.0f, 100 / 255.0f, 100 / 255.0f, 1};
    float colorMultiplier = 1;
    float fadeDuration = 0.1f;
    FIELDS(normalColor, pressedColor, disabledColor, colorMultiplier, fadeDuration);
};

struct UISpriteState {
    Asset<Sprite> pressedSprite, disabledSprite;
    FIELDS(pressedSprite, disabledSprite);
};

struct UIMaterialState {
    Asset<Material> normalMaterial, pressedMaterial, disabledMaterial;
    FIELDS(normalMaterial, pressedMaterial, disabledMaterial);
};

// A button that clicks once: the click sets a latch, and no other comes until ResetTrigger. Screens bind it
// by Wire (ui/widgets/Wire.h), which sees to that. The kit's buttons bring their look along; others can tint
// or swap a background and an icon, or drive an animator.
class UIButton : public Control, public TakesPointerClick, public TakesSubmit {
  public:
    ENUM(SelectionState, (Normal, 0), (Pressed, 1), (Clicked, 2), (Disabled, 3));
    // With Animation the animator beside it gets triggers, and no graphic is touched.
    ENUM(TransitionType, (None, 0), (Image, 1), (ColorTint, 2), (Animation, 3));
    ENUM(ImageTransition, (None, 0), (ColorTint, 1), (SpriteSwap, 2), (Animation, 3));
    ENUM(RichTextTransition, (None, 0), (Material, 1));
    struct AnimationTriggers {
        std::string normalTrigger = "Normal", pressedTrigger = "Pressed", clickedTrigger = "Clicked",
                    disabledTrigger = "Disabled";
        FIELDS(normalTrigger, pressedTrigger, clickedTrigger, disabledTrigger);
    };

    Event<> OnClick;
    // A click while it is off, for telling the player why.
    Event<> OnDisableButtonClick;
    // Answers each of those with a short notification.
    void AddDisableButtonClickMessage(int32_t masterSimpleNotificationId,
                                      std::vector<FormatArgument> formatParameter = {});

    // Whether it clicked.
    bool Press();
    void ResetTrigger() { _isTriggered = false; }
    // So that a double tap stays one click. Asking again meanwhile changes nothing.
    void ResetTriggerAfter(double realSeconds);
    bool IsTriggered() const { return _isTriggered; }
    Routine<> WaitForTriggered();

    SelectionState CurrentSelectionState() const { return _currentSelectionState; }
    Graphic* Background() const { return _background.Get(); }
    Graphic* Icon() const { return _icon.Get(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { InstantClearState(); }

    FIELDS_AFTER(Control, _clicked, _sound, _transition, _background, _backgroundTransition,
                 _backgroundColors, _backgroundSprites, _icon, _iconImageTransition, _iconImageColors,
                 _iconImageSprites, _iconTextTransition, _iconTextMaterials, _animationTriggers);
    CALLS(ResetTrigger);

  protected:
    virtual void DoStateTransition(SelectionState state, bool instant);
    virtual void InstantClearState();

    void UpdateSelectionState() override;
    void ShowCurrentState(bool instant) override;

  private:
    void ShowIcon(SelectionState state, bool instant);
    Routine<> Flash();

    // Authored calls. A button that has some arms itself again, as if it were wired.
    std::vector<AuthoredCall> _clicked;
    std::string _sound;
    TransitionType _transition = TransitionType::None;
    // None is the graphic beside it.
    OptionalRef<Graphic> _background;
    ImageTransition _backgroundTransition = ImageTransition::None;
    UIColorState _backgroundColors;
    UISpriteState _backgroundSprites;
    // An image or a rich text.
    OptionalRef<Graphic> _icon;
    ImageTransition _iconImageTransition = ImageTransition::None;
    UIColorState _iconImageColors;
    UISpriteState _iconImageSprites;
    RichTextTransition _iconTextTransition = RichTextTransition::None;
    UIMaterialState _iconTextMaterials;
    AnimationTriggers _animationTriggers;

    SelectionState _currentSelectionState = SelectionState::Normal;
    bool _isTriggered = false;
    Animation _rearm;
};

// Arms a button again after every click, for one that no screen wires.
class UIResetTrigger final : public Component, public TakesPointerClick {
  public:
    // None is the one beside it.
    OptionalRef<UIButton> button;
    float interval = 0.2f;
    FIELDS(button, interval);

    void OnPointerClick(PointerEvent& event) override;
};

}
