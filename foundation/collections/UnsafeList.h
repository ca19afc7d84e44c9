/*
 * Wraps a vector for a list and a stack that share their storage, count and copying through one
 * base class. Indexing and Pop go straight to the vector, so the caller has to keep the index in
 * range and the stack filled. Adding may move the items, which ends references taken before.
 */
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "foundation/bytes/ToStringBuilder.h"
#include "foundation/collections/FastCollection.h"

namespace Foundation::inline Collections {

// What the list and the stack for inner loops share: a plain array that checks nothing.
template <class T>
class BaseCollection {
  public:
    explicit BaseCollection(int capacity = 4) {
        if (capacity < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::capacity);
        _items.reserve(size_t(capacity));
    }

    int Count() const { return int(_items.size()); }
    void Clear() { _items.clear(); }
    std::vector<T> ToArray() const { return _items; }
    void CopyTo(std::span<T> array, size_t index = 0) const { CopyInto<T>(_items, array, index); }
    std::string ToString() const {
        return ToStringBuilder(*this).AppendLength("items", _items.size()).ToString();
    }

  protected:
    std::vector<T> _items;
};

// Nothing uses it yet.
template <class T>
class UnsafeList : public BaseCollection<T> {
  public:
    using BaseCollection<T>::BaseCollection;

    T& operator[](int index) { return this->_items[size_t(index)]; }
    const T& operator[](int index) const { return this->_items[size_t(index)]; }

    // Changes the room only, not the count; a negative number asks for none.
    void EnsureCapacity(int required) { this->_items.reserve(size_t(std::max(required, 0))); }
    void Add(T item) { this->_items.push_back(std::move(item)); }
    // Works on a copy, so a list can be added to itself without growing under its own loop.
    void AddRange(const BaseCollection<T>& collection) { AddRange(collection.ToArray()); }
    template <class List>
        requires requires(const List& list) { *list.begin(); }
    // Takes whatever has a begin; BaseCollection has none and so goes to the overload above.
    void AddRange(const List& list) {
        for (const auto& item : list) Add(item);
    }
};

// Nothing uses it yet.
template <class T>
class UnsafeStack : public BaseCollection<T> {
  public:
    explicit UnsafeStack(int capacity) : BaseCollection<T>(capacity) {}

    void Push(T item) { this->_items.push_back(std::move(item)); }

    // Look at Count first, or use TryPop.
    T Pop() {
        T item = std::move(this->_items.back());
        this->_items.pop_back();
        return item;
    }
    bool TryPop(T& item) {
        if (this->_items.empty()) {
            // On failure the caller's item is overwritten too, so an old value is not mistaken for
            // a popped one.
            item = T();
            return false;
        }
        item = Pop();
        return true;
    }
};

}
