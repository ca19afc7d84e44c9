#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <typeinfo>

#include "platform/core/Delegate.h"
#include "platform/core/Error.h"
#include "platform/core/Identified.h"

namespace Platform {

// A checked handle to a scene object or component, also through an interface. It tests false from the moment
// that the destruction of that very thing is asked for; its id stays. Ask "is it gone" with `if (ref)`: a ref
// to something gone does not equal an empty one.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* pointer) {
        if (!pointer) return;
        const Identified& named = IdentityOf(*pointer);
        _pointer = pointer;
        _life = named.GetLife();
        _id = named.InstanceId();
    }
    Ref(T& object) : Ref(&object) {}
    template <std::derived_from<T> U>
        requires(!std::same_as<T, U>)
    Ref(const Ref<U>& other) : _pointer(other._pointer), _life(other._life), _id(other._id) {}

    explicit operator bool() const { return _pointer && _life; }
    // Null when gone: good until the call ends or the routine waits.
    T* Get() const { return *this ? _pointer : nullptr; }
    T& operator*() const {
        if (!*this) throw NullReference(ShortTypeName(typeid(T)) + (_id ? " is gone" : " is not set"));
        return *_pointer;
    }
    T* operator->() const { return &**this; }

    int32_t Id() const { return _id; }
    Life GetLife() const { return _pointer ? _life : Life::Ended(); }

    // A reference to it as a base, derived class or interface, or an empty one.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }
    template <class U>
    bool IsExactly() const {
        return *this && typeid(*_pointer) == typeid(U);
    }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return _id == other.Id();
    }
    bool operator==(const T* other) const { return _id == (other ? IdentityOf(*other).InstanceId() : 0); }

  private:
    template <class>
    friend class Ref;

    static const Identified& IdentityOf(const T& object) {
        if constexpr (std::derived_from<T, Identified>) {
            return object;
        } else {
            return dynamic_cast<const Identified&>(object);
        }
    }

    T* _pointer = nullptr;
    Life _life;
    int32_t _id = 0;
};

// A callback that does nothing once `ref` is gone; `otherwise` runs then, for what must be given back.
template <class T, class F>
Details::LivingCall<F> WhileAlive(const Ref<T>& ref, F f) {
    return {ref.GetLife(), std::move(f)};
}
template <class T, class F, class G>
auto WhileAlive(Ref<T> ref, F f, G otherwise) {
    return
        [ref = std::move(ref), f = std::move(f), otherwise = std::move(otherwise)](auto&&... args) mutable {
            if (ref) {
                f(std::forward<decltype(args)>(args)...);
            } else {
                otherwise(std::forward<decltype(args)>(args)...);
            }
        };
}

}

template <class T>
struct std::hash<Platform::Ref<T>> {
    size_t operator()(const Platform::Ref<T>& ref) const {
        return size_t(uint32_t(ref.Id())) * 0x9E3779B97F4A7C15u;
    }
};
