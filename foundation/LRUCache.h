#pragma once

#include <list>
#include <unordered_map>
#include <utility>

namespace Foundation::inline Caching {

// A map of bounded size: a new key takes the place of the one that was used longest ago.
template <class Key, class Value>
class LRUCache {
  public:
    static constexpr int DefaultCapacity = 16;

    explicit LRUCache(int capacity = DefaultCapacity) : _capacity(capacity) {}

    int Capacity() const { return _capacity; }
    bool IsFull() const { return int(_nodes.size()) >= _capacity; }

    // Adds the key or replaces its value; it is the most recent one then. False when it was there.
    bool TryAdd(const Key& key, Value value) {
        if (Value* found = TryGetValue(key)) {
            *found = std::move(value);
            return false;
        }
        if (IsFull() && !_recent.empty()) {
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
        _nodes.clear();
        _recent.clear();
    }

  private:
    using Entries = std::list<std::pair<Key, Value>>;

    int _capacity;
    Entries _recent;
    std::unordered_map<Key, typename Entries::iterator> _nodes;
};

}
