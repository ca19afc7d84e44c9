/*
 * Keeps the player's missions and turns what the server sends into shared records. Released
 * missions pass through AddOrUpdate, which joins each with its master rows, files it by kind and
 * finally works out the reward flags again. Field and event missions lie in one storage per group,
 * beside the group's own record, while player missions share a single storage. Updates write into
 * the stored record, so whoever holds it sees them; a refresh that clears a storage makes new
 * records, and the old ones no longer change.
 */
#include "world/ecs/entities/MissionRecords.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/masterdata/Missions.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace World {

using Data::MasterIdUtility::MasterIdToString;
using Store = IMissionRecordComponent;
using Types::MissionKind;
using Types::MissionState;

namespace {

using MasterMission = Data::MissionTable::Mission;

// Copies the pointers, not the records, in the order of the map. A null map, for a group that is
// not stored, gives an empty list.
template <class Key, class Record>
std::vector<std::shared_ptr<const Record>> ValuesOf(
    const Foundation::OrderedMap<Key, std::shared_ptr<Record>>* map) {
    std::vector<std::shared_ptr<const Record>> values;
    if (!map) return values;
    for (const auto& [key, value] : *map) values.push_back(value);
    return values;
}

// Only missions whose reward is still waiting count; an empty storage gives false.
bool HasReward(const auto& storage) {
    return std::ranges::any_of(
        storage, [](const auto& entry) { return entry.second->State == MissionState::Achieved; });
}

// IsProgress tells whether this update moved the mission forward, so it is worked out before the
// old value is lost: from 2 to 3 it is true, from 3 to 3 or 3 to 1 false.
void SetProgress(MissionRecord& mission, int32_t progress) {
    mission.IsProgress = mission.Progress < progress;
    mission.Progress = progress;
}

}

std::shared_ptr<MissionGroupRecord> Store::Grouped::Find(int32_t groupId) const {
    const auto* found = groups.Find(groupId);
    return found ? *found : nullptr;
}

std::vector<Store::Group> Store::Grouped::AllGroups() const { return ValuesOf(&groups); }

void Store::Grouped::AddOrUpdate(const Types::MissionGroup& group) {
    const int32_t id = int32_t(group.MasterMissionGroupId);
    // Creates an empty entry for an unknown group, which the block below fills. Name, mission
    // count and schedule are set only then; later calls change just the clear count and the reward
    // flag.
    std::shared_ptr<MissionGroupRecord>& record = groups[id];
    if (!record) {
        const auto* row = Data::Master().MissionGroupTable->Find(id);
        record = std::make_shared<MissionGroupRecord>();
        record->MasterMissionGroupId = id;
        // A group without a master row shows its id as its name.
        record->Name = row ? row->Name : MasterIdToString(id);
        // Counted in the master data, so the total is right even before the group's missions have
        // been asked for.
        record->MissionCount = int32_t(
            std::ranges::count(Data::Master().MissionTable->items, id, &MasterMission::MissionGroupId));
        // True for event groups only.
        if (hasSchedules) {
            record->EventSchedule = group.EventSchedule;
            record->AcceptanceEndTime = group.RewardReceivableEndAt;
        }
    }
    record->ClearCount = int32_t(group.ClearCount);
    record->CanReceiveReward = group.AchievedCount > 0;
}

void Store::Grouped::UpdateRewardFlags() {
    // A group whose missions were never asked for keeps what the server said.
    for (const auto& [id, group] : groups) {
        // Find creates no storage, so asking does not make a group look known. A storage that
        // exists but is empty does count, and turns the flag off.
        if (const Storage* storage = missions.Find(id)) group->CanReceiveReward = HasReward(*storage);
    }
}

std::vector<Store::Mission> Store::GetFieldMissions(int32_t masterMissionGroupId) const {
    return ValuesOf(_field.missions.Find(masterMissionGroupId));
}

std::vector<Store::Mission> Store::GetEventMissions(int32_t masterMissionGroupId) const {
    return ValuesOf(_event.missions.Find(masterMissionGroupId));
}

std::vector<Store::Mission> Store::GetPlayerMissions() const { return ValuesOf(&_player); }

float Store::GetPlayerMissionAcheivementRate() const {
    const auto count = std::ranges::count(Data::Master().MissionTable->items, MissionKind::Player,
                                          &MasterMission::MissionKind);
    // 5 cleared out of 20 in the master data give 0.25. Without any player missions the rate is 0,
    // which avoids dividing by zero.
    return count < 1 ? 0 : float(_playerMissionClearCount) / float(count);
}

// Ids that are not stored are skipped without a mark, so the result can be shorter than the
// request and in another order. Do not match the two by index.
Store::Records Store::Find(const std::vector<int64_t>& missionIds) const {
    Records found;
    const auto search = [&](const Storage& storage) {
        for (const int64_t id : missionIds) {
            if (const auto* record = storage.Find(id)) found.push_back(*record);
        }
    };
    for (const auto& [id, storage] : _field.missions) search(storage);
    search(_player);
    for (const auto& [id, storage] : _event.missions) search(storage);
    return found;
}

std::shared_ptr<MissionRecord> Store::Find(int64_t missionId) const {
    const Records found = Find(std::vector{missionId});
    return found.empty() ? nullptr : found.front();
}

std::vector<Store::Mission> Store::GetMissions(const std::vector<int64_t>& missionIds) const {
    const Records found = Find(missionIds);
    return {found.begin(), found.end()};
}

// Creates the storage of a field or event group on first use, and from then on the group's reward
// flag follows its stored missions. Null for a kind that has no storage.
Store::Storage* Store::StorageOf(MissionKind kind, int32_t groupId) {
    switch (kind) {
        case MissionKind::Field:
            return &_field.missions[groupId];
        case MissionKind::Event:
            return &_event.missions[groupId];
        case MissionKind::Player:
            return &_player;
    }
    Log::Error(Format("実装されていないMissionKindがきました MissionKind = {0}", kind));
    return nullptr;
}

std::vector<Store::Mission> Store::AddOrUpdate(const Released& missions, AddOrUpdateResultType resultType) {
    std::vector<Mission> result;
    for (const Types::ReleasedMission& mission : missions) {
        const int32_t masterId = int32_t(mission.MasterMissionId);
        const MasterMission* const row = Data::Master().MissionTable->Find(masterId);
        // Both master rows are checked before the storage is touched, so a mission with missing
        // data leaves no half-filled record. The others in the batch still go in.
        if (!row) {
            Log::Error("ミッションデータ<" + MasterIdToString(masterId) +
                       ">が見つかりません。Mission.xlsxを確認してください。");
            continue;
        }
        const int32_t eventId = int32_t(mission.EventProgress.MasterMissionEventId);
        const auto* const event = Data::Master().ExcelMissionEventTable->Find(eventId);
        if (!event) {
            Log::Error("ミッションイベントデータ<" + MasterIdToString(eventId) +
                       ">が見つかりません。MissionEvent.xlsxを確認してください。");
            continue;
        }
        Storage* const storage = StorageOf(row->MissionKind, row->MissionGroupId);
        if (!storage) continue;

        // A reference into the storage: assigning to it below stores the new record, while a known
        // record is kept and rewritten in place.
        std::shared_ptr<MissionRecord>& record = (*storage)[mission.Id];
        const bool isNew = !record;
        if (isNew) record = std::make_shared<MissionRecord>();
        record->Id = mission.Id;
        record->MasterMissionId = masterId;
        record->MasterMissionGroupId = row->MissionGroupId;
        record->Name = row->Name;
        record->MissionKind = row->MissionKind;
        record->State = mission.State;
        SetProgress(*record, int32_t(mission.EventProgress.Progress));
        record->NecessaryProgress = int32_t(event->NecessaryProgress);
        record->TargetId = event->TargetId;
        record->TriggetKind = event->TriggerKind;

        using enum AddOrUpdateResultType;
        // With NewMissions a known mission is updated all the same, only not reported. The
        // refreshes pass None because they give nothing back.
        if (resultType == AllMissions || (resultType == NewMissions && isNew)) result.push_back(record);
    }
    // Once after the loop, as the flags depend on the states of all stored missions.
    UpdateRewardFlags();
    return result;
}

void Store::UpdateRewardFlags() {
    _field.UpdateRewardFlags();
    _canPlayerMissionRewardReceive = HasReward(_player);
    _event.UpdateRewardFlags();
}

std::vector<Store::Mission> Store::AddMissions(const Released& missions) {
    return AddOrUpdate(missions, AddOrUpdateResultType::NewMissions);
}

std::vector<Store::Mission> Store::AddOrUpdateMissions(const Released& missions) {
    return AddOrUpdate(missions, AddOrUpdateResultType::AllMissions);
}

// Touches the progress only. Reaching NecessaryProgress does not change the state; SucceedMission
// does that. Gives null for an unknown id.
Store::Mission Store::UpdateMissionEventProgress(int64_t missionId, int32_t progress) {
    const auto mission = Find(missionId);
    if (mission) SetProgress(*mission, progress);
    return mission;
}

Store::Mission Store::SucceedMission(int64_t missionId) {
    const auto mission = Find(missionId);
    if (!mission) return nullptr;
    // True only for the first success. A repeated call finds Achieved already there and adds 0 to
    // the clear count below.
    const bool isCleared = std::exchange(mission->State, MissionState::Achieved) != MissionState::Achieved;
    if (mission->MissionKind == MissionKind::Player) {
        _playerMissionClearCount += isCleared;
        _canPlayerMissionRewardReceive = true;
        return mission;
    }
    // The record was found in a storage and is not the player's, so it belongs to a field or an
    // event.
    const Grouped& kind = mission->MissionKind == MissionKind::Field ? _field : _event;
    // The group can be absent, since refreshing the groups drops their records but leaves their
    // missions. Then only the mission changes.
    if (const auto group = kind.Find(mission->MasterMissionGroupId)) {
        group->ClearCount += isCleared;
        group->CanReceiveReward = true;
    }
    return mission;
}

std::vector<Store::Mission> Store::JobLevelUp(int32_t masterJobId, int32_t jobLevel) {
    std::vector<Mission> changed;
    for (const auto& [id, mission] : _player) {
        // For this trigger the target is a job and the progress is its level: at level 12 a
        // matching mission gets progress 12. Its state stays as it is.
        if (mission->TriggetKind != Types::QuestEventTriggerKind::JobLevel ||
            mission->TargetId != masterJobId || mission->State != MissionState::Progressing)
            continue;
        SetProgress(*mission, jobLevel);
        changed.push_back(mission);
    }
    return changed;
}

std::vector<Store::Mission> Store::RewardReceive(const std::vector<int64_t>& missionIds) {
    // These shared pointers keep the records alive once they have left the storage.
    const Records received = Find(missionIds);
    for (const auto& mission : received) {
        // StorageOf gives no null here, because each record was found in a storage of one of the
        // kinds it knows.
        StorageOf(mission->MissionKind, mission->MasterMissionGroupId)->Remove(mission->Id);
        mission->State = MissionState::RewardReceived;
    }
    // Must follow the removal: when a group's last achieved mission has gone, its flag turns off.
    // Clear counts stay.
    UpdateRewardFlags();
    return {received.begin(), received.end()};
}

// Groups that the server no longer names disappear. The new flags rest on the server's achieved
// counts until the next UpdateRewardFlags.
void Store::RefreshGroups(Grouped& kind, const std::vector<Types::MissionGroup>& groups) {
    kind.groups.Clear();
    for (const Types::MissionGroup& group : groups) kind.AddOrUpdate(group);
}

void Store::RefreshMissions(Grouped& kind, const Types::MissionGroup& group, const Released& missions) {
    // The group comes first, so that the flag update at the end of AddOrUpdate finds it and can
    // replace the server's flag with one drawn from the missions.
    kind.AddOrUpdate(group);
    // Emptied before the new ones go in, so missions that the server no longer sends vanish.
    if (Storage* const storage = kind.missions.Find(int32_t(group.MasterMissionGroupId))) storage->Clear();
    AddOrUpdate(missions, AddOrUpdateResultType::None);
}

void Store::RefreshFieldMissionGroups(const std::vector<Types::MissionGroup>& missionGroups) {
    RefreshGroups(_field, missionGroups);
}

void Store::RefreshEventMissionGroups(const std::vector<Types::MissionGroup>& missionGroups) {
    RefreshGroups(_event, missionGroups);
}

void Store::RefreshFieldMissions(const Types::MissionGroup& missionGroup, const Released& missions) {
    RefreshMissions(_field, missionGroup, missions);
}

void Store::RefreshEventMissions(const Types::MissionGroup& missionGroup, const Released& missions) {
    RefreshMissions(_event, missionGroup, missions);
}

void Store::RefreshPlayerMissions(const Released& missions, int32_t clearCount) {
    _player.Clear();
    AddOrUpdate(missions, AddOrUpdateResultType::None);
    // Taken from the server as it is, since AddOrUpdate counts no clears.
    _playerMissionClearCount = clearCount;
}

void Store::Clear() {
    _field.groups.Clear();
    _field.missions.Clear();
    _player.Clear();
}

MissionRecordNode& MissionRecordFactory::Build() {
    return BuildPlain<MissionRecordNode, IMissionRecordComponent>(0);
}

}
