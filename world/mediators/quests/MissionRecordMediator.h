/*
 * Joins the game's mission logic to the servers. Lists are asked for by character and answer
 * through one of two callbacks, while the events bring changes that nobody asked for. Rewards and
 * resets name no character, only the missions or groups concerned. Groups go by two kinds of id:
 * the list queries take a 32-bit master id, the reset takes 64-bit group ids.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/http/MissionsEndpoints.h"
#include "network/records/Items.h"
#include "network/records/Missions.h"
#include "network/records/Obtained.h"
#include "network/records/Quests.h"
#include "world/mediators/HttpFailedResponse.h"
#include "world/mediators/Mediator.h"

namespace World {

using MissionGroupListResponse = Delegate<void(const std::vector<Types::MissionGroup>&)>;
using FieldMissionListResponse =
    Delegate<void(const std::vector<Types::ReleasedMission>&, const std::optional<Types::MissionGroup>&)>;
using EventMissionListResponse = FieldMissionListResponse;
using PlayerMissionListResponse =
    Delegate<void(const std::vector<Types::ReleasedMission>&, int32_t clearCount)>;
using MissionListResponse = Delegate<void(const std::vector<Types::ReleasedMission>&)>;
using MissionRewardReceiveResponse =
    Delegate<void(const Types::ObtainedItemSet&, int64_t beforeOverallPower, int64_t afterOverallPower,
                  const Types::CollectionBonus& before, const Types::CollectionBonus& after)>;
// All lists have the same errors; one that is none of them is -1.
using MissionListFailedResponse = HttpFailedResponse<Network::MissionSearch::Error>;

// Missions and their rewards, on the servers. Maintenance and unreadable answers end in the error scene, and
// nobody is called back.
struct MissionRecordMediator : NetworkMediator {
    // Never raised: these lists are asked for.
    Event<const std::optional<Types::MissionGroup>&, const std::vector<Types::ReleasedMission>&>
        NotifyFieldMissionList, NotifyEventMissionList;
    // Both kinds come in one event with the same type, so only the order tells them apart: fields
    // first, then events.
    Event<const std::vector<Types::MissionGroup>& /*ofFields*/,
          const std::vector<Types::MissionGroup>& /*ofEvents*/>
        NotifyMissionGroupList;
    Event<int64_t /*missionId*/, const Types::MissionEventProgress&> NotifyMissionEventProgress;
    // Not to be confused with NotifyNewMissions below: this one carries ReleasedMission records,
    // that one Mission records, and each has its own notification from the server.
    Event<const std::vector<Types::ReleasedMission>&> NotifyReleasedNewMissions;
    Event<const std::vector<Types::Mission>&> NotifyNewMissions;
    Event<int64_t /*missionId*/> NotifyMissionSucceed;
    Event<Types::MissionInfoUpdateReason> NotifyMissionInfoUpdate;
    // Raised from what the player obtains, not from the answer to RequestMissionRewardReceive, so
    // it does not replace that request's callbacks.
    Event<const Types::ObtainedItemSet&, const std::vector<Types::DisplayAvatarPassive>&>
        NotifyMissionRewardObtainItem;

    Query<void(int64_t characterId, MissionGroupListResponse, MissionListFailedResponse)>
        RequestFieldMissionGroupList, RequestEventMissionGroupList;
    // The group in the answer may be absent even when the list succeeds.
    Query<void(int64_t characterId, int32_t masterMissionGroupId, FieldMissionListResponse,
               MissionListFailedResponse)>
        RequestFieldMissionList;
    Query<void(int64_t characterId, int32_t masterMissionGroupId, EventMissionListResponse,
               MissionListFailedResponse)>
        RequestEventMissionList;
    // Besides the list, the answer tells the clear count, which the other lists lack.
    Query<void(int64_t characterId, PlayerMissionListResponse, MissionListFailedResponse)>
        RequestPlayerMissionList;
    Query<void(int64_t characterId, Types::QuestEventTriggerKind, MissionListResponse,
               MissionListFailedResponse)>
        RequestMissionSearch;
    // An answer that grants nothing is a failure, even with the code 0.
    Request<void(const std::vector<int64_t>& missionIds, MissionRewardReceiveResponse, FailedResponse)>
        RequestMissionRewardReceive;
    // These are group ids. Mission ids have the same type, so the compiler would not notice a
    // mix-up.
    Request<void(const std::vector<int64_t>& missionGroupIds, SuccessResponse, FailedResponse)>
        RequestMissionReset;
};

}
