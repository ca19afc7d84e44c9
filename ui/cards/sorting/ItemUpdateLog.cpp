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

ItemUpdates UpdatesSince(const std::string& saveKey, const std::vector<Entry>& items) {
    // A damaged log counts as none.
    ItemLog logged(saveKey);
    if (!logged.Load() && App::AccountAgent::HasComeFromElsewhere()) {
        // The log has stayed on the other device, where the player has seen what he has.
        Write(saveKey, items);
        return {};
    }
    std::unordered_map<int32_t, int32_t> levels;
    for (const Entry& entry : *logged) levels[entry.Id] = std::max(levels[entry.Id], entry.Level);
    ItemUpdates updates;
    for (const Entry& item : items) {
        const auto known = levels.find(item.Id);
        if (known == levels.end()) {
            updates[item.Id] = ItemUpdate::New;
        } else if (item.Level > known->second) {
            updates[item.Id] = ItemUpdate::Grown;
        }
    }
    return updates;
}

}

ItemUpdates GetUpdateSet(const std::string& saveKey, const std::vector<Entry>& items) {
    const ItemUpdates updates = UpdatesSince(saveKey, items);
    if (!updates.empty()) Write(saveKey, items);
    return updates;
}

ItemUpdate GetGreatestUpdate(const std::string& saveKey, const std::vector<Entry>& items) {
    ItemUpdate greatest{};
    for (const auto& [id, update] : UpdatesSince(saveKey, items)) greatest = std::max(greatest, update);
    return greatest;
}

}
