#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Items.h"
#include "network/records/Missions.h"
#include "network/records/Quests.h"

namespace Data {

struct MissionTable : DataTable<MissionTable> {
    struct Mission {
        int32_t ID = 0;
        std::string Name;
        Types::MissionKind MissionKind{};
        int32_t MissionGroupId = 0;
        int32_t SuccessMissionEventId = 0;
        int64_t DefaultProgressCount = 0;
        int32_t ReleaseQuestId = 0;
        int32_t ReleaseMissionId = 0;
        FIELDS(ID, Name, MissionKind, MissionGroupId, SuccessMissionEventId, DefaultProgressCount,
               ReleaseQuestId, ReleaseMissionId);
    };

    std::vector<Mission> items;
    FIELDS(items);
};

// Mission groups, to which missions belong.
struct MissionGroupTable : DataTable<MissionGroupTable> {
    struct MissionGroup {
        int32_t ID = 0;
        int32_t MissionFieldGroupId = 0;
        int32_t VisualKitId = 0;  // row of MissionGroupIconTable, else of AreaTable
        std::string Name;
        bool CloseFlag = false;
        Types::MissionKind MissionKind{};
        int32_t Priority = 0;
        FIELDS(ID, MissionFieldGroupId, VisualKitId, Name, CloseFlag, MissionKind, Priority);
    };

    std::vector<MissionGroup> items;
    FIELDS(items);
};

struct MissionGroupIconTable : DataTable<MissionGroupIconTable> {
    struct MissionGroupIcon {
        int32_t ID = 0;
        std::string IconImagePath;
        FIELDS(ID, IconImagePath);
    };

    std::vector<MissionGroupIcon> items;
    FIELDS(items);
};

// Fields of a mission field group. The client does not read them.
struct MissionFieldGroupTable : DataTable<MissionFieldGroupTable> {
    struct MissionFieldGroup {
        int32_t ID = 0;
        int32_t MissionFieldGroupId = 0;
        int32_t FieldId = 0;
        FIELDS(ID, MissionFieldGroupId, FieldId);
    };

    std::vector<MissionFieldGroup> items;
    FIELDS(items);
};

// Mission targets: what has to happen, and how often.
struct ExcelMissionEventTable : DataTable<ExcelMissionEventTable> {
    struct MissionEvent {
        int32_t ID = 0;
        Types::QuestEventTriggerKind TriggerKind{};
        int32_t TargetId = 0;
        std::vector<int32_t> TargetIds;
        std::string TargetTag;
        Types::ItemCategory ItemCategory{};
        int64_t NecessaryProgress = 0;
        int32_t DestinationArea = 0;
        int32_t TargetPointId = 0;
        FIELDS(ID, TriggerKind, TargetId, TargetIds, TargetTag, ItemCategory, NecessaryProgress,
               DestinationArea, TargetPointId);
    };

    std::vector<MissionEvent> items;
    FIELDS(items);
};

struct ExcelMissionRewardTable : DataTable<ExcelMissionRewardTable> {
    struct MissionReward {
        int32_t ID = 0;
        int32_t MissionId = 0;
        Types::ItemCategory RewardCategory{};
        int32_t RewardId = 0;
        int32_t RewardAmount = 0;
        FIELDS(ID, MissionId, RewardCategory, RewardId, RewardAmount);
    };

    std::vector<MissionReward> items;
    FIELDS(items);
};

// Dates at which the missions of a group start anew.
struct ExcelMissionResetScheduleTable : DataTable<ExcelMissionResetScheduleTable> {
    struct MissionResetSchedule {
        int32_t ID = 0;
        int32_t MissionGroupId = 0;
        int64_t ResetDate = 0;  // date
        FIELDS(ID, MissionGroupId, ResetDate);
    };

    std::vector<MissionResetSchedule> items;
    FIELDS(items);

    // The mission groups whose reset is due today, in Japan. The save data notes the time; saving it is left
    // to the caller.
    std::vector<int64_t> TryFindMissionResetNow() const;
};

// What the guide says, and what triggers it.
struct MentionTable : DataTable<MentionTable> {
    // In a row: for any quest, for any target.
    static constexpr int32_t IgnoreQuestId = 0, IgnoreTargetId = 0;

    struct MentionWord {
        int32_t WordId = 0;
        std::string Text;
        int32_t IconId = 0;  // row of CharacterIconTable
        Types::MentionBalloonKind BalloonKind{};
        int32_t SoundEffectId = 0;  // row of SoundEffectTable
        FIELDS(WordId, Text, IconId, BalloonKind, SoundEffectId);
    };

    struct Mention {
        int32_t ID = 0;
        int32_t MasterQuestId = IgnoreQuestId;
        Types::MentionTriggerKind TriggerKind{};
        int32_t TargetId = IgnoreTargetId;
        int32_t AreaId = 0;
        int32_t TriggerCount = 0;
        std::vector<MentionWord> Words;
        Types::MentionStepKind StepKind{};
        int32_t TriggerLimitCount = 0;
        FIELDS(ID, MasterQuestId, TriggerKind, TargetId, AreaId, TriggerCount, Words, StepKind,
               TriggerLimitCount);
    };

    std::vector<Mention> items;
    FIELDS(items);

    // The first row in stored order that fits; rows may be for any quest, or for any target.
    const Mention* TryFind(int32_t masterQuestId, Types::MentionTriggerKind triggerKind,
                           int32_t targetId) const;
    // All rows of exactly that quest.
    std::vector<const Mention*> TryFind(int32_t masterQuestId, Types::MentionTriggerKind triggerKind) const;

  private:
    RowsBy<Mention, Types::MentionTriggerKind> _ofTrigger{&Mention::TriggerKind};
};

}
