/*
 * Keeps a queue with two ends in a vector whose size is set once. The front lies at _start, the
 * other items follow it, and Slot wraps their places round the end of the vector. A push into a
 * full buffer first pops the opposite end, so _count stays within the capacity. Taking from an
 * empty buffer, or an index outside the count, throws.
 */
#pragma once

#include <ranges>
#include <vector>

#include "platform/core/Error.h"
#include "platform/core/Format.h"

namespace World {

// A row of at most so many items. Pushing into a full one overwrites the item at its other end.
template <class T>
class CircularBuffer {
  public:
    explicit CircularBuffer(int capacity, std::vector<T> items = {})
        : _buffer(std::move(items)), _count(int(_buffer.size())) {
        using Platform::ArgumentError;
        if (capacity < 1)
            throw ArgumentError("Circular buffer cannot have negative or zero capacity.", "capacity");
        // Must come before the resize, which would cut off the surplus and leave _count larger
        // than the vector.
        if (_count > capacity) throw ArgumentError("Too many items to fit circular buffer", "items");
        // From here on the vector's size is the capacity, so nothing may resize it. Free slots
        // hold a default T.
        _buffer.resize(size_t(capacity));
    }

    int Capacity() const { return int(_buffer.size()); }
    int Count() const { return _count; }
    bool IsEmpty() const { return _count == 0; }
    bool IsFull() const { return _count == Capacity(); }

    // 0 is the front.
    T& operator[](int index) { return _buffer[CheckedSlot(index)]; }
    const T& operator[](int index) const { return _buffer[CheckedSlot(index)]; }
    const T& Front() const {
        Expect("Cannot access an empty buffer.");
        return (*this)[0];
    }
    const T& Back() const {
        Expect("Cannot access an empty buffer.");
        return (*this)[_count - 1];
    }

    // From the front to the back.
    auto Items() const {
        // The count is read when the view is made, so the view does not follow a later push or
        // pop.
        return std::views::iota(0, _count) |
               std::views::transform([this](int index) -> const T& { return _buffer[Slot(index)]; });
    }
    std::vector<T> ToArray() const {
        const auto items = Items();
        return {items.begin(), items.end()};
    }

    void PushBack(T item) {
        if (IsFull()) PopFront();
        // The old count leads to the first free slot. With capacity 4, start 3 and two items in
        // slots 3 and 0, the next goes to (3 + 2) % 4 = 1.
        _buffer[Slot(_count++)] = std::move(item);
    }
    // Nothing uses it yet.
    void PushFront(T item) {
        if (IsFull()) PopBack();
        // A step back, made as capacity - 1 steps forward so that the remainder can't be negative:
        // with capacity 4, start 0 becomes 3.
        _start = int(Slot(Capacity() - 1));
        ++_count;
        _buffer[Slot(0)] = std::move(item);
    }
    void PopBack() {
        Expect("Cannot take elements from an empty buffer.");
        _buffer[Slot(--_count)] = T();
    }
    void PopFront() {
        Expect("Cannot take elements from an empty buffer.");
        // The slot stays in the vector, so a fresh T takes the place of the item and what it held.
        _buffer[Slot(0)] = T();
        _start = int(Slot(1));
        --_count;
    }

  private:
    size_t Slot(int index) const { return size_t((_start + index) % Capacity()); }
    size_t CheckedSlot(int index) const {
        if (index >= 0 && index < _count) return Slot(index);
        const char* const complaint = IsEmpty() ? "Cannot access index {0}. Buffer is empty"
                                                : "Cannot access index {0}. Buffer size is {1}";
        throw Platform::ArgumentError(Platform::Format(complaint, index, _count), "index");
    }
    void Expect(const char* complaintIfEmpty) const {
        if (IsEmpty()) throw Platform::InvalidOperation(complaintIfEmpty);
    }

    std::vector<T> _buffer;
    int _start = 0, _count;
};

}
