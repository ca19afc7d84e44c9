#include "ui/cards/sorting/ItemUpdateLog.h"

#include <algorithm>
#include <unordered_map>

#include "app/session/AccountAgent.h"
#include "data/savedata/SaveData.h"

namespace Tovanel::UI::ItemUpdateLog {

using namespace Platform;

namespace {

using ItemLog = Data::StoredRecord<std::vector<Entry>>;

void Write(const std::string& saveKey, const std::vector<Entry>& items) {
    ItemLog shown(saveKey);
    *shown = items;
    shown.Write();
    Preferences::Save();
}

std::set<int32_t> UpdatedSince(const std::string& saveKey, const std::vector<Entry>& items) {
    // A damaged log counts as none.
    ItemLog logged(saveKey);
    if (!logged.Load() && App::AccountAgent::HasComeFromElsewhere()) {
        // The log has stayed on the other device, where the player has seen what he has.
        Write(saveKey, items);
        return {};
    }
    std::unordered_map<int32_t, int32_t> levels;
    for (const Entry& entry : *logged) levels[entry.Id] = std::max(levels[entry.Id], entry.Level);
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
    if (!updated.empty()) Write(saveKey, items);
    return updated;
}

}
