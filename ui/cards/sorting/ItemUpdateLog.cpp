#include "ui/cards/sorting/ItemUpdateLog.h"

#include <algorithm>
#include <unordered_map>

#include "data/savedata/SaveData.h"

namespace Tovanel::UI::ItemUpdateLog {

using namespace Platform;

namespace {

using ItemLog = Data::StoredRecord<std::vector<Entry>>;

// The level by id. A damaged log counts as none.
std::unordered_map<int32_t, int32_t> Load(const std::string& saveKey) {
    std::unordered_map<int32_t, int32_t> levels;
    ItemLog logged(saveKey);
    if (logged.Load())
        for (const Entry& entry : *logged) levels[entry.Id] = std::max(levels[entry.Id], entry.Level);
    return levels;
}

std::set<int32_t> UpdatedSince(const std::string& saveKey, const std::vector<Entry>& items) {
    const auto levels = Load(saveKey);
    std::set<int32_t> updated;
    for (const Entry& item : items) {
        const auto known = levels.find(item.Id);
        if (known == levels.end() || item.Level > known->second) updated.insert(item.Id);
    }
    return updated;
}

}

bool HasUpdate(const std::string& saveKey, const std::vector<Entry>& items) {
    return !UpdatedSince(saveKey, items).empty();
}

std::set<int32_t> GetUpdateSet(const std::string& saveKey, const std::vector<Entry>& items) {
    const std::set<int32_t> updated = UpdatedSince(saveKey, items);
    if (!updated.empty()) {
        ItemLog shown(saveKey);
        *shown = items;
        shown.Write();
        Preferences::Save();
    }
    return updated;
}

}
