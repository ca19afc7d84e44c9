#pragma once

#include <type_traits>
#include <utility>
#include <vector>

#include "foundation/Reset.h"
#include "foundation/Throw.h"
#include "platform/core/Delegate.h"

// One channel for each type of event record: what is posted reaches its listeners inside the call, the
// newest first. All get the same record and may change it. For the main thread.
namespace Foundation::EventBus {

using namespace Platform;

// Returns whether it wants to go on listening. One whose object has gone leaves by itself.
template <class TEvent>
using EventListener = Delegate<bool(TEvent&)>;

namespace Details {

template <class TEvent>
class Channel {
    static_assert(!std::is_const_v<TEvent>, "Listeners may change the record");

  public:
    static Channel& Get() {
        static Channel channel;
        static const OnReset reset([] { channel._listeners.clear(); });
        return channel;
    }

    void Subscribe(EventListener<TEvent> listener) {
        if (listener == nullptr) Throw::ArgumentNullException(ExceptionArgument::listener);
        (_posting ? _pendingListeners : _listeners).push_back(std::move(listener));
    }

    void Unsubscribe(const EventListener<TEvent>& listener) {
        if (listener == nullptr) Throw::ArgumentNullException(ExceptionArgument::listener);
        if (Blank(_pendingListeners, listener)) {
            CloseGaps(_pendingListeners);
        } else if (Blank(_listeners, listener) && _walks == 0) {
            CloseGaps(_listeners);
        }
    }

    void Post(TEvent& evt) {
        const Walk walk(*this);
        for (size_t i = _listeners.size(); i-- > 0;) {
            // A copy, since the listener may take itself out or make the list grow.
            const EventListener<TEvent> listener = _listeners[i];
            if (!listener(evt) && _listeners[i] == listener) _listeners[i] = nullptr;
        }
    }

  private:
    using Listeners = std::vector<EventListener<TEvent>>;

    // Listeners post, subscribe and unsubscribe while they are called: those that leave are only blanked
    // until the outermost post is over, and those that come hear the next one.
    struct Walk {
        Channel& channel;
        explicit Walk(Channel& c) : channel(c) {
            ++channel._walks;
            channel._posting = true;
        }
        ~Walk() {
            channel._posting = false;
            if (--channel._walks == 0) CloseGaps(channel._listeners);
            Listeners& pending = channel._pendingListeners;
            while (!pending.empty()) {
                channel._listeners.push_back(std::move(pending.back()));
                pending.pop_back();
            }
        }
    };

    static bool Blank(Listeners& listeners, const EventListener<TEvent>& listener) {
        for (size_t i = listeners.size(); i-- > 0;) {
            if (listeners[i] != listener) continue;
            // What the listener holds ends when the list is whole again.
            const auto left = std::exchange(listeners[i], nullptr);
            return true;
        }
        return false;
    }

    static void CloseGaps(Listeners& listeners) {
        for (size_t i = listeners.size(); i-- > 0;) {
            if (listeners[i]) continue;
            std::swap(listeners[i], listeners.back());
            listeners.pop_back();
        }
    }

    Listeners _listeners;
    Listeners _pendingListeners;
    int _walks = 0;
    bool _posting = false;
};

}

template <class TEvent>
void Post(TEvent& evt) {
    Details::Channel<TEvent>::Get().Post(evt);
}
template <class TEvent>
    requires(!std::is_reference_v<TEvent>)
void Post(TEvent&& evt) {
    Post(evt);
}

// A listener subscribed twice is called twice. EventBus::Subscribe(Bind<&Panel::OnQuestEnd>(this));
template <class TEvent>
void Subscribe(EventListener<TEvent> listener) {
    Details::Channel<TEvent>::Get().Subscribe(std::move(listener));
}

// Takes out the equal listener that was subscribed last.
template <class TEvent>
void Unsubscribe(const EventListener<TEvent>& listener) {
    Details::Channel<TEvent>::Get().Unsubscribe(listener);
}

}
