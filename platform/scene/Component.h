#pragma once

#include <string_view>

#include "platform/core/Ref.h"
#include "platform/core/Routine.h"

namespace Platform {

class SceneObject;
struct ComponentType;

// What a scene object can do. A component is made by object.Add<T>() or from a template; it overrides the
// hooks that it needs (they are public). A hook that throws is logged, and the frame goes on.
class Component : public Identified {
  public:
    // Sorts created and enabled hooks within an object, and start, update and late update over all objects;
    // a class with another number hides this one.
    static constexpr int Order = 0;

    Component(const Component&) = delete;
    virtual ~Component();

    // Reachable in every hook, also while the object is dying.
    SceneObject& Object() const { return *_object; }

    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    // Needs the component's switch, its object's and those of all objects above.
    bool IsActiveAndEnabled() const;
    // Its own destruction was asked for.
    bool IsDying() const { return _dying; }

    // Runs the routine's first stretch inside the call. It ends when the object is switched off or gone;
    // switching off only the component changes nothing. On an inactive object nothing starts.
    RoutineHandle Start(Routine<> routine);
    void StopRoutines() { _routines.StopAll(); }

    // Once, in the call that makes the object or first activates it, parents first; also for a component
    // that is switched off.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    // Once, before the first update.
    virtual void OnStart() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnParentChanged() {}
    // An animation has written authored fields.
    virtual void OnAnimated() {}
    virtual void OnDisabled() {}
    virtual void OnQuit() {}
    virtual void OnDestroyed() {}

    const ComponentType& Type() const { return *_type; }

  protected:
    Component() = default;

  private:
    friend class SceneObject;
    friend class Hooks;
    friend class TemplateCopy;
    friend class UpdateList;
    friend class TypeIndex;
    friend struct ComponentType;

    SceneObject* _object = nullptr;
    const ComponentType* _type = nullptr;
    Details::RoutineOwner _routines;
    mutable Component* _copy = nullptr;  // while its tree is being copied
    int32_t _updateSlots[3] = {-1, -1, -1};
    int32_t _typeSlot = -1;
    bool _enabled = true;
    bool _created = false;  // OnCreated has run
    bool _running = false;  // between OnEnabled and OnDisabled
    bool _started = false;
    bool _startQueued = false;
    bool _dying = false;
    bool _ended = false;  // its last hooks have had their turn
};

}
