/*
 * Keeps two lists by quest group: one with the new mark and access time of each group, one with
 * the quest last played there. Lookups are linear searches for the first match, and the setters
 * update an existing entry before they add one, so they create no duplicates. Changes stay in
 * memory until the save method of the list concerned is called.
 */
#include "data/savedata/QuestSaveData.h"

#include <algorithm>

#include "platform/core/FirstWith.h"

namespace Data {

using namespace Platform;

const QuestSaveData::QuestListData::NewQuestGroupData* QuestSaveData::Find(int64_t questGroupId) const {
    const auto& groups = _displayBannerQuestGroup->displayQuestGroup;
    return FirstWith(groups, &QuestListData::NewQuestGroupData::questGroupId, questGroupId);
}
QuestSaveData::QuestListData::NewQuestGroupData* QuestSaveData::Find(int64_t questGroupId) {
    // Casting const away is allowed because this overload runs only on an object that is not
    // const. The pointer leads into the vector, so it must not be kept across an insertion or
    // removal.
    return const_cast<QuestListData::NewQuestGroupData*>(std::as_const(*this).Find(questGroupId));
}

void QuestSaveData::QuestListData::Remove(int64_t questGroupId) {
    const auto found = std::ranges::find(displayQuestGroup, questGroupId, &NewQuestGroupData::questGroupId);
    if (found != displayQuestGroup.end()) displayQuestGroup.erase(found);
}

void QuestSaveData::SetDisplayQuestGroupId(int64_t questGroupId, bool newIcon, int64_t accessTime) {
    if (auto* const group = Find(questGroupId)) {
        // The access time passed in is ignored for a known group; only SetLotteryDate changes it
        // later.
        group->newIcon = newIcon;
    } else {
        _displayBannerQuestGroup->displayQuestGroup.push_back({questGroupId, newIcon, accessTime});
    }
}

void QuestSaveData::SetLotteryDate(int64_t questGroupId, int64_t accessTime) {
    if (auto* const group = Find(questGroupId)) group->beforeAccessTime = accessTime;
}

int64_t QuestSaveData::GetBeforeAccessTime(int64_t questGroupId) const {
    const auto* const group = Find(questGroupId);
    return group ? group->beforeAccessTime : 0;
}

std::optional<bool> QuestSaveData::TryGetNewDisplay(int64_t questGroupId) const {
    const auto* const group = Find(questGroupId);
    // An empty result means an unknown group, while false means a known one that is no longer new.
    return group ? std::optional(group->newIcon) : std::nullopt;
}

void QuestSaveData::SetLastPlayQuestId(int64_t questGroupId, int64_t questId) {
    auto& quests = _lastPlayQuest->lastPlayQuestList;
    auto quest =
        std::ranges::find(quests, questGroupId, &LastPlayQuestData::LastPlayQuestDataKeyValue::questGroupId);
    // The new entry starts with quest 0 and gets its real id on the next line, as a known one
    // does.
    if (quest == quests.end()) quest = quests.insert(quest, {questGroupId, 0});
    quest->questId = questId;
}

int64_t QuestSaveData::GetLastPlayQuestId(int64_t questGroupId) const {
    for (const auto& quest : _lastPlayQuest->lastPlayQuestList) {
        if (quest.questGroupId == questGroupId) return quest.questId;
    }
    return -1;
}

void QuestSaveData::SaveQuestGroupData() {
    _displayBannerQuestGroup.Write();
    Preferences::Save();
}

void QuestSaveData::SaveLastPlayQuestData() {
    _lastPlayQuest.Write();
    Preferences::Save();
}

void QuestSaveData::Load() {
    _displayBannerQuestGroup.Load();
    _lastPlayQuest.Load();
}

void QuestSaveData::ResetData() {
    *_displayBannerQuestGroup = {};
    *_lastPlayQuest = {};
    // Both lists are written out empty, so the old entries don't come back with the next Load.
    SaveQuestGroupData();
    SaveLastPlayQuestData();
}

}
