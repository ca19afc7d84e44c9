#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace Foundation {

// A small map that keeps the order of arrival. Adding and removing move its values: hold keys, not addresses.
template <class Key, class Value>
class OrderedMap {
  public:
    using Entry = std::pair<Key, Value>;

    // Null when the key is not there.
    Value* Find(const Key& key) {
        const auto found = std::ranges::find(_entries, key, &Entry::first);
        return found == _entries.end() ? nullptr : &found->second;
    }
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const Key& key) const { return Find(key) != nullptr; }

    // A key that is not there is added at the end.
    Value& operator[](const Key& key) {
        Value* const found = Find(key);
        return found ? *found : _entries.emplace_back(key, Value()).second;
    }

    bool Remove(const Key& key) {
        const auto found = std::ranges::find(_entries, key, &Entry::first);
        if (found == _entries.end()) return false;
        // The value's end may run code that looks at the map.
        [[maybe_unused]] const Entry removed = std::move(*found);
        _entries.erase(found);
        return true;
    }
    void Clear() { std::exchange(_entries, {}); }

    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

  private:
    std::vector<Entry> _entries;
};

}
