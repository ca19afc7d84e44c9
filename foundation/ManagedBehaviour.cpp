#include "foundation/ManagedBehaviour.h"

#include "platform/core/Log.h"

namespace Foundation {

using Manager = ManagedBehaviourManager;

void ManagedBehaviour::RegisterUpdate() { Manager::Register(&Manager::_updates, *this); }
void ManagedBehaviour::RegisterLateUpdate() { Manager::Register(&Manager::_lateUpdates, *this); }
void ManagedBehaviour::RegisterFixedUpdate() { Manager::Register(&Manager::_fixedUpdates, *this); }
void ManagedBehaviour::UnregisterUpdate() { Manager::Unregister(&Manager::_updates, *this); }
void ManagedBehaviour::UnregisterLateUpdate() { Manager::Unregister(&Manager::_lateUpdates, *this); }
void ManagedBehaviour::UnregisterFixedUpdate() { Manager::Unregister(&Manager::_fixedUpdates, *this); }

void Manager::Register(List Manager::* list, ManagedBehaviour& behaviour) {
    Manager* const manager = Get(true);
    if (manager && !(manager->*list).Contains(behaviour)) (manager->*list).Add(behaviour);
}

void Manager::Unregister(List Manager::* list, ManagedBehaviour& behaviour) {
    if (Exists()) (Get(false)->*list).Remove(behaviour);
}

namespace {

// From the end, so that one that leaves in its own call disturbs no other.
void Walk(FastCollection<Ref<ManagedBehaviour>>& list, void (ManagedBehaviour::*update)()) {
    for (int i = list.Count() - 1; i >= 0; --i) {
        // One call may take out several.
        if (i >= list.Count()) continue;
        ManagedBehaviour* const behaviour = list[i].Get();
        if (!behaviour) {
            list.RemoveAt(i);
        } else if (behaviour->IsActiveAndEnabled() && !behaviour->Object().IsDying()) {
            try {
                (behaviour->*update)();
            } catch (...) {
                Log::Exception(std::current_exception(), behaviour->Object().Path() + ": managed update");
            }
        }
    }
}

}

void Manager::OnUpdate() { Walk(_updates, &ManagedBehaviour::ManagedUpdate); }
void Manager::OnLateUpdate() { Walk(_lateUpdates, &ManagedBehaviour::ManagedLateUpdate); }
void Manager::OnFixedUpdate() { Walk(_fixedUpdates, &ManagedBehaviour::ManagedFixedUpdate); }

}
