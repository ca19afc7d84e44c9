#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// How the bags look through their lists.
namespace World::Holdings {

// The first record with this key, or null.
template <class Records, class Key, class KeyOf>
auto* FindIn(Records& records, const Key& key, KeyOf keyOf) {
    const auto found = std::ranges::find(records, key, keyOf);
    return found == records.end() ? nullptr : &*found;
}

// The same among shared objects, of which some may be none.
template <class T, class Key, class KeyOf>
std::shared_ptr<T> FindShared(const std::vector<std::shared_ptr<T>>& objects, const Key& key, KeyOf keyOf) {
    for (const auto& object : objects) {
        if (object && std::invoke(keyOf, *object) == key) return object;
    }
    return nullptr;
}

// Takes the place of the record with its key, or the last place.
template <class Record, class KeyOf>
void AddOrReplace(std::vector<Record>& records, const Record& record, KeyOf keyOf) {
    if (Record* const held = FindIn(records, std::invoke(keyOf, record), keyOf)) {
        *held = record;
    } else {
        records.push_back(record);
    }
}

}
