#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/core/FirstWith.h"

// How the bags look through their lists.
namespace World::Holdings {

// The first of the objects with this key. Some may be none.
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
    if (Record* const held = FirstWith(records, keyOf, std::invoke(keyOf, record))) {
        *held = record;
    } else {
        records.push_back(record);
    }
}

}
