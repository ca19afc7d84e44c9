#pragma once

#include <memory>
#include <vector>

#include "foundation/collections/OrderedMap.h"
#include "world/ecs/components/MissionRecord.h"
#include "world/ecs/entities/PlainFactory.h"

namespace World {

// The player's missions as the server has told of them. Those of fields and events stand in groups.
class IMissionRecordComponent : public virtual IComponent {
  public:
    using Mission = std::shared_ptr<IMissionRecord>;
    using Group = std::shared_ptr<IMissionGroupRecord>;
    using Released = std::vector<Types::ReleasedMission>;

    // Null or empty for what is not stored.
    Group GetFieldMissionGroup(int32_t masterMissionGroupId) const {
        return _field.Find(masterMissionGroupId);
    }
    std::vector<Group> GetFieldMissionGroups() const { return _field.AllGroups(); }
    std::vector<Mission> GetFieldMissions(int32_t masterMissionGroupId) const;
    Group GetEventMissionGroup(int32_t masterMissionGroupId) const {
        return _event.Find(masterMissionGroupId);
    }
    std::vector<Group> GetEventMissionGroups() const { return _event.AllGroups(); }
    std::vector<Mission> GetEventMissions(int32_t masterMissionGroupId) const;
    std::vector<Mission> GetPlayerMissions() const;
    float GetPlayerMissionAcheivementRate() const;
    bool CanPlayerMissionRewardReceive() const { return _canPlayerMissionRewardReceive; }
    // Those of fields first, then the player's, then those of events.
    std::vector<Mission> GetMissions(const std::vector<int64_t>& missionIds) const;

    // Both add and update; the first gives those that are new, the second all.
    std::vector<Mission> AddMissions(const Released& missions);
    std::vector<Mission> AddOrUpdateMissions(const Released& missions);
    Mission UpdateMissionEventProgress(int64_t missionId, int32_t progress);
    Mission SucceedMission(int64_t missionId);
    // Gives the missions that still ask for a level of this job.
    std::vector<Mission> JobLevelUp(int32_t masterJobId, int32_t jobLevel);
    // The missions leave the store.
    std::vector<Mission> RewardReceive(const std::vector<int64_t>& missionIds);

    // The missions of the groups stay.
    void RefreshFieldMissionGroups(const std::vector<Types::MissionGroup>& missionGroups);
    void RefreshEventMissionGroups(const std::vector<Types::MissionGroup>& missionGroups);
    void RefreshFieldMissions(const Types::MissionGroup& missionGroup, const Released& missions);
    void RefreshEventMissions(const Types::MissionGroup& missionGroup, const Released& missions);
    void RefreshPlayerMissions(const Released& missions, int32_t clearCount);
    // All but what belongs to events, which their next refresh replaces.
    void Clear();

  private:
    using Records = std::vector<std::shared_ptr<MissionRecord>>;
    using Storage = Foundation::OrderedMap<int64_t, std::shared_ptr<MissionRecord>>;
    enum class AddOrUpdateResultType { None, NewMissions, AllMissions };

    struct Grouped {
        std::shared_ptr<MissionGroupRecord> Find(int32_t groupId) const;
        std::vector<Group> AllGroups() const;
        void AddOrUpdate(const Types::MissionGroup& group);
        void UpdateRewardFlags();

        const bool hasSchedules;
        Foundation::OrderedMap<int32_t, std::shared_ptr<MissionGroupRecord>> groups{};
        Foundation::OrderedMap<int32_t, Storage> missions{};
    };

    Records Find(const std::vector<int64_t>& missionIds) const;
    std::shared_ptr<MissionRecord> Find(int64_t missionId) const;
    Storage* StorageOf(Types::MissionKind kind, int32_t groupId);
    std::vector<Mission> AddOrUpdate(const Released& missions, AddOrUpdateResultType resultType);
    void RefreshGroups(Grouped& kind, const std::vector<Types::MissionGroup>& groups);
    void RefreshMissions(Grouped& kind, const Types::MissionGroup& group, const Released& missions);
    void UpdateRewardFlags();

    Grouped _field{false}, _event{true};
    Storage _player;
    int32_t _playerMissionClearCount = 0;
    bool _canPlayerMissionRewardReceive = false;
};

// A world has one.
struct MissionRecordNode : Node {
    Ref<IMissionRecordComponent> MissionRecord;
    FIELDS(MissionRecord);
};

struct MissionRecordFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    MissionRecordNode& Build();
};

}
