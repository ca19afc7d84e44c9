#pragma once

#include <memory>
#include <vector>

#include "world/ecs/components/JobInfo.h"
#include "world/ecs/entities/PlainFactory.h"

namespace World {

struct IJobComponent : virtual IComponent {
    std::vector<std::shared_ptr<JobInfo>> Jobs;
    int32_t CurrentMasterJobId = -1;
    // A job has come piecemeal: the list must be fetched whole before it is trusted.
    bool NeedUpdateJobInfos = false;

    std::shared_ptr<JobInfo> FindJob(int32_t masterJobId) const;
    std::shared_ptr<JobInfo> CurrentJob() const { return FindJob(CurrentMasterJobId); }
    // A job that is not held is reported and changes nothing.
    void SetCurrentJob(int32_t masterJobId);

    void SetJobs(std::vector<std::shared_ptr<JobInfo>> jobs);
    void AddOrUpdateJob(const Types::Job& job);
    void AddOrUpdateDeck(std::shared_ptr<WeaponDeckInfo> deck);
    void TriggerUpdateJobInfo() { NeedUpdateJobInfos = true; }
};

struct JobNode : Node {
    Ref<IJobComponent> Jobs;
    FIELDS(Jobs);
};

struct JobFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    JobNode& Build(int64_t id);
};

}
