#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "platform/core/Alive.h"
#include "platform/core/Error.h"

// A routine is a function that waits: for frames, seconds, conditions, other routines, or anything else that
// has a `bool Ready()`, also through a shared pointer. It does nothing until it is started (by a component,
// or as a task: Tasks::Start) or awaited. Write it as a member function or a plain one, with arguments by
// value; the captures of a lambda die before it is through. A member function is freed instead of resumed
// once its object is gone. What it has taken and must give back is an object in it, never its last line. The
// waits are in platform/core/Waits.h.
namespace Platform {

template <class T = void>
class Routine;
class RoutineHandle;

namespace Details {

// When a wait wants to be asked again.
enum class Poll { Now, NextFrame, EndOfFrame, Both };

class RoutineList;
class RoutineOwner;

// What the frame of every coroutine begins with. The root is the routine that was started; it knows which of
// the routines that it awaits is the one to go on, and what that one waits for.
class RoutineFrame : public Alive {
  public:
    // Goes on until the next unsatisfied wait and tells whether there is more. Lets the routine's error out.
    bool Step();

    // Frees the routine now, or when the step that is being taken has returned.
    void Free();

    Poll NextPoll() const { return _poll; }

    std::coroutine_handle<> self;
    Life object;  // of the object whose member function this is
    RoutineFrame* root = this;
    RoutineFrame* awaiter = nullptr;
    std::exception_ptr error;
    bool returned = false;
    const std::type_info* objectType = nullptr;  // for the log
    // The routine whose wait steps this one: they stop together.
    const RoutineFrame* outer = nullptr;

    // The routine that is taking its step just now.
    static RoutineFrame* Stepping();

    // What the awaiters call.
    bool IsStopped() const { return root->_stopped || (root->outer && root->outer->IsStopped()); }
    void WaitFor(void* wait, Poll (*ask)(void*), Poll next);
    void Await(RoutineFrame& child, void* holder, void (*drop)(void*));
    void Return() noexcept;
    void RethrowWaitError() {
        if (root->_waitError) std::rethrow_exception(std::exchange(root->_waitError, nullptr));
    }

  private:
    friend class RoutineList;
    friend class RoutineOwner;
    friend class Platform::RoutineHandle;

    void Resume();
    void Stop();
    void LeaveOwner();
    RoutineFrame* OutermostWithoutObject() const;

    RoutineFrame* _leaf = this;
    void* _wait = nullptr;
    Poll (*_ask)(void*) = nullptr;
    // What holds this routine in its awaiter, and lets go of it.
    void* _holder = nullptr;
    void (*_drop)(void*) = nullptr;
    std::exception_ptr _waitError;
    Poll _poll = Poll::NextFrame;
    bool _stepping = false, _stopped = false, _ended = false, _freeAfterStep = false;

    RoutineList* _list = nullptr;
    size_t _slot = 0;
    RoutineOwner* _owner = nullptr;
    RoutineFrame *_nextOfOwner = nullptr, *_previousOfOwner = nullptr;
};

template <class W>
concept HasPoll = requires(W& wait) {
    { wait.NextPoll() } -> std::same_as<Poll>;
};
template <class W>
concept Waitable = HasPoll<W> || requires(W& wait) {
    { wait.Ready() } -> std::convertible_to<bool>;
};

template <Waitable W>
Poll PollOf(W& wait) {
    if constexpr (HasPoll<W>) {
        return wait.NextPoll();
    } else {
        return wait.Ready() ? Poll::Now : Poll::NextFrame;
    }
}

// An operation that others hold too; none is nothing to wait for.
template <Waitable W>
struct SharedWait {
    std::shared_ptr<W> operation;
    Poll NextPoll() { return operation ? PollOf(*operation) : Poll::Now; }
};

// A wait that has a name is waited for where it stands, unless it says with `IsHandle` that its copies are
// the same operation.
template <class W>
using HeldWait = std::conditional_t<requires { std::decay_t<W>::IsHandle; }, std::decay_t<W>, W>;

template <class Held>
struct WaitAwaiter {
    RoutineFrame& frame;
    Held wait;
    Poll poll = Poll::NextFrame;

    bool await_ready() {
        if (frame.IsStopped()) return false;
        if constexpr (requires { wait.Begin(); }) {
            poll = wait.Begin();  // a wait that always suspends
        } else {
            poll = PollOf(wait);
        }
        return poll == Poll::Now;
    }
    void await_suspend(std::coroutine_handle<>) {
        frame.WaitFor(this, [](void* self) { return PollOf(static_cast<WaitAwaiter*>(self)->wait); }, poll);
    }
    auto await_resume() {
        frame.RethrowWaitError();
        if constexpr (requires { wait.AwaitedResult(); }) {
            return wait.AwaitedResult();
        } else if constexpr (requires { wait.Result(); }) {
            return wait.Result();
        }
    }
};

template <class T>
struct RoutineAwaiter {
    RoutineFrame& frame;
    Routine<T> routine;

    bool await_ready() const { return !routine && !frame.IsStopped(); }
    void await_suspend(std::coroutine_handle<>) {
        if (frame.IsStopped()) return;
        frame.Await(*routine.Frame(), &routine, [](void* held) { *static_cast<Routine<T>*>(held) = {}; });
    }
    T await_resume() { return routine.Result(); }
};

class RoutinePromiseBase : public RoutineFrame {
  public:
    RoutinePromiseBase() = default;
    // A member function knows its object and is freed instead of resumed once that is gone.
    template <class Self, class... Rest>
        requires std::derived_from<std::remove_const_t<Self>, Alive>
    explicit RoutinePromiseBase(Self& self, Rest&...) {
        object = self.GetLife();
        objectType = &typeid(Self);
    }

    std::suspend_always initial_suspend() const noexcept { return {}; }
    auto final_suspend() noexcept {
        struct Final : std::suspend_always {
            RoutineFrame& frame;
            void await_suspend(std::coroutine_handle<>) const noexcept { frame.Return(); }
        };
        return Final{{}, *this};
    }
    void unhandled_exception() { error = std::current_exception(); }

    template <class T>
    RoutineAwaiter<T> await_transform(Routine<T> routine) {
        return {*this, std::move(routine)};
    }
    template <class W>
        requires Waitable<std::decay_t<W>>
    WaitAwaiter<HeldWait<W>> await_transform(W&& wait) {
        return {*this, std::forward<W>(wait)};
    }
    template <Waitable W>
    WaitAwaiter<SharedWait<W>> await_transform(std::shared_ptr<W> operation) {
        return {*this, {std::move(operation)}};
    }
};

template <class T>
class RoutinePromise : public RoutinePromiseBase {
  public:
    using RoutinePromiseBase::RoutinePromiseBase;
    Routine<T> get_return_object() { return Routine<T>(*this); }
    template <class U>
    void return_value(U&& result) {
        value.emplace(std::forward<U>(result));
        returned = true;
    }
    std::optional<T> value;
};

template <>
class RoutinePromise<void> : public RoutinePromiseBase {
  public:
    using RoutinePromiseBase::RoutinePromiseBase;
    Routine<void> get_return_object();
    void return_void() { returned = true; }
};

}

template <class T>
class [[nodiscard]] Routine {
  public:
    using promise_type = Details::RoutinePromise<T>;

    // An empty routine means "do not wait".
    Routine() = default;
    explicit Routine(promise_type& promise) : _promise(&promise) {
        promise.self = std::coroutine_handle<promise_type>::from_promise(promise);
    }
    Routine(Routine&& other) noexcept : _promise(std::exchange(other._promise, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        if (this != &other) {
            Drop();
            _promise = std::exchange(other._promise, nullptr);
        }
        return *this;
    }
    ~Routine() { Drop(); }

    explicit operator bool() const { return _promise; }

    // Advances by hand, as far as its waits allow, and tells whether there is more. What the routine throws
    // comes out here.
    bool Step() { return _promise && _promise->Step(); }

    // What the routine returned. One whose object went before its end has nothing to give.
    T Result() {
        if constexpr (std::is_void_v<T>) {
            if (_promise && _promise->error) std::rethrow_exception(_promise->error);
        } else {
            if (_promise && _promise->error) std::rethrow_exception(_promise->error);
            if (!_promise || !_promise->value) throw NullReference("A routine ended without its result");
            return std::move(*_promise->value);
        }
    }

    // Whether the body came to its end, and not its object.
    bool Returned() const { return _promise && _promise->returned; }

    Details::RoutineFrame* Frame() const { return _promise; }
    Details::RoutineFrame* TakeFrame() { return std::exchange(_promise, nullptr); }

  private:
    void Drop() {
        if (auto* promise = std::exchange(_promise, nullptr)) promise->Free();
    }

    promise_type* _promise = nullptr;
};

inline Routine<void> Details::RoutinePromise<void>::get_return_object() { return Routine<void>(*this); }

// A routine that was started. Awaiting it waits for its end, however that comes.
class RoutineHandle {
  public:
    RoutineHandle() : _frame(nullptr) {}
    explicit RoutineHandle(Details::RoutineFrame& frame) : _frame(&frame), _life(frame.GetLife()) {}

    static constexpr bool IsHandle = true;
    bool Running() const { return _frame && _life; }
    bool Ready() const { return !Running(); }
    // Runs no further code of the routine and gives back at once what it holds; a routine that stops itself
    // comes to its next wait first.
    void Stop() const;

    bool operator==(const RoutineHandle&) const = default;

  private:
    Details::RoutineFrame* _frame;
    Life _life;
};

namespace Details {

// Runs the routines that were started, in that order.
class RoutineList {
  public:
    RoutineList();
    ~RoutineList();

    // Frees, in all lists, the member functions whose object has ended, while its memory is still there.
    static void FreeOrphans();

    // With `now`, the first stretch runs inside the call.
    RoutineHandle Start(Routine<> routine, RoutineOwner* owner, bool now);
    void Step(bool endOfFrame);
    void StopAll();
    size_t Count() const;

  private:
    friend class RoutineFrame;
    void StepOne(RoutineFrame& frame);
    void Remove(RoutineFrame& frame);

    std::vector<RoutineFrame*> _frames;  // null where one has ended
    int _walks = 0;
    bool _gaps = false;
};

// Whose routines end together.
class RoutineOwner {
  public:
    RoutineOwner() = default;
    RoutineOwner(const RoutineOwner&) = delete;
    ~RoutineOwner() { StopAll(); }
    void StopAll();
    // Paused routines take no steps.
    void SetPaused(bool paused) { _paused = paused; }

  private:
    friend class RoutineList;
    friend class RoutineFrame;
    RoutineFrame* _first = nullptr;
    RoutineFrame* _last = nullptr;
    bool _paused = false;
};

}

// Routines that belong to no object: they take their first step at the next turn of the tasks and survive
// scene changes.
namespace Tasks {
RoutineHandle Start(Routine<> routine);
void ResetForTests();
}

// Holds "the running one": starting another stops the former. It is empty once its routine has ended.
class TaskSlot {
  public:
    TaskSlot() = default;
    TaskSlot(const TaskSlot&) = delete;
    ~TaskSlot() { Stop(); }
    RoutineHandle Start(Routine<> routine) {
        // What the former gives back may start yet another.
        do Stop();
        while (Running());
        return _running = Tasks::Start(std::move(routine));
    }
    void Stop() { std::exchange(_running, {}).Stop(); }
    bool Running() const { return _running.Running(); }
    bool Ready() const { return !Running(); }

  private:
    RoutineHandle _running;
};

// Holds the latest routine of a component: slot.Start(component, routine).
class RoutineSlot {
  public:
    template <class Component>
    RoutineHandle Start(Component& component, Routine<> routine) {
        do Stop();
        while (Running());
        const uint32_t stops = _stops;
        const RoutineHandle started = component.Start(std::move(routine));
        // Before its first wait the routine may have led to its own end, or to its successor.
        if (stops == _stops) {
            _running = started;
        } else {
            started.Stop();
        }
        return started;
    }
    void Stop() {
        ++_stops;
        std::exchange(_running, {}).Stop();
    }
    bool Running() const { return _running.Running(); }
    bool Ready() const { return !Running(); }

  private:
    RoutineHandle _running;
    uint32_t _stops = 0;
};

}
