#pragma once

#include <list>
#include <unordered_map>
#include <utility>

#include "platform/core/Delegate.h"

namespace Foundation::inline Caching {

// A map of bounded size: a new key takes the place of the one that was used longest ago.
template <class Key, class Value>
class LRUCache {
  public:
    static constexpr int DefaultCapacity = 16;

    using Callback = Platform::Delegate<void(Value&)>;

    // removingValue hears of each value that has to make room, and of all in Clear.
    explicit LRUCache(int capacity = DefaultCapacity, Callback removingValue = nullptr)
        : _capacity(capacity), _removingValue(std::move(removingValue)) {}

    int Capacity() const { return _capacity; }
    const Callback& RemovingValue() const { return _removingValue; }
    bool IsFull() const { return int(_nodes.size()) >= _capacity; }

    // Adds the key or replaces its value; it is the most recent one then. False when it was there.
    bool TryAdd(const Key& key, Value value) {
        if (Value* found = TryGetValue(key)) {
            *found = std::move(value);
            return false;
        }
        if (IsFull() && !_recent.empty()) {
            _removingValue(_recent.back().second);
            _nodes.erase(_recent.back().first);
            _recent.pop_back();
        }
        _recent.emplace_front(key, std::move(value));
        _nodes.emplace(key, _recent.begin());
        return true;
    }
    void Add(const Key& key, Value value) { TryAdd(key, std::move(value)); }

    // Makes the entry the most recent one. None when the key is not there.
    Value* TryGetValue(const Key& key) {
        const auto found = _nodes.find(key);
        if (found == _nodes.end()) return nullptr;
        _recent.splice(_recent.begin(), _recent, found->second);
        return &found->second->second;
    }

    // Looking does not count as use.
    bool ContainsKey(const Key& key) const { return _nodes.contains(key); }

    void Clear() {
        for (auto& [key, value] : _recent) _removingValue(value);
        _nodes.clear();
        _recent.clear();
    }

  private:
    using Entries = std::list<std::pair<Key, Value>>;

    int _capacity;
    Callback _removingValue;
    Entries _recent;
    std::unordered_map<Key, typename Entries::iterator> _nodes;
};

}
