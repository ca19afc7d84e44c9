/*
 * Calls the updates of components that have asked for them, from one manager with a list for each
 * kind of update. A component's Register and Unregister calls go through the two helpers below to
 * that manager, which walks the matching list on its own update. The lists hold references that
 * turn null when a component is gone, and the walk clears these out.
 */
#include "foundation/ManagedBehaviour.h"

#include "platform/core/Log.h"

namespace Foundation {

using Manager = ManagedBehaviourManager;

using enum Manager::Event;

namespace {

// False when there is no manager to be had as well as when the behaviour is already in the list.
bool Register(Manager::Event event, ManagedBehaviour& behaviour) {
    Manager* const manager = Manager::Get(true);
    return manager && manager->Register(event, behaviour);
}

// Makes no manager: scenes may be ending.
void Unregister(Manager::Event event, ManagedBehaviour& behaviour, bool registered) {
    if (registered && Manager::Exists()) Manager::Get(false)->Unregister(event, behaviour);
}

}

void ManagedBehaviour::RegisterUpdate() { Register(Update, *this); }
void ManagedBehaviour::RegisterLateUpdate() { Register(LateUpdate, *this); }
void ManagedBehaviour::RegisterFixedUpdate() { Register(FixedUpdate, *this); }
void ManagedBehaviour::RegisterUpdate(bool& registered) {
    // A flag that is true skips the search of the list. It stays false if the behaviour had been
    // added without it, and unregistering with that flag then does nothing.
    registered = registered || Register(Update, *this);
}
bool ManagedBehaviour::RegisterLateUpdate(bool& registered) {
    return registered = registered || Register(LateUpdate, *this);
}
bool ManagedBehaviour::RegisterFixedUpdate(bool& registered) {
    return registered = registered || Register(FixedUpdate, *this);
}
void ManagedBehaviour::UnregisterUpdate(bool registered) { Unregister(Update, *this, registered); }
void ManagedBehaviour::UnregisterLateUpdate(bool registered) { Unregister(LateUpdate, *this, registered); }
void ManagedBehaviour::UnregisterFixedUpdate(bool registered) { Unregister(FixedUpdate, *this, registered); }

bool Manager::Register(Event event, ManagedBehaviour& behaviour) {
    List& list = GetListForEvent(event);
    // Without this a behaviour that asks twice would be updated twice in a frame.
    if (list.Contains(behaviour)) return false;
    list.Add(behaviour);
    return true;
}

Manager::List& Manager::GetListForEvent(Event event) {
    return event == Update ? _updates : event == LateUpdate ? _lateUpdates : _fixedUpdates;
}

namespace {

// From the end, so that one that leaves in its own call disturbs no other.
void Walk(FastCollection<Ref<ManagedBehaviour>>& list, void (ManagedBehaviour::*update)()) {
    for (int i = list.Count() - 1; i >= 0; --i) {
        // One call may take out several.
        if (i >= list.Count()) continue;
        ManagedBehaviour* const behaviour = list[i].Get();
        if (!behaviour) {
            // What moves up into this place, if anything, has had its turn already.
            list.RemoveAt(i);
        } else if (behaviour->IsActiveAndEnabled() && !behaviour->Object().IsDying()) {
            // An inactive or dying one is passed over but keeps its place, so it is called again
            // once it is active. What a call throws is logged with the object's path, and the
            // others still get theirs.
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
