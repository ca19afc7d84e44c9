#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <span>
#include <utility>
#include <vector>

#include "foundation/Throw.h"

namespace Foundation::inline Collections {

// Throws where they don't fit.
template <class T>
void CopyInto(const std::vector<T>& items, std::span<T> array, size_t index) {
    if (index > array.size() || items.size() > array.size() - index)
        Throw::ArgumentException(ExceptionArgument::array, ExceptionMessage::Argument_SmallCollection, {});
    std::ranges::copy(items, array.subspan(index).begin());
}

// An unordered list: removal moves the last item into the gap. Walk it by index from the end where items
// may be removed on the way; a range-for over a list that changes throws.
template <class T>
class FastCollection {
  public:
    static constexpr int MinCapacity = 8;

    FastCollection() : FastCollection(MinCapacity) {}
    explicit FastCollection(int capacity) {
        if (capacity < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::capacity);
        _items.reserve(size_t(std::max(capacity, MinCapacity)));
    }

    int Count() const { return int(_items.size()); }
    bool IsEmpty() const { return _items.empty(); }
    int Capacity() const { return int(_items.capacity()); }

    T& operator[](int index) { return _items[Checked(index)]; }
    const T& operator[](int index) const { return _items[Checked(index)]; }

    void Add(T item) {
        _items.push_back(std::move(item));
        ++_version;
    }

    // The last of several equal items.
    int IndexOf(const T& item) const {
        int index = Count() - 1;
        while (index >= 0 && !(_items[size_t(index)] == item)) --index;
        return index;
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    bool Remove(const T& item) {
        const int index = IndexOf(item);
        if (index < 0) return false;
        RemoveAt(index);
        return true;
    }

    void RemoveAt(int index) {
        // The item ends when the list is whole again: its end may run code that comes back here.
        T& gap = _items[Checked(index)];
        [[maybe_unused]] const T removed = std::exchange(gap, std::move(_items.back()));
        _items.pop_back();
        ++_version;
    }

    // Removes and returns the last item.
    T Take() {
        if (IsEmpty()) Throw::InvalidOperationException(ExceptionMessage::InvalidOperation_EmptyCollection);
        T item = std::move(_items.back());
        _items.pop_back();
        ++_version;
        return item;
    }

    void Clear() {
        _items.clear();
        ++_version;
    }

    void CopyTo(std::span<T> array, size_t index = 0) const { CopyInto<T>(_items, array, index); }

    class Enumerator {
      public:
        explicit Enumerator(const FastCollection& list) : _list(list), _version(list._version) {}

        const T& operator*() const { return _list._items[_index]; }
        Enumerator& operator++() {
            ++_index;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const {
            if (_version != _list._version)
                Throw::InvalidOperationException_ConcurrentCollectionModification();
            return _index >= _list._items.size();
        }

      private:
        const FastCollection& _list;
        size_t _index = 0;
        uint32_t _version;
    };
    Enumerator begin() const { return Enumerator(*this); }
    std::default_sentinel_t end() const { return {}; }

  private:
    size_t Checked(int index) const {
        if (size_t(index) >= _items.size()) Throw::ArgumentOutOfRangeException_Index();
        return size_t(index);
    }

    std::vector<T> _items;
    uint32_t _version = 0;
};

}
