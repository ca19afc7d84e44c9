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
template <class... Args>
class Event;
template <class Signature>
class Request;

namespace Details {

// What every delegate is, whatever its signature: events and requests keep these, so that their code is
// compiled once.
struct AnyDelegate {
    void (*call)() = nullptr;
    void* target = nullptr;
    Life life;
    std::shared_ptr<void> held;  // the target, where it is a lambda

    void Own(void* lambda, void (*drop)(void*));
    explicit operator bool() const { return call && life; }
    bool operator==(const AnyDelegate& other) const {
        return call == other.call && target == other.target && life == other.life;
    }
};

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
        if constexpr (std::is_function_v<std::remove_pointer_t<Held>>) {
            _any.target = reinterpret_cast<void*>(static_cast<Held>(f));
            SetCall(s_everywhere<&CallFunction<Held>>);
        } else {
            _any.Own(new Held(static_cast<F&&>(f)), [](void* held) { delete static_cast<Held*>(held); });
            SetCall([](void* target, Args... args) -> R {
                if constexpr (std::is_void_v<R>) {
                    (*static_cast<Held*>(target))(static_cast<Args&&>(args)...);
                } else {
                    return (*static_cast<Held*>(target))(static_cast<Args&&>(args)...);
                }
            });
        }
    }
    template <auto Method>
        requires std::is_invocable_r_v<R, Details::BoundMethod<Method>&, Args...>
    Delegate(Details::BoundMethod<Method> bound) {
        _any.target = bound.object;
        _any.life = bound.life;
        SetCall(s_everywhere<&CallMethod<Method>>);
    }
    template <class F>
        requires std::is_invocable_r_v<R, F&, Args...>
    Delegate(Details::LivingCall<F> call) : Delegate(std::move(call.f)) {
        _any.life = call.life;
    }

    // Calls, unless the object is gone or nothing is held: then the result is a plain R().
    R operator()(Args... args) const {
        // The call may put another callback, or none, where this one stands.
        const std::shared_ptr<void> held = _any.held;
        if (*this) return CallOf(_any)(_any.target, static_cast<Args&&>(args)...);
        if constexpr (std::is_reference_v<R>) {
            throw NullReference("The object that answers this call is gone");
        } else {
            return R();
        }
    }

    // Whether a call would reach anybody.
    explicit operator bool() const { return bool(_any); }

    // Equal: made from the same function, or object and member function, or copies of one lambda.
    bool operator==(const Delegate& other) const { return _any == other._any; }

  private:
    template <class...>
    friend class Event;
    template <class>
    friend class Request;

    using Call = R (*)(void*, Args...);
    template <class Pointer>
    static R CallFunction(void* function, Args... args) {
        return static_cast<R>(reinterpret_cast<Pointer>(function)(static_cast<Args&&>(args)...));
    }
    template <auto Method>
    static R CallMethod(void* target, Args... args) {
        auto* const object = static_cast<typename Details::BoundMethod<Method>::Class*>(target);
        if constexpr (std::is_void_v<R>) {
            (object->*Method)(static_cast<Args&&>(args)...);
        } else {
            return (object->*Method)(static_cast<Args&&>(args)...);
        }
    }
    // Each shared library has its own copy of these functions, but a variable is there once. Delegates are
    // compared by the address that it holds.
    template <Call Function>
    static inline Call s_everywhere = Function;
    void SetCall(Call call) { _any.call = reinterpret_cast<void (*)()>(call); }
    static Call CallOf(const Details::AnyDelegate& any) { return reinterpret_cast<Call>(any.call); }

    Details::AnyDelegate _any;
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
