/*
 * Keeps a list of mission ids for each mission kind and a separate list of access times for
 * mission groups. An id in a list means that its new icon has been shown. Setters change only
 * memory; Save stores the list of one kind and SaveGroupData the group times.
 */
#include "data/savedata/MissionSaveData.h"

#include <algorithm>

#include "platform/core/Format.h"

namespace Data {

using namespace Platform;
using Types::MissionKind;

// The kind's number is the index into the array, so a new MissionKind also needs an entry there.
StoredRecord<MissionSaveData::IdListData>* MissionSaveData::ListOf(MissionKind kind) {
    return IsKnown(kind) ? &_newIconDisplay[int32_t(kind)] : nullptr;
}

namespace {

void LogUnknown(MissionKind kind, int64_t masterMissionId) {
    Log::Error(Format("設定されているMissionKindに応じた実装がありません MissionId : {0} type : {1}",
                      masterMissionId, kind));
}

}

bool MissionSaveData::CheckNewIconDisplay(MissionKind kind, int64_t masterMissionId) {
    if (auto* const list = ListOf(kind)) {
        return std::ranges::count((*list)->newIconDisplayMission, masterMissionId) == 0;
    }
    LogUnknown(kind, masterMissionId);
    // A mission of an unknown kind shows no new icon.
    return false;
}

void MissionSaveData::SetNewIconDisplay(MissionKind kind, int64_t masterMissionId) {
    auto* const list = ListOf(kind);
    if (!list) return LogUnknown(kind, masterMissionId);
    // The check keeps an id from being listed twice.
    if (CheckNewIconDisplay(kind, masterMissionId)) (*list)->newIconDisplayMission.push_back(masterMissionId);
}

void MissionSaveData::Save(MissionKind kind) {
    if (auto* const list = ListOf(kind)) {
        list->Write();
    } else {
        Log::Error(Format("保存しようとしたMissionKindに応じた実装がありません type : {0}", kind));
    }
    Preferences::Save();
}

std::optional<int64_t> MissionSaveData::TryGetMissionGroupAccessTime(int64_t missionGroupId) const {
    for (const auto& group : _missionGroupListData->accesMissionGroupData) {
        if (group.groupId == missionGroupId) return group.beforeAccessTime;
    }
    return std::nullopt;
}

void MissionSaveData::SetMissionResetGroupId(int64_t missionGroupId, int64_t accessTime) {
    auto& groups = _missionGroupListData->accesMissionGroupData;
    auto group =
        std::ranges::find(groups, missionGroupId, &MissionGroupListData::MissionGroupResetTime::groupId);
    // Inserting returns the new entry's position, so the assignment below serves both new and
    // known groups.
    if (group == groups.end()) group = groups.insert(group, {missionGroupId, 0});
    group->beforeAccessTime = accessTime;
}

void MissionSaveData::SaveGroupData() {
    _missionGroupListData.Write();
    Preferences::Save();
}

void MissionSaveData::Load() {
    for (auto& list : _newIconDisplay) list.Load();
    _missionGroupListData.Load();
}

void MissionSaveData::ResetData() {
    // Each kind is emptied and saved in turn, so the cleared lists reach the disk without a
    // further call.
    for (const MissionKind kind : Values<MissionKind>()) {
        *_newIconDisplay[int32_t(kind)] = {};
        Save(kind);
    }
}

}
