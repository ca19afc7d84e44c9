#pragma once

#include "foundation/collections/FastCollection.h"
#include "platform/scene/Singletons.h"

namespace Foundation {

using namespace Platform;

// A component that asks for updates only while it has work. It gets them while it is active, and is forgotten
// when it is gone.
class ManagedBehaviour : public Component {
  public:
    virtual void ManagedFixedUpdate() {}
    virtual void ManagedLateUpdate() {}
    virtual void ManagedUpdate() {}

    // A second time changes nothing.
    void RegisterUpdate();
    void RegisterLateUpdate();
    void RegisterFixedUpdate();
    // For who keeps a flag, to spare the search: only while it is false, and it says then whether this added.
    void RegisterUpdate(bool& registered);
    bool RegisterLateUpdate(bool& registered);
    bool RegisterFixedUpdate(bool& registered);
    // The flag is the caller's to clear.
    void UnregisterUpdate(bool registered = true);
    void UnregisterLateUpdate(bool registered = true);
    // Nothing uses it yet.
    void UnregisterFixedUpdate(bool registered = true);
};

// Belongs to the scene, like those that it calls.
class ManagedBehaviourManager : public SingletonComponent<ManagedBehaviourManager> {
  public:
    static constexpr SingletonOptions Options{
        .OrganizeInHierarchy = true, .Persistent = false, .CreateOnRequest = true};

    enum class Event { Update, LateUpdate, FixedUpdate };
    using List = FastCollection<Ref<ManagedBehaviour>>;

    // False where it is in the list already.
    bool Register(Event event, ManagedBehaviour& behaviour);
    void Unregister(Event event, ManagedBehaviour& behaviour) { GetListForEvent(event).Remove(behaviour); }
    List& GetListForEvent(Event event);

    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnFixedUpdate() override;

  private:
    List _lateUpdates;
    List _updates;
    List _fixedUpdates;
};

}
