#pragma once

#include <optional>
#include <vector>

#include "data/savedata/SaveData.h"
#include "network/records/Missions.h"

namespace Data {

// Which missions have shown that they are new, and when mission groups last started anew. Nothing is written
// until it is saved. Times are ticks: 100 ns since the start of year 1.
class MissionSaveData final : public SaveData {
  public:
    // Whether the mission has still to show that it is new.
    bool CheckNewIconDisplay(Types::MissionKind kind, int64_t masterMissionId);
    void SetNewIconDisplay(Types::MissionKind kind, int64_t masterMissionId);
    void Save(Types::MissionKind kind);

    std::optional<int64_t> TryGetMissionGroupAccessTime(int64_t missionGroupId) const;
    void SetMissionResetGroupId(int64_t missionGroupId, int64_t accessTime);
    // Nothing uses it yet.
    void SaveGroupData();

    void Load() override;
    // The times of the groups stay.
    void ResetData() override;

  private:
    struct IdListData {
        std::vector<int64_t> newIconDisplayMission;
        FIELDS(newIconDisplayMission);
    };
    struct MissionGroupListData {
        struct MissionGroupResetTime {
            int64_t groupId = 0;
            int64_t beforeAccessTime = 0;
            FIELDS(groupId, beforeAccessTime);
        };
        // What is stored on devices is spelled so.
        std::vector<MissionGroupResetTime> accesMissionGroupData;
        FIELDS(accesMissionGroupData);
    };

    // None for a kind that does not exist.
    StoredRecord<IdListData>* ListOf(Types::MissionKind kind);

    // By kind.
    StoredRecord<IdListData> _newIconDisplay[3] = {StoredRecord<IdListData>("newIconDisplayFieldMission"),
                                                   StoredRecord<IdListData>("newIconDisplayPlayerMission"),
                                                   StoredRecord<IdListData>("newIconDisplayEventMission")};
    StoredRecord<MissionGroupListData> _missionGroupListData{"missionGroupData"};
};

}
