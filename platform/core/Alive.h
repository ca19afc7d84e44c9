#pragma once

#include <atomic>
#include <cstdint>

namespace Platform {

// Tells whether one object still lives, wherever and however long a copy is kept.
class Life {
  public:
    // A life that never ends, for what belongs to no object.
    Life() : _slot(&s_always), _generation(0) {}

    static Life Ended() { return Life(&s_always, 1); }

    explicit operator bool() const { return _slot->load(std::memory_order_relaxed) == _generation; }
    bool operator==(const Life&) const = default;

  private:
    friend class Alive;
    using Slot = std::atomic<uint64_t>;
    Life(const Slot* slot, uint64_t generation) : _slot(slot), _generation(generation) {}

    static const Slot s_always;

    // Slots are never given back to the system: a stale copy reads a later generation.
    const Slot* _slot;
    uint64_t _generation;
};

// The base of every class that binds a member function of itself or names itself in a reference.
class Alive {
  public:
    Life GetLife() const;

  protected:
    Alive() = default;
    Alive(const Alive&) {}
    Alive& operator=(const Alive&) { return *this; }
    ~Alive() { EndLife(); }

    // Makes references and delegates to this object stand aside before its memory goes.
    void EndLife();

  private:
    // Taken when somebody first asks: most objects are never named.
    mutable std::atomic<std::atomic<uint64_t>*> _slot = nullptr;
    mutable uint64_t _generation = 0;
};

}
