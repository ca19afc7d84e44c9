#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "platform/core/Fields.h"

// Remembers what a list last showed the character, so that it can mark what is new or has grown since.
namespace Tovanel::UI::ItemUpdateLog {

struct Entry {
    int32_t Id = 0, Level = 0;
    FIELDS(AS(Id, "Item1"), AS(Level, "Item2"));
};

// The ids to mark. If there are any, the log becomes this list: a mark is shown once.
std::set<int32_t> GetUpdateSet(const std::string& saveKey, const std::vector<Entry>& items);

// Whether that list would have any, without looking at it.
bool HasUpdate(const std::string& saveKey, const std::vector<Entry>& items);

// The id and the level are members of an item, or functions that tell them.
template <class Items, class Id, class Level>
std::vector<Entry> EntriesOf(const Items& source, Id id, Level level) {
    std::vector<Entry> items;
    for (const auto& item : source)
        items.push_back({int32_t(std::invoke(id, item)), int32_t(std::invoke(level, item))});
    return items;
}

}
