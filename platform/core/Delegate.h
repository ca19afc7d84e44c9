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

template <class R, class F, class... Args>
R Call(F&& f, Args&&... args) {
    if constexpr (std::is_void_v<R>) {
        std::invoke(f, std::forward<Args>(args)...);
    } else {
        return std::invoke(f, std::forward<Args>(args)...);
    }
}

template <class Class, class Member>
std::type_identity<Class> ClassOf(Member Class::*);

// A member function and its object, on the way into a delegate of whatever signature it fits.
template <auto Method>
struct BoundMethod {
    using Class = typename decltype(ClassOf(Method))::type;

    Class* object;
    Life life;

    template <class... Args>
        requires std::is_invocable_v<decltype(Method), Class&, Args...>
    decltype(auto) operator()(Args&&... args) const {
        return std::invoke(Method, *object, std::forward<Args>(args)...);
    }
    bool operator==(const BoundMethod&) const = default;
};

// A function that is called only as long as something lives.
template <class F>
struct LivingCall {
    Life life;
    F f;

    template <class... Args>
        requires std::is_invocable_v<F&, Args...>
    void operator()(Args&&... args) {
        if (life) std::invoke(f, std::forward<Args>(args)...);
    }
};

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
            return Details::Call<R>(*static_cast<Held*>(target), std::forward<Args>(args)...);
        };
    }
    template <auto Method>
        requires std::is_invocable_r_v<R, Details::BoundMethod<Method>&, Args...>
    Delegate(Details::BoundMethod<Method> bound) : _target(bound.object), _life(bound.life) {
        _call = [](void* target, Args... args) -> R {
            auto* const object = static_cast<typename Details::BoundMethod<Method>::Class*>(target);
            return Details::Call<R>(Method, *object, std::forward<Args>(args)...);
        };
    }
    template <class F>
        requires std::is_invocable_r_v<R, F&, Args...>
    Delegate(Details::LivingCall<F> call) : Delegate(std::move(call.f)) {
        _life = call.life;
    }

    // Calls, unless the object is gone or nothing is held: then the result is a plain R().
    R operator()(Args... args) const {
        // The call may put another callback, or none, where this one stands.
        const std::shared_ptr<void> held = _held;
        if (*this) return _call(_target, std::forward<Args>(args)...);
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

}

// Bind<&Window::Close>(this): the delegates made of it equal every other made from the same object and
// function.
template <auto Method, class T>
Details::BoundMethod<Method> Bind(T* object) {
    if (!object) throw ArgumentNull("object");
    using Class = typename Details::BoundMethod<Method>::Class;
    return {const_cast<Class*>(static_cast<const Class*>(object)), Details::AliveOf(object).GetLife()};
}

// A callback that does nothing once `object` is gone: for lambdas that hold `this`.
template <class F>
Details::LivingCall<F> WhileAlive(const Alive& object, F f) {
    return {object.GetLife(), std::move(f)};
}

// Moves a one-shot callback out of its field, which may take the next one during the call.
template <class R, class... Args>
Delegate<R(Args...)> TakeOut(Delegate<R(Args...)>& field) {
    return std::exchange(field, {});
}

}
