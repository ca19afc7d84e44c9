#pragma once

#include "platform/core/Fields.h"
#include "platform/scene/Component.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Platform {

// What a finger can press. It is off by its own switch or by a canvas group above it.
class Pressable : public Component, public TakesPointerDown, public TakesPointerUp, public TakesGroupChange {
  public:
    // Its own switch, and whether the groups above allow it too.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    virtual bool IsInteractable() const { return _interactable && _groupsAllow; }
    bool IsPressed() const { return _isPointerDown && IsActiveAndEnabled(); }

    // One that overrides a hook calls this class's.
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnCanvasGroupChanged() override;
    void OnEnabled() override;
    void OnDisabled() override { _isPointerDown = false; }

    FIELDS(_interactable);

  protected:
    // Decides the state from the finger, for one that keeps it until the next touch.
    virtual void UpdateSelectionState() {}
    // Or that it is off.
    virtual void ShowCurrentState(bool instant) = 0;
    // Nothing changes while it is off.
    void EvaluateAndTransitionToSelectionState();

    bool _isPointerDown = false;

  private:
    bool _interactable = true;
    bool _groupsAllow = true;
};

}
