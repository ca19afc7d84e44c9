#pragma once

#include <initializer_list>
#include <string>

#include "platform/scene/Component.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/touch/PointerEvent.h"
#include "ui/widgets/ControlState.h"

namespace Platform {
class Sprite;
}

namespace Tovanel::UI {

using namespace Platform;

// Tells all components of the object that show a state.
void ShowBeside(const SceneObject& object, ControlState state, bool instant);

// What buttons and radio buttons share: they take a finger, and can be off by their own switch or by a canvas
// group above them.
class Control : public Component, public TakesPointerDown, public TakesPointerUp, public TakesGroupChange {
  public:
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    virtual bool IsInteractable() const { return _interactable && _groupsAllowInteraction; }
    bool IsPressed() const { return _isPointerDown && IsActiveAndEnabled(); }

    void OnCanvasGroupChanged() override;
    void OnEnabled() override;

    FIELDS(_interactable);

  protected:
    // Decides the state from the finger; shows the state that was decided, or that it is off.
    virtual void UpdateSelectionState() = 0;
    virtual void ShowCurrentState(bool instant) = 0;
    void EvaluateAndTransitionToSelectionState();

    // Each does nothing where its part is missing.
    static void Tint(Graphic* graphic, const Color& color, float seconds);
    static void SwapSprite(Graphic* graphic, const Asset<Sprite>& sprite);
    void TriggerAnimation(const std::string& name, std::initializer_list<std::string_view> all) const;

    bool _isPointerDown = false;

  private:
    bool _interactable = true;
    bool _groupsAllowInteraction = true;
};

}
