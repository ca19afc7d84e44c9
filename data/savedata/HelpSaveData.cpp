/*
 * Keeps one update time for each help page in a stored list. Load has to come first, since Write
 * is ignored until then; Write only changes memory and marks the data dirty, and Save brings it to
 * disk.
 */
#include "data/savedata/HelpSaveData.h"

#include <algorithm>

#include "platform/core/FirstWith.h"

namespace Data {

using namespace Platform;

void HelpSaveData::Write(int32_t masterHelpUrlId, int64_t updateTime) {
    // An unread page gives an empty optional, which equals no time, so it always gets past this
    // check.
    if (!_isLoaded || TryGetUpdateTime(masterHelpUrlId) == updateTime) return;
    auto& list = _helpData->DataList;
    auto page = std::ranges::find(list, masterHelpUrlId, &HelpData::Data::MasterHelpUrlId);
    if (page == list.end()) page = list.insert(page, {masterHelpUrlId, 0});
    page->UpdateDate = updateTime;
    _isDirty = true;
}

std::optional<int64_t> HelpSaveData::TryGetUpdateTime(int32_t masterHelpUrlId) const {
    const auto& list = _helpData->DataList;
    auto* const page = FirstWith(list, &HelpData::Data::MasterHelpUrlId, masterHelpUrlId);
    return page ? std::optional(page->UpdateDate) : std::nullopt;
}

void HelpSaveData::Save() {
    if (!_isDirty) return;
    _helpData.Write();
    // If saving fails the data stays dirty, so the next Save tries again.
    _isDirty = !Preferences::Save();
}

void HelpSaveData::Load() {
    _helpData.Load();
    _isLoaded = true;
    _isDirty = false;
}

void HelpSaveData::ResetData() {
    _helpData->DataList.clear();
    _helpData.Remove();
    Preferences::Save();
}

}
