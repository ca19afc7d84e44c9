#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "foundation/Throw.h"

namespace Foundation::inline Collections::inline Specialized {

// A map from int32_t keys. It keeps some nodes of removed entries, so that one whose size goes up and down
// doesn't allocate. Nothing uses it yet.
template <class T>
class IntDictionary {
  public:
    static constexpr int DefaultSize = 17;

    explicit IntDictionary(int capacity = DefaultSize) {
        if (capacity < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::capacity);
        _entries.reserve(size_t(capacity));
    }

    void Add(int32_t key, T value) {
        if (ContainsKey(key)) Throw::ArgumentException_DuplicateKey(key);
        Link(key) = std::move(value);
    }

    // For writing: a key that is not there is added.
    T& operator[](int32_t key) {
        T* found = TryGetValue(key);
        return found ? *found : Link(key);
    }

    bool ContainsKey(int32_t key) const { return _entries.contains(key); }

    // None when the key is not there.
    T* TryGetValue(int32_t key) {
        const auto found = _entries.find(key);
        return found == _entries.end() ? nullptr : &found->second;
    }
    const T* TryGetValue(int32_t key) const { return const_cast<IntDictionary*>(this)->TryGetValue(key); }

    // Gives the removed value.
    std::optional<T> TryRemove(int32_t key) {
        auto node = _entries.extract(key);
        if (!node) return std::nullopt;
        std::optional<T> value = std::exchange(node.mapped(), T());
        if (_spare.size() < MaxSpare) _spare.push_back(std::move(node));
        return value;
    }
    bool Remove(int32_t key) { return TryRemove(key).has_value(); }

    void Clear() { _entries.clear(); }

    // Pairs of key and value, in no particular order.
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

  private:
    using Map = std::unordered_map<int32_t, T>;
    static constexpr size_t MaxSpare = 32;

    T& Link(int32_t key) {
        if (_spare.empty()) return _entries[key];
        auto node = std::move(_spare.back());
        _spare.pop_back();
        node.key() = key;
        return _entries.insert(std::move(node)).position->second;
    }

    Map _entries;
    std::vector<typename Map::node_type> _spare;
};

// Nothing uses it yet.
class IntHashSet {
  public:
    explicit IntHashSet(int capacity) {
        if (capacity < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::capacity);
        _keys.reserve(size_t(capacity));
    }

    // False when the key is there already.
    bool Add(int32_t key) { return _keys.insert(key).second; }
    bool Remove(int32_t key) { return _keys.erase(key) > 0; }
    bool Contains(int32_t key) const { return _keys.contains(key); }
    void Clear() { _keys.clear(); }

  private:
    std::unordered_set<int32_t> _keys;
};

}
