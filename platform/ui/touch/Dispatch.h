#pragma once

#include <string>
#include <vector>

#include "platform/core/Log.h"
#include "platform/scene/SceneObject.h"

// How events reach the components of an object.
namespace Platform::Dispatch {

template <class Taker>
Taker* AsTaker(Component* component) {
    return component->IsActiveAndEnabled() && !component->IsDying() ? ComponentAs<Taker>(component) : nullptr;
}

template <class Taker>
bool Takes(const SceneObject& object) {
    for (Component* component : object.Components())
        if (AsTaker<Taker>(component)) return true;
    return false;
}

// The object itself or the nearest above that takes it.
template <class Taker>
SceneObject* FindTaker(SceneObject* object) {
    while (object && !Takes<Taker>(*object)) object = object->Parent();
    return object;
}

inline bool IsReachable(const SceneObject* object) {
    return object && object->IsActiveInHierarchy() && !object->IsDying();
}

// In component order. Each call may end what is still to be called.
template <class Taker, class Call>
void Send(SceneObject* object, const Call& call) {
    if (!IsReachable(object)) return;
    for (Component* component : std::vector(object->Components())) {
        Taker* const taker = IsReachable(object) ? AsTaker<Taker>(component) : nullptr;
        if (!taker) continue;
        try {
            call(*taker);
        } catch (...) {
            Log::Exception(std::current_exception(),
                           object->Path() + ", " + component->Type().name + ": an event of the player's");
        }
    }
}

}
