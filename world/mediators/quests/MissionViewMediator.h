/*
 * Carries mission records between the game's logic and the views that list them. Refresh events
 * bring a whole list, update events a single record, and add events a list of further records.
 * Fields and events have twin members with equal types, while the player's own missions come
 * without a group but with totals. The records are shared pointers, so a receiver holds the same
 * object as the sender and sees its changes.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "network/records/Missions.h"
#include "network/records/Obtained.h"
#include "world/ecs/components/MissionRecord.h"
#include "world/mediators/Mediator.h"

namespace World {

using MissionRecordList = std::vector<std::shared_ptr<IMissionRecord>>;
using MissionGroupRecordList = std::vector<std::shared_ptr<IMissionGroupRecord>>;
using MissionGroupRecordsResponse = Delegate<void(const MissionGroupRecordList&)>;
using MissionRecordsResponse =
    Delegate<void(const MissionRecordList&, const std::shared_ptr<IMissionGroupRecord>&)>;
using PlayerMissionRecordsResponse =
    Delegate<void(const MissionRecordList&, float achievementRate, bool canRewardReceive)>;
using MissionRewardReceiveRecordsResponse = Delegate<void(const MissionRecordList&)>;

// Missions, for their list and the information panel.
struct MissionViewMediator : UIMediator {
    using Record = std::shared_ptr<IMissionRecord>;
    using GroupRecord = std::shared_ptr<IMissionGroupRecord>;

    Event<const MissionGroupRecordList&> NotifyRefreshFieldMissionGroupView,
        NotifyRefreshEventMissionGroupView;
    Event<const MissionRecordList&, const GroupRecord&> NotifyRefreshFieldMissionItemView,
        NotifyRefreshEventMissionItemView;
    // The group comes along with the single record, so that a view can renew both from one event.
    Event<const Record&, const GroupRecord&> NotifyUpdateFieldMissionItemView,
        NotifyUpdateEventMissionItemView;
    // The rate and the flag stand beside the list, not in its records. The update event below
    // brings them again, so a view need not work them out from the one record that changed.
    Event<const MissionRecordList&, float /*achievementRate*/, bool /*canRewardReceive*/>
        NotifyRefreshPlayerMissionItemView;
    Event<const Record&, float /*achievementRate*/, bool /*canRewardReceive*/>
        NotifyUpdatePlayerMissionItemView;
    // Brings neither group nor totals, unlike the refresh events.
    Event<const MissionRecordList&> NotifyAddFieldMissionItemView, NotifyAddEventMissionItemView,
        NotifyAddPlayerMissionItemView;
    Event<int32_t /*masterMissionGroupId*/> NotifyShowFieldMissionView, NotifyShowEventMissionView;
    Event<> NotifyShowPlayerMissionView;
    Event<const Types::ObtainedItemSet&> NotifyReceivedObtainedItemView;

    Query<void(MissionGroupRecordsResponse, FailedResponse)> RequestFieldMissionGroupRecords,
        RequestEventMissionGroupRecords;
    // Asks by the group's master id, whereas the reward request below takes 64-bit mission ids.
    Query<void(int32_t masterMissionGroupId, MissionRecordsResponse, FailedResponse)>
        RequestFieldMissionRecords, RequestEventMissionRecords;
    Query<void(bool useCache, PlayerMissionRecordsResponse, FailedResponse)> RequestPlayerMissionRecords;
    // The answer holds mission records, not the items; those have an event of their own,
    // NotifyReceivedObtainedItemView.
    Request<void(const std::vector<int64_t>& missionIds, MissionRewardReceiveRecordsResponse, FailedResponse)>
        RequestMissionRewardReceiveRecords;

    // What is being shown.
    Request<void(int32_t masterMissionGroupId)> NotifyFieldMissionGroupId, NotifyEventMissionGroupId;
    // The counterparts of the two notifications above: those take a group's id, these return one.
    // Fields and events have separate ids.
    Request<int32_t()> GetFieldMissionGroupId, GetEventMissionGroupId;
    Request<Types::MissionKind()> GetMissionKind;
};

}
