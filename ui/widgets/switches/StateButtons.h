#pragma once

#include "ui/widgets/UIButton.h"
#include "ui/widgets/helpers/SendAnimatorEvents.h"

// Buttons that show a state of their owner's.
namespace Tovanel::UI {

// Is on or off: the second layer of its animator and one object show the one, the first layer and another
// object the other. A click changes nothing by itself; it flips when a state that reports to it ends.
class UISwitchButton final : public UIButton, public IAnimatorEvent_OnStateExit {
  public:
    Event<bool> OnValueChanged;

    bool IsOn() const { return _isOn; }
    // It tells also of a value that it had already.
    void SetOn(bool value, bool invokeOnValueChanged = true);

    void Animator_OnStateExit(Animator& animator, int layer, const std::string& name) override;
    void OnEnabled() override;

    FIELDS_AFTER(UIButton, _isOn, _nodeOff, _nodeOn);

  private:
    void SwitchGraphic(bool value);

    bool _isOn = false;
    OptionalRef<SceneObject> _nodeOff, _nodeOn;
};

// A number beside a button, with objects to show for each value. Its screen sets the next one.
class OrnamentStateButton final : public Component {
  public:
    struct Element {
        int32_t State = 0;
        std::vector<Ref<SceneObject>> Objects;
        FIELDS(State, Objects);
    };

    Event<OrnamentStateButton&> OnValueChanged, OnClicked;

    int32_t State() const { return _state; }
    void Set(int32_t value, bool sendCallback = true);
    void SetIsOnWithoutNotify(int32_t value) { Set(value, false); }
    UIButton& Button() const { return *_button; }

    void OnClick() { OnClicked.RaiseSafely(*this); }
    void OnCreated() override { Set(_state, false); }

    FIELDS(_button, AS(_stateRoot, "states"), _state);
    CALLS(OnClick);

  private:
    Ref<UIButton> _button;
    std::vector<Element> _stateRoot;
    int32_t _state = 0;
};

}
