#pragma once

#include "platform/scene/SceneObject.h"

namespace Platform {

// The one object that the keyboard means. Hidden or destroyed it is no longer selected, without a call.
namespace Selection {

SceneObject* Selected();
// Tells the old one, then the new one. None selects nothing.
void Select(SceneObject* object);

// For the frame, after the fingers.
void Update();

}

class TakesSelect {
  public:
    virtual void OnSelect() = 0;

  protected:
    ~TakesSelect() = default;
};

class TakesDeselect {
  public:
    virtual void OnDeselect() = 0;

  protected:
    ~TakesDeselect() = default;
};

// Once a frame while selected. True keeps Return from submitting.
class TakesUpdateSelected {
  public:
    virtual bool OnUpdateSelected() = 0;

  protected:
    ~TakesUpdateSelected() = default;
};

// When Return is pressed.
class TakesSubmit {
  public:
    virtual void OnSubmit() = 0;

  protected:
    ~TakesSubmit() = default;
};

}
