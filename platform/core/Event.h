#pragma once

#include <cstdint>
#include <exception>
#include <utility>
#include <vector>

#include "platform/core/Delegate.h"

namespace Platform {

namespace Details {

void LogHandlerFailure(const std::exception_ptr& error);

// What a subscription can end. Counted by plain numbers: subscriptions belong to the main thread.
class Subscribed {
  public:
    virtual void End(uint32_t id) = 0;

    void Hold() { ++_holders; }
    void LetGo() {
        if (--_holders == 0) delete this;
    }

  protected:
    virtual ~Subscribed() = default;

  private:
    int _holders = 1;
};

}

// Ends what was added when it is destroyed or assigned. It may outlive the event.
class [[nodiscard]] Subscription {
  public:
    Subscription() = default;
    Subscription(Details::Subscribed* to, uint32_t id) : _to(to), _id(id) { _to->Hold(); }
    Subscription(Subscription&& other) noexcept : _to(std::exchange(other._to, nullptr)), _id(other._id) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            _to = std::exchange(other._to, nullptr);
            _id = other._id;
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (auto* to = std::exchange(_to, nullptr)) {
            to->End(_id);
            to->LetGo();
        }
    }

    // Gives up the right to remove.
    void Forever() {
        if (auto* to = std::exchange(_to, nullptr)) to->LetGo();
    }

  private:
    Details::Subscribed* _to = nullptr;
    uint32_t _id = 0;
};

namespace Details {

// All of an event that does not depend on its arguments.
class AnyEvent {
  public:
    AnyEvent() = default;
    AnyEvent(const AnyEvent&) = delete;
    AnyEvent& operator=(const AnyEvent&) = delete;
    ~AnyEvent();

    // Holds from the next raise on: one that is under way still calls the rest.
    void Clear();

    // Whether nobody listens.
    bool Empty() const;

  protected:
    struct List;
    using Call = void (*)(const void* arguments, const AnyDelegate& handler);

    Subscription AddAny(AnyDelegate&& handler);
    void RemoveAny(const AnyDelegate& handler);
    void RaiseAny(Call call, const void* arguments, bool safely) const;

    List* _list = nullptr;
};

}

// Calls its handlers in the order added, over the list as it stood when the call began, without those that
// were removed or whose object has gone meanwhile. For the main thread.
template <class... Args>
class Event : public Details::AnyEvent {
  public:
    using Handler = Delegate<void(Args...)>;

    Subscription Add(Handler handler) { return AddAny(static_cast<Details::AnyDelegate&&>(handler._any)); }

    // Adds for as long as the event and the handler's object live.
    void operator+=(Handler handler) { AddAny(static_cast<Details::AnyDelegate&&>(handler._any)).Forever(); }

    // Takes out the equal handler that was added last.
    void Remove(const Handler& handler) { RemoveAny(handler._any); }

    // Lets a handler's exception out; later handlers are then missed.
    void Raise(Args... args) const { Tell(false, args...); }

    // Logs what a handler throws and goes on.
    void RaiseSafely(Args... args) const { Tell(true, args...); }

  private:
    void Tell(bool safely, Args&... args) const {
        if (!_list) return;
        using Any = Details::AnyDelegate;
        const auto tell = [&](const Any& handler) { Handler::CallOf(handler)(handler.target, args...); };
        RaiseAny([](const void* f, const Any& handler) { (*static_cast<decltype(tell)*>(f))(handler); },
                 &tell, safely);
    }
};

}
