#pragma once

#include "platform/core/Ref.h"

namespace Platform {

// An authored reference that a template may leave empty. The build refuses a plain Ref that is.
template <class T>
class OptionalRef : public Ref<T> {
  public:
    using Ref<T>::Ref;
    OptionalRef() = default;
    OptionalRef(const Ref<T>& other) : Ref<T>(other) {}
};

}
