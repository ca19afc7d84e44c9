#pragma once

#include "platform/core/Event.h"
#include "platform/core/Format.h"
#include "platform/scene/Calls.h"
#include "platform/ui/controls/Selection.h"
#include "ui/widgets/OwnLooks.h"

namespace Tovanel::UI {

// A button that clicks once: the click sets a latch, and no other comes until ResetTrigger. Screens bind it
// by Wire (ui/widgets/Wire.h), which sees to that. The kit's buttons have a StateLook beside them.
class UIButton : public ButtonLook, public TakesPointerClick, public TakesSubmit {
  public:
    Event<> OnClick;
    // A click while it is off, for telling the player why.
    Event<> OnDisableButtonClick;
    // Answers each of those with a short notification. Nothing uses it yet.
    void AddDisableButtonClickMessage(int32_t masterSimpleNotificationId,
                                      std::vector<FormatArgument> formatParameter = {});

    // Whether it clicked.
    bool Press();
    void ResetTrigger() { _isTriggered = false; }
    // So that a double tap stays one click. Asking again meanwhile changes nothing.
    void ResetTriggerAfter(double realSeconds);
    bool IsTriggered() const { return _isTriggered; }
    Routine<> WaitForTriggered();

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    void OnEnabled() override;

    FIELDS_AFTER(ButtonLook, _clicked, _sound);
    CALLS(ResetTrigger);

  protected:
    void DoStateTransition(SelectionState state, bool instant) override;
    void UpdateSelectionState() override;

  private:
    Routine<> Flash();

    // Authored calls. A button that has some arms itself again, as if it were wired.
    std::vector<AuthoredCall> _clicked;
    std::string _sound;
    bool _isTriggered = false;
    Animation _rearm;
};

// Arms a button again after every click, for one that no screen wires. Nothing uses it yet.
class UIResetTrigger final : public Component, public TakesPointerClick {
  public:
    // None is the one beside it.
    OptionalRef<UIButton> button;
    float interval = 0.2f;
    FIELDS(button, interval);

    void OnPointerClick(PointerEvent& event) override;
};

}
