/*
 * Describes the calls that fetch missions. Field and event missions are read in two steps: the
 * group list is asked for with a character, then a MissionGroupId goes into the matching mission
 * list. Player missions and the search need no group and answer with missions at once. The mission
 * lists all hold ReleasedMission, whichever call brought them.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Missions.h"
#include "network/records/Quests.h"

namespace Network {

struct FieldMissionGroupList {
    static constexpr const char* Uri = "/mission/group/field/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::MissionGroup>> MissionGroups;
        FIELDS(MissionGroups);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(FieldMissionGroupList);

struct FieldMissionList {
    static constexpr const char* Uri = "/mission/field/list";
    struct Arguments {
        int64_t CharacterId = 0;
        /* Both arguments are int64_t and are given by position, as in
           FieldMissionListRequest({characterId, missionGroupId}); swapped ones still compile. */
        int64_t MissionGroupId = 0;
        FIELDS(CharacterId, MissionGroupId);
    };
    struct ResponseData {
        /* The group comes along with its missions, but each can be none without the other. */
        std::shared_ptr<Types::MissionGroup> MissionGroup;
        std::optional<std::vector<Types::ReleasedMission>> FieldMissions;
        FIELDS(MissionGroup, FieldMissions);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(FieldMissionList);

struct EventMissionGroupList {
    static constexpr const char* Uri = "/mission/group/event/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::MissionGroup>> MissionGroups;
        FIELDS(MissionGroups);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(EventMissionGroupList);

struct EventMissionList {
    static constexpr const char* Uri = "/mission/event/list";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MissionGroupId = 0;
        FIELDS(CharacterId, MissionGroupId);
    };
    struct ResponseData {
        std::shared_ptr<Types::MissionGroup> MissionGroup;
        /* Differs from FieldMissionList in the name of this field, so code written for one answer
           does not compile for the other. */
        std::optional<std::vector<Types::ReleasedMission>> EventMissions;
        FIELDS(MissionGroup, EventMissions);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(EventMissionList);

struct PlayerMissionList {
    static constexpr const char* Uri = "/mission/player/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::ReleasedMission>> PlayerMissions;
        /* Sent as a number of its own beside the list; nothing here derives it from PlayerMissions
           or checks it against them. */
        int64_t ClearCount = 0;
        FIELDS(PlayerMissions, ClearCount);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(PlayerMissionList);

struct MissionSearch {
    static constexpr const char* Uri = "/mission/search";
    struct Arguments {
        int64_t CharacterId = 0;
        /* The braces make it the enum's zero value; without them an unset kind would be sent with
           whatever was in memory. */
        Types::QuestEventTriggerKind EventTriggerKind{};
        FIELDS(CharacterId, EventTriggerKind);
    };
    struct ResponseData {
        std::optional<std::vector<Types::ReleasedMission>> Missions;
        FIELDS(Missions);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(MissionSearch);

}
