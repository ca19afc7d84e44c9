#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Calls.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/PointerEvent.h"

// Components that pass on what happens to their object: to code as an event, to templates as authored calls.
namespace Tovanel::UI {

using namespace Platform;

class DimensionsChangeListener final : public Component, public TakesSizeChange {
  public:
    Event<Rectangle&> OnDimensionsChange;
    std::vector<AuthoredCall> onDimensionsChange;
    FIELDS(onDimensionsChange);

    void OnSizeChanged() override;
};

class EnableListener final : public Component {
  public:
    Event<> OnEnable, OnDisable;
    std::vector<AuthoredCall> onEnable, onDisable;
    // The end of the game counts as being switched off.
    bool workWithApplicationQuit = false;
    FIELDS(onEnable, onDisable, workWithApplicationQuit);

    void OnEnabled() override;
    void OnDisabled() override;
};

// For the particle system beside it. Nothing uses it yet.
class ParticleSystemStoppedListener final : public Component {
  public:
    Delegate<void()> action;
    bool once = false;
    FIELDS(once);

    void OnCreated() override;

  private:
    void OnStopped();
};

class OnDropTrigger final : public Component, public TakesDrop {
  public:
    Event<OnDropTrigger&, PointerEvent&> Events;

    void OnDrop(PointerEvent& event) override { Events.Raise(*this, event); }
};

}
