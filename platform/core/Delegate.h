#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "platform/core/Alive.h"
#include "platform/core/Error.h"

namespace Platform {

template <class Signature>
class Delegate;

namespace Details {
template <class T>
const Alive& AliveOf(const T* object);
}

// A callback that is skipped once its object is gone. Made by Bind, or from a lambda or function.
template <class R, class... Args>
class Delegate<R(Args...)> {
  public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}
    template <class F>
        requires(!std::same_as<std::remove_cvref_t<F>, Delegate> && std::is_invocable_r_v<R, F&, Args...>)
    Delegate(F&& f) {
        using Held = std::decay_t<F>;
        if constexpr (std::is_constructible_v<bool, const Held&>) {
            if (!static_cast<bool>(f)) return;
        }
        auto held = std::make_shared<Held>(std::forward<F>(f));
        _target = held.get();
        _held = std::move(held);
        _call = [](void* target, Args... args) -> R {
            return std::invoke(*static_cast<Held*>(target), static_cast<Args>(args)...);
        };
    }

    // Calls, unless the object is gone or nothing is held: then the result is a plain R().
    R operator()(Args... args) const {
        if (*this) return _call(_target, static_cast<Args>(args)...);
        if constexpr (std::is_reference_v<R>) {
            throw NullReference("The object that answers this call is gone");
        } else {
            return R();
        }
    }

    // Whether a call would reach anybody.
    explicit operator bool() const { return _call && _life; }

    // Equal: made from the same object and member function, or copies of one lambda.
    bool operator==(const Delegate& other) const {
        return _call == other._call && _target == other._target && _life == other._life;
    }

  private:
    template <auto Method, class T>
    friend auto Bind(T* object);
    template <class...>
    friend class Event;

    R (*_call)(void*, Args...) = nullptr;
    void* _target = nullptr;
    Life _life;
    std::shared_ptr<void> _held;
};

namespace Details {

template <class T>
const Alive& AliveOf(const T* object) {
    if constexpr (std::derived_from<T, Alive>) {
        return *object;
    } else {
        static_assert(std::is_polymorphic_v<T>,
                      "A class that binds a member function of itself derives from Alive");
        const auto* alive = dynamic_cast<const Alive*>(object);
        if (!alive)
            throw ArgumentError(ShortTypeName(typeid(*object)) + " does not derive from Alive", "object");
        return *alive;
    }
}

template <class Method>
struct MethodOf;
template <class C, class R, class... Args>
struct MethodOf<R (C::*)(Args...)> {
    using Class = C;
    using Signature = R(Args...);
    using Call = R (*)(void*, Args...);
    template <auto Method>
    static R Invoke(void* object, Args... args) {
        return (static_cast<C*>(object)->*Method)(static_cast<Args>(args)...);
    }
};
template <class C, class R, class... Args>
struct MethodOf<R (C::*)(Args...) const> : MethodOf<R (C::*)(Args...)> {};
template <class C, class R, class... Args>
struct MethodOf<R (C::*)(Args...) noexcept> : MethodOf<R (C::*)(Args...)> {};
template <class C, class R, class... Args>
struct MethodOf<R (C::*)(Args...) const noexcept> : MethodOf<R (C::*)(Args...)> {};

}

// Bind<&Window::Close>(this): equals every other delegate made from the same object and function.
template <auto Method, class T>
auto Bind(T* object) {
    using Form = Details::MethodOf<decltype(Method)>;
    if (!object) throw ArgumentNull("object");
    Delegate<typename Form::Signature> made;
    made._life = Details::AliveOf(object).GetLife();
    made._target =
        const_cast<void*>(static_cast<const void*>(static_cast<const typename Form::Class*>(object)));
    made._call = &Form::template Invoke<Method>;
    return made;
}

// A callback that does nothing once `object` is gone: for lambdas that hold `this`.
template <class F>
auto WhileAlive(const Alive& object, F f) {
    return [life = object.GetLife(), f = std::move(f)](auto&&... args) mutable {
        if (life) f(std::forward<decltype(args)>(args)...);
    };
}

// Moves a one-shot callback out of its field, which may take the next one during the call.
template <class R, class... Args>
Delegate<R(Args...)> TakeOut(Delegate<R(Args...)>& field) {
    return std::exchange(field, {});
}

}
