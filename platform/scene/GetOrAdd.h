/*
 * Finds an object's component of a class, adding one only when there is none.
 */
#pragma once

#include "platform/scene/SceneObject.h"

namespace Platform {

template <class T>
T& GetOrAdd(SceneObject& object) {
    T* const known = object.Get<T>();
    return known ? *known : *object.Add<T>();
}

}
