#pragma once

#include <memory>
#include <vector>

#include "foundation/Chronicle.h"
#include "world/ecs/components/JobInfo.h"
#include "world/ecs/entities/PlainFactory.h"

namespace World {

struct IJobComponent : virtual IComponent {
    std::vector<std::shared_ptr<JobInfo>> Jobs;
    int32_t CurrentMasterJobId = -1;
    // A job has come piecemeal: the list must be fetched whole before it is trusted.
    bool NeedUpdateJobInfos = false;
    Foundation::Chronicle News;

    std::shared_ptr<JobInfo> FindJob(int32_t masterJobId) const;
    std::shared_ptr<JobInfo> CurrentJob() const { return FindJob(CurrentMasterJobId); }
    // A job that is not held is reported and changes nothing.
    void SetCurrentJob(int32_t masterJobId);

    // To be done as an answer; what follows are news.
    void SetJobs(std::vector<std::shared_ptr<JobInfo>> jobs);
    void AddOrUpdateJob(const Types::Job& job);
    void AddOrUpdateDeck(std::shared_ptr<WeaponDeckInfo> deck);
    void TriggerUpdateJobInfo();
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
