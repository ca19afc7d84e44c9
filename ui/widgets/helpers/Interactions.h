#pragma once

#include <span>

#include "platform/ui/Canvas.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/controls/Selectable.h"
#include "platform/window/Input.h"

// Small ways of answering the player that a template can have without code of its own.
namespace Tovanel::UI {

using namespace Platform;

// Tells at every press whether any new finger is outside all of its areas: for what closes then.
class OutsideTouchListener final : public Component {
  public:
    Event<bool> OnNotify;
    bool Interactable = true;

    void OnEnabled() override;
    void OnDisabled() override { _presses.End(); }
    void OnQuit() override { _isApplicationQuit = !_workWithApplicationQuit; }

    FIELDS(_areas, AS(Interactable, "interactable"), _workWithApplicationQuit);

  private:
    void PointersPressedHandler(std::span<const PointerRecord> fingers);
    const Camera* SeenBy() const;

    std::vector<Ref<Rectangle>> _areas;
    bool _workWithApplicationQuit = false;
    bool _isApplicationQuit = false;
    Subscription _presses;
};

// A field that names one component of an object, where it has many: {"object": "#Map", "type": "Animator"}.
struct NamedComponent {
    Ref<SceneObject> object;
    std::string type;
    FIELDS(object, type);

    Component* Get() const;
    void OnRead(AuthoredReader& reader) const;
};

// Keeps its target on only while its canvas is what the middle of the screen shows. Nothing uses it yet.
class InterruptedSwitcher final : public Component {
  public:
    void OnUpdate() override;

    FIELDS(_canvasRoot, _target);

  private:
    Ref<Canvas> _canvasRoot;
    NamedComponent _target;
};

// Switches its targets on, and off again a moment of real time after the last call. Nothing uses it yet.
class TimeSpanEnabler final : public Component {
  public:
    void Execute();

    FIELDS(_targets, _timeSpan);
    CALLS(Execute);

  private:
    void Switch(bool on);

    std::vector<NamedComponent> _targets;
    float _timeSpan = 0.1f;
    Animation _tweenTimer;
};

// A grip at the lower edge of a panel: dragged down it makes the panel taller. Nothing uses it yet.
class AdjusterButton final : public Selectable, public TakesBeginDrag, public TakesDrag, public TakesEndDrag {
  public:
    void OnEnabled() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    FIELDS_AFTER(Selectable, _targetRect, _touchArea, _raycastAssistSize);

  private:
    OptionalRef<Rectangle> _targetRect;
    Ref<Rectangle> _touchArea;
    glm::vec2 _raycastAssistSize{};  // its height is that of the touch area during a drag

    glm::vec2 _positionOnDragStart{}, _onStartRectSize{}, _originalRaycastSize{};
};

}
