#pragma once

#include "platform/scene/SceneObject.h"

namespace Tovanel::UI {

enum class ControlState { Normal, Pressed, Selected, Disabled };

// A component beside a button, tab or radio button that shows its state.
class ShowsControlState {
  public:
    virtual void ShowControlState(ControlState state, bool instant) = 0;

  protected:
    ~ShowsControlState() = default;
};

// Tells all of them on the object.
void ShowBeside(const Platform::SceneObject& object, ControlState state, bool instant);

}
