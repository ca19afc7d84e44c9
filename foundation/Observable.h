#pragma once

#include <functional>
#include <utility>

#include "platform/core/Event.h"

namespace Foundation::inline Observables {

using namespace Platform;

// A value that tells its handlers when it really changes. They get the observable and read Value from it.
template <class T, class Equal = std::equal_to<T>>
class Observable {
  public:
    using ChangedHandler = Delegate<void(Observable&)>;

    explicit Observable(T value = {}, Equal comparer = {})
        : _comparer(std::move(comparer)), _value(std::move(value)) {}

    Event<Observable&> Changed;

    const T& Value() const { return _value; }
    void SetValue(T value) {
        if (_comparer(_value, value)) return;
        _value = std::move(value);
        Changed.Raise(*this);
    }

  private:
    Equal _comparer;
    T _value;
};

}
