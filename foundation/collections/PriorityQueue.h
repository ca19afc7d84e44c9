/*
 * Keeps its items as a binary heap in a vector, ordered by Less, so that the greatest is at the
 * front. Enqueue and Dequeue each restore the heap; changing an item in any other way would break
 * the order.
 */
#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "foundation/Throw.h"

namespace Foundation::inline Collections {

// Gives the greatest item first; equal items leave in no particular order.
template <class T, class Less = std::less<T>>
class PriorityQueue {
  public:
    explicit PriorityQueue(int capacity = 0) {
        if (capacity < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::capacity);
        _elements.reserve(size_t(capacity));
    }

    int Count() const { return int(_elements.size()); }
    void Clear() { _elements.clear(); }

    void Enqueue(T item) {
        _elements.push_back(std::move(item));
        std::push_heap(_elements.begin(), _elements.end(), Less());
    }

    const T& Peek() const {
        if (_elements.empty())
            Throw::InvalidOperationException(ExceptionMessage::InvalidOperation_EmptyCollection);
        return _elements.front();
    }

    T Dequeue() {
        // Called for its check alone: the heap steps below need at least one item.
        Peek();
        // Moves the greatest item to the back, where it can be taken off cheaply.
        std::pop_heap(_elements.begin(), _elements.end(), Less());
        T item = std::move(_elements.back());
        _elements.pop_back();
        return item;
    }

  private:
    std::vector<T> _elements;
};

}
