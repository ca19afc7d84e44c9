/*
 * Describes missions for the MessagePack templates: newly opened ones, the progress and state of
 * released ones, and the totals of a group. MissionGroup holds its counts as they are sent and has
 * no list of missions to check them against.
 */
#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Schedules.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

ENUM(MissionKind, (Field, 0), (Player, 1), (Event, 2));
ENUM(MissionState, (Unreleased, 0), (Progressing, 1), (Achieved, 2), (RewardReceived, 3));

// A mission that has just opened.
struct Mission {
    int64_t Id = 0;
    int64_t MasterMissionId = 0;
    FIELDS(Id, MasterMissionId);
};

struct MissionEventProgress {
    int64_t MasterMissionEventId = 0;
    int64_t Progress = 0;
    FIELDS(MasterMissionEventId, Progress);
};

struct ReleasedMission {
    int64_t Id = 0;
    int64_t MasterMissionId = 0;
    MissionEventProgress EventProgress;
    // Starts as Unreleased, the state numbered 0, and stays so if the data has no state.
    MissionState State{};
    FIELDS(Id, MasterMissionId, EventProgress, State);
};

struct MissionGroup {
    int64_t MasterMissionGroupId = 0;
    int64_t ClearCount = 0;
    int64_t AchievedCount = 0;
    std::optional<Types::EventSchedule> EventSchedule;
    // Separate from the schedule, so either may be present without the other.
    std::optional<int64_t> RewardReceivableEndAt;
    FIELDS(MasterMissionGroupId, ClearCount, AchievedCount, EventSchedule, RewardReceivableEndAt);
};

ENUM(MissionInfoUpdateReason, (DebugCommand, 0));
ENUM(MissionResetResultCode, (Success, 0), (Failure, 1000));
ENUM(MissionRewardReceiveResultCode, (Success, 0), (Failure, 1000), (NotReceivable, 1001));

}
