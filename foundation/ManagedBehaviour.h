#pragma once

#include "foundation/FastCollection.h"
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
    void UnregisterUpdate();
    void UnregisterLateUpdate();
    void UnregisterFixedUpdate();
};

// Belongs to the scene, like those that it calls.
class ManagedBehaviourManager : public SingletonComponent<ManagedBehaviourManager> {
  public:
    static constexpr SingletonOptions Options{.OrganizeInHierarchy = true, .CreateOnRequest = true};

    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnFixedUpdate() override;

  private:
    friend ManagedBehaviour;
    using List = FastCollection<Ref<ManagedBehaviour>>;
    static void Register(List ManagedBehaviourManager::* list, ManagedBehaviour& behaviour);
    static void Unregister(List ManagedBehaviourManager::* list, ManagedBehaviour& behaviour);

    List _lateUpdates;
    List _updates;
    List _fixedUpdates;
};

}
