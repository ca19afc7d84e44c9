/*
 * Keeps the player's jobs and which one is current. SetJobs replaces the list at once, while
 * single changes go through News as lambdas that look up the job when they run.
 */
#include "world/ecs/entities/holdings/JobHoldings.h"

#include "app/session/ErrorHandler.h"
#include "world/ecs/entities/holdings/Search.h"

namespace World {

std::shared_ptr<JobInfo> IJobComponent::FindJob(int32_t masterJobId) const {
    return Holdings::FindShared(Jobs, masterJobId, &JobInfo::MasterJobId);
}

void IJobComponent::SetCurrentJob(int32_t masterJobId) {
    if (!FindJob(masterJobId))
        return App::ErrorHandler::AddDevError("Don't contained job {0}", {masterJobId});
    CurrentMasterJobId = masterJobId;
}

void IJobComponent::SetJobs(std::vector<std::shared_ptr<JobInfo>> jobs) {
    // CurrentMasterJobId is left as it is, so CurrentJob gives null if the new list lacks that
    // job.
    Jobs = std::move(jobs);
    NeedUpdateJobInfos = false;
}

void IJobComponent::AddOrUpdateJob(const Types::Job& job) {
    // Captures the job by value, so the lambda does not depend on the caller's record.
    News.Tell([=, this] {
        if (const auto held = FindJob(int32_t(job.MasterJobId))) return held->UpdateJob(job);
        Jobs.push_back(std::make_shared<JobInfo>(job));
        // Reached only for a job that was not held; an update of a held one leaves the flag alone.
        NeedUpdateJobInfos = true;
    });
}

void IJobComponent::AddOrUpdateDeck(std::shared_ptr<WeaponDeckInfo> deck) {
    News.Tell([=, this] {
        if (const auto held = FindJob(Need(deck).MasterJobId)) return held->UpdateDeck(deck);
        Jobs.push_back(std::make_shared<JobInfo>(deck));
        NeedUpdateJobInfos = true;
    });
}

void IJobComponent::TriggerUpdateJobInfo() {
    News.Tell([this] { NeedUpdateJobInfos = true; });
}

JobNode& JobFactory::Build(int64_t id) { return BuildPlain<JobNode, IJobComponent>(id); }

}
