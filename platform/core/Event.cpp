/*
 * Keeps the handler list behind an event and the single handler behind a request, both in counted
 * objects that a subscription can hold beyond the life of their owner. Raises are numbered, and an
 * entry is called while the number of the raise is not above its lastRaise. Ending a handler
 * during a raise only lowers that mark, since the raise walks the list by index; the gaps are
 * closed when the outermost raise ends. Counts and marks are plain numbers without a lock, so
 * everything has to stay on one thread.
 */
#include "platform/core/Event.h"

#include <limits>
#include <vector>

#include "platform/core/Log.h"
#include "platform/core/Request.h"

namespace Platform::Details {

void LogHandlerFailure(const std::exception_ptr& error) { Log::Exception(error, "A listener of an event"); }

void AnyDelegate::Own(void* lambda, void (*drop)(void*)) {
    held = std::shared_ptr<void>(lambda, drop);
    target = lambda;
}

namespace {

// Lies above the raise numbers, so an entry with this mark is still subscribed.
constexpr uint64_t Listening = std::numeric_limits<uint64_t>::max();

struct Entry {
    AnyDelegate handler;
    uint64_t lastRaise;  // the last raise that may call it
    uint32_t id;
};

}

struct AnyEvent::List final : Subscribed {
    std::vector<Entry> entries;
    uint64_t raises = 0;
    uint32_t lastId = 0;
    int running = 0;
    bool gaps = false;

    uint32_t Add(AnyDelegate handler) {
        if (!handler.call) throw ArgumentNull("handler");
        // Closing gaps moves entries, which would make a running raise skip some of them.
        if (running == 0) DropGone();
        entries.push_back({std::move(handler), Listening, ++lastId});
        return lastId;
    }

    void End(uint32_t id) override {
        for (Entry& entry : entries) {
            if (entry.id == id) return Drop(entry);
        }
    }

    void Remove(const AnyDelegate& handler) {
        for (size_t i = entries.size(); i-- > 0;) {
            if (entries[i].lastRaise != 0 && entries[i].handler == handler) return Drop(entries[i]);
        }
    }

    void Drop(Entry& entry) {
        // Raise numbers start at 1, so 0 stops even the raise that is under way.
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
        // Looks only when the next entry would make the vector grow: with room for 8 it scans at 8
        // entries, not at 7.
        if (entries.size() < entries.capacity()) return;
        for (Entry& entry : entries) {
            if (entry.handler.life) continue;
            entry.lastRaise = 0;
            gaps = true;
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
                if (entries[i].handler.held) ended.push_back(std::move(entries[i]));
            } else {
                if (kept != i) entries[kept] = std::move(entries[i]);
                ++kept;
            }
        }
        entries.resize(kept);
    }
};

AnyEvent::~AnyEvent() {
    if (!_list) return;
    // A handler may destroy its own event: with 0 the raise under way calls nobody after it.
    _list->Clear(0);
    _list->LetGo();
}

void AnyEvent::Clear() {
    // Called during raise 5, this marks the entries with 5: that raise goes on to the rest, raise
    // 6 skips them.
    if (_list) _list->Clear(_list->raises);
}

bool AnyEvent::Empty() const { return !_list || !_list->AnyListens(); }

Subscription AnyEvent::AddAny(AnyDelegate&& handler) {
    if (!_list) _list = new List;
    return Subscription(_list, _list->Add(std::move(handler)));
}

void AnyEvent::RemoveAny(const AnyDelegate& handler) {
    if (_list) _list->Remove(handler);
}

void AnyEvent::RaiseAny(Call call, const void* arguments, bool safely) const {
    // A handler may end the event itself.
    struct Running {
        List& list;
        // Also runs when a handler's exception leaves the raise. LetGo comes last because it may
        // delete the list.
        ~Running() {
            if (--list.running == 0 && list.gaps) list.CloseGaps();
            list.LetGo();
        }
    } const running{*_list};
    List& list = running.list;
    list.Hold();
    ++list.running;
    const uint64_t now = ++list.raises;
    // What a handler adds lies past this count and waits for a later raise.
    const size_t count = list.entries.size();
    for (size_t i = 0; i < count; ++i) {
        const Entry& entry = list.entries[i];
        if (now > entry.lastRaise || !entry.handler.life) continue;
        try {
            call(arguments, entry.handler);
        } catch (...) {
            if (!safely) throw;
            LogHandlerFailure(std::current_exception());
        }
    }
}

struct AnyRequest::Bound final : Subscribed {
    void End(uint32_t ended) override {
        if (ended == id) handler = {};
    }
    AnyDelegate handler;
    uint32_t id = 0;
};

AnyRequest::~AnyRequest() {
    if (!_bound) return;
    _bound->handler = {};
    _bound->LetGo();
}

AnyRequest::operator bool() const { return _bound && _bound->handler; }

Subscription AnyRequest::BindAny(AnyDelegate&& handler) {
    if (!_bound) _bound = new Bound;
    _bound->handler = std::move(handler);
    // Binding again raises the id from 1 to 2, so the end of the first subscription no longer
    // matches and leaves the new handler in place.
    return Subscription(_bound, ++_bound->id);
}

AnyDelegate AnyRequest::Answerer() const { return _bound ? _bound->handler : AnyDelegate(); }

}
