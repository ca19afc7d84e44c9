/*
 * Builds two lookups over lists of rows: a hash table from ID to position, and a sorted list for
 * keys that rows may share. Both store positions, not rows, so a list must keep its order once it
 * is indexed.
 */
#include "data/masterdata/DataTable.h"

#include <algorithm>
#include <bit>

#include "platform/core/Error.h"
#include "platform/core/Log.h"

namespace Data {

using namespace Platform;

namespace {

void LogDuplicate(std::string_view key, const std::type_info& row) {
    const std::string name = ShortTypeName(row);
    Log::Error("An item with the same key has already been added. Key: " + std::string(key) + " (" +
               name.substr(0, name.find('<')) + ")");
}
void LogDuplicate(int64_t key, const std::type_info& row) { LogDuplicate(std::to_string(key), row); }

}

void DataCache::Clear(size_t count) {
    // At least half of the slots stay free, so a probe for a missing ID meets an empty one and
    // ends. Three rows give 8 slots and a shift of 29, which leaves the top 3 bits of the hash: 0
    // to 7.
    _slots.assign(std::bit_ceil(2 * count + 2), Slot());
    _shift = std::countl_zero(uint32_t(_slots.size())) + 1;
}

void DataCache::Add(int32_t id, int32_t at, const std::type_info& row) {
    if (id == -1) return;
    size_t slot = FirstSlot(id);
    for (; _slots[slot].id != -1; slot = (slot + 1) & (_slots.size() - 1)) {
        // Fill runs from the last row to the first, so the entry that stays is the later row's.
        if (_slots[slot].id == id) return LogDuplicate(id, row);
    }
    _slots[slot] = {id, at};
}

template <class Key>
void KeyIndex<Key>::Make(std::vector<Entry> entries) {
    // Stable, so that equal keys keep the order of their rows: keys 7, 3, 7 become 3 at 1, 7 at 0,
    // 7 at 2.
    std::ranges::stable_sort(entries, {}, &Entry::key);
    _entries = std::move(entries);
    _isMade = true;
}

template <class Key>
std::span<const typename KeyIndex<Key>::Entry> KeyIndex<Key>::Find(Key key) const {
    return std::ranges::equal_range(_entries, key, {}, &Entry::key);
}

template <class Key>
void KeyIndex<Key>::LogDuplicates(const std::type_info& row) const {
    for (size_t i = 1; i < _entries.size(); ++i) {
        if (_entries[i].key == _entries[i - 1].key) LogDuplicate(_entries[i].key, row);
    }
}

template class KeyIndex<int64_t>;
template class KeyIndex<std::string_view>;

}
