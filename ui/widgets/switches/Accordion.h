#pragma once

#include "platform/ui/Rectangle.h"
#include "platform/ui/controls/Selectable.h"

namespace Tovanel::UI {

using namespace Platform;

// The head of a panel that folds: it is on or off, and turns its icon over.
class AccordionToggle final : public Selectable, public TakesPointerClick, public TakesSubmit {
  public:
    static constexpr double AnimationDuration = 0.1618;
    static constexpr glm::vec3 OffRotation{0, 0, 0}, OnRotation{0, 0, 180};

    Event<bool> OnValueChanged;

    bool IsOn() const { return _isOn; }
    void SetOn(bool isOn, bool sendCallback = true);

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    FIELDS_AFTER(Selectable, _isOn, _icon, _changed);

  private:
    bool _isOn = false;
    OptionalRef<Graphic> _icon;
    std::vector<AuthoredCall> _changed;
    Animation _turn;
};

// The panel that folds. It begins closed.
class AccordionViewPort final : public Component {
  public:
    ENUM(AccordionState, (Opened, 0), (Closed, 1));

    AccordionState CurrentState = AccordionState::Opened;

    // To the other state.
    void OnControllerValueChanged();
    // Nothing uses it yet.
    void OperateAccordion(AccordionState state);
    // Plays also where it is in that state already.
    void ForceOperateAccordion(AccordionState state);
    // An open one follows its contents. Nothing uses it yet.
    void UpdateAccordion();
    float GetExpandedHeight() const;

    void OnStart() override { ForceOperateAccordion(AccordionState::Closed); }

    FIELDS(_motionTime, _statusIcon, _panel);
    CALLS(OnControllerValueChanged);

  private:
    void SetHeight(float height);

    float _motionTime = 0.1f;
    OptionalRef<SceneObject> _statusIcon;
    Ref<Rectangle> _panel;
    Animation _fold, _turn;
};

}
