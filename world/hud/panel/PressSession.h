#pragma once

#include <memory>

#include "platform/animation/Animator.h"
#include "platform/ui/touch/PointerEvent.h"
#include "world/hud/panel/InformationWindow.h"

namespace World {

// Lets a card or an icon give way to the finger, by the triggers of the animator beside it.
class PressMotion final : public Component {
  public:
    // No press begins on it, though one may slide onto it.
    bool BlockInput = false;

    void PushAnimation() { Trigger("push"); }
    void ReleaseAnimation() { Trigger("release"); }
    void RejectAnimation() { Trigger("reject"); }
    // The card can be played again.
    void UsableAnimation() { Trigger("usable"); }

  private:
    void Trigger(std::string_view wanted);
};

// One finger on the cards below it. It may slide from one to the next; lifted it chooses, held it opens
// the window, and chooses no more. The press is the row's and not a card's, since cards come and go under the
// finger.
class PressSession final : public Component, public TakesPointerDown, public TakesPointerUp {
  public:
    // What the row does with a press. Each rule may be left out.
    struct Rules {
        // Whether the finger passes over this one.
        Delegate<bool(SceneObject&)> Ignores = {};
        // Gives false for a refusal.
        Delegate<bool(SceneObject&)> Select = {};
        // Fills the window.
        Delegate<void(SceneObject&)> Explain = {};
        // Whether the window must stay away just now.
        Delegate<bool()> IsHeldBack = {};
        // A press has begun or ended.
        Delegate<void()> OnChanged = {};
    };

    void Follow(Rules rules) { _rules = std::move(rules); }

    bool IsBusy() const { return _finger || _window->IsShowing(); }
    // What is under the finger, if anything.
    SceneObject* Touched() const { return _touching ? &_touching->Object() : nullptr; }
    // Ends the press without choosing a card.
    void End();

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnUpdate() override;
    void OnDisabled() override { End(); }

    FIELDS(_window);

  private:
    PressMotion* UnderFinger(const PointerEvent& finger) const;
    void Touch(PressMotion* motion);
    Routine<> LongPush();

    Ref<InformationWindow> _window;
    Rules _rules;
    std::shared_ptr<PointerEvent> _finger;
    Ref<PressMotion> _first, _touching;
    bool _hasExplained = false;
    RoutineSlot _longPush;
};

}
