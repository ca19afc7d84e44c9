/*
 * Plain records of missions and of the groups they belong to, linked by MasterMissionGroupId.
 * Their store changes them, and others read them through the const aliases at the end.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "network/records/Missions.h"
#include "network/records/Quests.h"

namespace World {

struct MissionRecord {
    int64_t Id = 0;
    int32_t MasterMissionId = 0;
    int32_t MasterMissionGroupId = 0;
    std::string Name;
    Types::MissionState State{};
    int32_t Progress = 0;
    int32_t NecessaryProgress = 0;
    bool IsProgress = false;  // the last update has raised Progress
    int32_t TargetId = 0;
    Types::QuestEventTriggerKind TriggetKind{};
    Types::MissionKind MissionKind{};
};

struct MissionGroupRecord {
    int32_t MasterMissionGroupId = 0;
    std::string Name;
    int32_t ClearCount = 0;
    int32_t MissionCount = 0;
    bool CanReceiveReward = false;
    // Only missions of events have one.
    std::optional<Types::EventSchedule> EventSchedule;
    std::optional<int64_t> AcceptanceEndTime;

    // The share of the group's missions that are cleared: 3 of 4 gives 0.75. A group without
    // missions gives 0 instead of dividing by zero, and the casts keep the division from being cut
    // to a whole number.
    float AcheivementRate() const { return MissionCount < 1 ? 0 : float(ClearCount) / float(MissionCount); }
};

// As all but their store see them.
using IMissionRecord = const MissionRecord;
using IMissionGroupRecord = const MissionGroupRecord;

}
