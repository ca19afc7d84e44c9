/*
 * Holds one object per kind of saved data in a table and finds it again by its type. The
 * constructor fills the table, the header's templates go through Find for a single kind, and
 * LoadAll walks the whole table. The table isn't changed after construction.
 */
#include "data/savedata/SaveDataManager.h"

#include "data/savedata/HelpSaveData.h"
#include "data/savedata/MissionSaveData.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/QuestSaveData.h"
#include "data/savedata/RecordSaveData.h"
#include "data/savedata/ReviewGuidanceSaveData.h"
#include "platform/core/Format.h"
#include "platform/core/Waits.h"

namespace Data {

using namespace Platform;

SaveDataManager::SaveDataManager() {
    // The fold runs from left to right, so the kinds are loaded in the order of the arguments.
    const auto add = [this]<class... T>(std::unique_ptr<T>... kinds) {
        (_saveDataTable.emplace_back(typeid(T), std::move(kinds)), ...);
    };
    add(std::make_unique<QuestSaveData>(), std::make_unique<MissionSaveData>(),
        std::make_unique<HelpSaveData>(), std::make_unique<OptionSaveData>(),
        std::make_unique<TalkRecordSaveData>(), std::make_unique<ReceivedPartyInvitationRecordSaveData>(),
        std::make_unique<ReceivedGroupInvitationRecordSaveData>(),
        std::make_unique<ReviewGuidanceSaveData>());
}

// Only the exact type matches, never a base class, which is what lets TryGet cast the result down.
// An empty complaint keeps a miss silent, as Reset wants it.
SaveData* SaveDataManager::Find(const std::type_info& type, std::string_view complaint) const {
    for (const auto& [kind, data] : _saveDataTable) {
        if (kind == type) return data.get();
    }
    if (!complaint.empty()) Log::Error(Format(complaint, ShortTypeName(type)));
    return nullptr;
}

Routine<> SaveDataManager::LoadAll() {
    for (const auto& [kind, data] : _saveDataTable) {
        data->Load();
        // Between two frames the kinds further down still hold what they held before.
        co_await NextFrame();
    }
}

}
