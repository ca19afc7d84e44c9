#include "platform/core/Alive.h"

#include <deque>
#include <mutex>
#include <vector>

namespace Platform {

constinit const Life::Slot Life::s_always{0};

namespace {

using Slot = std::atomic<uint64_t>;

struct Slots {
    std::mutex lock;
    std::deque<Slot> all;
    std::vector<Slot*> free;
};

Slots& AllSlots() {
    // Never destroyed: static objects end their lives after main.
    static Slots& slots = *new Slots;
    return slots;
}

// Stands in the field of an object whose life has ended.
Slot s_ended{~uint64_t(0)};

}

Life Alive::GetLife() const {
    Slot* slot = _slot.load(std::memory_order_acquire);
    if (!slot) {
        Slots& slots = AllSlots();
        const std::lock_guard hold(slots.lock);
        slot = _slot.load(std::memory_order_relaxed);
        if (!slot) {
            if (slots.free.empty()) {
                slot = &slots.all.emplace_back(1);
            } else {
                slot = slots.free.back();
                slots.free.pop_back();
            }
            _generation = slot->load(std::memory_order_relaxed);
            _slot.store(slot, std::memory_order_release);
        }
    }
    return Life(slot, _generation);
}

void Alive::EndLife() {
    Slot* slot = _slot.exchange(&s_ended, std::memory_order_acq_rel);
    if (!slot || slot == &s_ended) {
        // What asks for the life of an ended object must read "gone".
        _generation = 0;
        return;
    }
    slot->fetch_add(1, std::memory_order_relaxed);
    _generation = 0;
    Slots& slots = AllSlots();
    const std::lock_guard hold(slots.lock);
    slots.free.push_back(slot);
}

}
