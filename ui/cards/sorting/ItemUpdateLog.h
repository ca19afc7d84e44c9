#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "platform/core/Fields.h"

namespace Tovanel::UI {

// What a list has not shown of an item yet.
enum class ItemUpdate { None, Grown, New };

// By master id.
using ItemUpdates = std::map<int32_t, ItemUpdate>;

// Remembers what a list last showed the character, so that it can mark what is new or has grown since.
namespace ItemUpdateLog {

struct Entry {
    int32_t Id = 0, Level = 0;
    FIELDS(AS(Id, "Item1"), AS(Level, "Item2"));
};

// What to mark. If there is anything, the log becomes this list: a mark is shown once.
ItemUpdates GetUpdateSet(const std::string& saveKey, const std::vector<Entry>& items);

// The greatest of them, without looking at the list.
ItemUpdate GetGreatestUpdate(const std::string& saveKey, const std::vector<Entry>& items);

// The id and the level are members of an item, or functions that tell them.
template <class Items, class Id, class Level>
std::vector<Entry> EntriesOf(const Items& source, Id id, Level level) {
    std::vector<Entry> items;
    for (const auto& item : source)
        items.push_back({int32_t(std::invoke(id, item)), int32_t(std::invoke(level, item))});
    return items;
}

}

}
