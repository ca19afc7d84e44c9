#pragma once

#include <optional>
#include <vector>

#include "data/savedata/SaveData.h"

namespace Data {

// Which quest groups the quest board has shown, and which quest was last played where. Nothing is written
// until it is saved. Times are ticks: 100 ns since the start of year 1.
class QuestSaveData final : public SaveData {
  public:
    // The time is that of the first access; later ones keep it.
    void SetDisplayQuestGroupId(int64_t questGroupId, bool newIcon, int64_t accessTime);
    // Does nothing for a group that is not known.
    void SetLotteryDate(int64_t questGroupId, int64_t accessTime);
    bool HasQuestGroupId(int64_t questGroupId) const { return Find(questGroupId) != nullptr; }
    // 0 for a group that is not known.
    int64_t GetBeforeAccessTime(int64_t questGroupId) const;
    // Whether the group still shows that it is new; none for one that is not known.
    std::optional<bool> TryGetNewDisplay(int64_t questGroupId) const;

    void SetLastPlayQuestId(int64_t questGroupId, int64_t questId);
    int64_t GetLastPlayQuestId(int64_t questGroupId) const;  // -1 for none

    void SaveQuestGroupData();
    void SaveLastPlayQuestData();

    void Load() override;
    void ResetData() override;

    // As it is stored.
    struct QuestListData {
        struct NewQuestGroupData {
            int64_t questGroupId = 0;
            bool newIcon = false;
            int64_t beforeAccessTime = 0;
            FIELDS(questGroupId, newIcon, beforeAccessTime);
        };
        std::vector<NewQuestGroupData> displayQuestGroup;
        FIELDS(displayQuestGroup);

        // The first entry of that group, if there is one.
        void Remove(int64_t questGroupId);
    };

  private:
    struct LastPlayQuestData {
        struct LastPlayQuestDataKeyValue {
            int64_t questGroupId = 0;
            int64_t questId = 0;
            FIELDS(questGroupId, questId);
        };
        std::vector<LastPlayQuestDataKeyValue> lastPlayQuestList;
        FIELDS(lastPlayQuestList);
    };

    const QuestListData::NewQuestGroupData* Find(int64_t questGroupId) const;
    QuestListData::NewQuestGroupData* Find(int64_t questGroupId);

    StoredRecord<QuestListData> _displayBannerQuestGroup{"displayBannerQuestGroup"};
    StoredRecord<LastPlayQuestData> _lastPlayQuest{"lastPlayQuest"};
};

}
