#pragma once

#include <cstdint>
#include <exception>
#include <limits>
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

// Calls its handlers in the order added, over the list as it stood when the call began, without those that
// were removed or whose object has gone meanwhile. For the main thread.
template <class... Args>
class Event {
  public:
    using Handler = Delegate<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() {
        if (!_list) return;
        _list->Clear(0);
        _list->LetGo();
    }

    Subscription Add(Handler handler) {
        if (!_list) _list = new List;
        return Subscription(_list, _list->Add(std::move(handler)));
    }

    // Takes out the equal handler that was added last.
    void Remove(const Handler& handler) {
        if (_list) _list->Remove(handler);
    }

    // Holds from the next raise on: one that is under way still calls the rest.
    void Clear() {
        if (_list) _list->Clear(_list->raises);
    }

    // Whether nobody listens.
    bool Empty() const { return !_list || !_list->AnyListens(); }

    // Lets a handler's exception out; later handlers are then missed.
    void Raise(Args... args) const {
        if (_list) _list->Raise([&](const Handler& handler) { handler._call(handler._target, args...); });
    }

    // Logs what a handler throws and goes on.
    void RaiseSafely(Args... args) const {
        if (!_list) return;
        _list->Raise([&](const Handler& handler) {
            try {
                handler._call(handler._target, args...);
            } catch (...) {
                Details::LogHandlerFailure(std::current_exception());
            }
        });
    }

  private:
    static constexpr uint64_t Listening = std::numeric_limits<uint64_t>::max();

    struct Entry {
        Handler handler;
        uint64_t lastRaise;  // the last raise that may call it
        uint32_t id;
    };

    struct List final : Details::Subscribed {
        std::vector<Entry> entries;
        uint64_t raises = 0;
        uint32_t lastId = 0;
        int running = 0;
        bool gaps = false;

        uint32_t Add(Handler handler) {
            if (!handler._call) throw ArgumentNull("handler");
            if (running == 0) DropGone();
            entries.push_back({std::move(handler), Listening, ++lastId});
            return lastId;
        }

        void End(uint32_t id) override {
            for (Entry& entry : entries) {
                if (entry.id == id) return Drop(entry);
            }
        }

        void Remove(const Handler& handler) {
            for (size_t i = entries.size(); i-- > 0;) {
                if (entries[i].lastRaise == Listening && entries[i].handler == handler)
                    return Drop(entries[i]);
            }
        }

        void Drop(Entry& entry) {
            entry.lastRaise = 0;
            gaps = true;
            if (running == 0) CloseGaps();
        }

        void Clear(uint64_t last) {
            for (Entry& entry : entries) {
                if (entry.lastRaise > last) entry.lastRaise = last;
            }
            gaps = true;
            if (running == 0) CloseGaps();
        }

        bool AnyListens() const {
            for (const Entry& entry : entries) {
                if (entry.lastRaise == Listening && entry.handler) return true;
            }
            return false;
        }

        // Handlers whose object went without unsubscribing would pile up on events that live long.
        void DropGone() {
            if (entries.size() < entries.capacity()) return;
            for (Entry& entry : entries) {
                if (!entry.handler._life) entry.lastRaise = 0, gaps = true;
            }
            if (gaps) CloseGaps();
        }

        void CloseGaps() {
            gaps = false;
            // A handler's end may run code that comes back here, so it happens outside the list.
            std::vector<Entry> ended;
            size_t kept = 0;
            for (size_t i = 0; i < entries.size(); ++i) {
                if (entries[i].lastRaise != Listening) {
                    if (entries[i].handler._held) ended.push_back(std::move(entries[i]));
                } else {
                    if (kept != i) entries[kept] = std::move(entries[i]);
                    ++kept;
                }
            }
            entries.resize(kept);
        }

        template <class Call>
        void Raise(const Call& call) {
            struct Running {
                List& list;
                explicit Running(List& l) : list(l) { list.Hold(), ++list.running; }
                ~Running() {
                    if (--list.running == 0 && list.gaps) list.CloseGaps();
                    list.LetGo();
                }
            } const running(*this);
            const uint64_t now = ++raises;
            const size_t count = entries.size();
            for (size_t i = 0; i < count; ++i) {
                const Entry& entry = entries[i];
                if (now <= entry.lastRaise && entry.handler._life) call(entry.handler);
            }
        }
    };

    List* _list = nullptr;
};

}
