#pragma once

#include "platform/ui/controls/Pressable.h"
#include "ui/widgets/ControlState.h"

namespace Tovanel::UI {

using namespace Platform;

// What buttons and radio buttons share: the state that was last decided, which they show unless they are off.
template <class State>
class Control : public Pressable {
  public:
    using SelectionState = State;

    State CurrentSelectionState() const { return _currentSelectionState; }

    void OnDisabled() override { InstantClearState(); }

  protected:
    virtual void DoStateTransition(State state, bool instant) = 0;
    virtual void InstantClearState() { _isPointerDown = false; }

    void ShowCurrentState(bool instant) override {
        const bool isOff = IsActiveAndEnabled() && !IsInteractable();
        DoStateTransition(isOff ? State::Disabled : _currentSelectionState, instant);
    }

    State _currentSelectionState = State::Normal;
};

}
