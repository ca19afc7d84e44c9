/*
 * Ties the player's experience gauge to the job data and to the gains from drops and rewards. The
 * gauge is docked when the player's docker appears, and SetupGauge fills it from the current job,
 * whichever of the docker and job nodes comes first. Gains then raise the gauge by itself, and
 * each level it passes comes back through OnLevelUp to the status sequencer. _masterJobId and
 * _level outlive the gauge, so a level that was not announced can be caught up later.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/hud/growth/GrowthViews.h"
#include "world/hud/overhead/DockedWidget.h"

namespace World {

namespace {

// Keeps the gauge of experience over the player, and tells the field when it passes the end of a level.
class HeadUpDisplayExpGaugeEngine : public Engine,
                                    public Follows<HeadUpDisplayDockerNode, JobNode>,
                                    public Steps<GmclDropExperience, RewardExpInfo, DebugPlayerJobExpGainInfo,
                                                 JobChangeInfo, DebugPlayerJobLevelUpInfo> {
  public:
    using Engine::Engine;

    void AddNode(HeadUpDisplayDockerNode& node) override {
        if (node.ID != PlayerId() || !_gauge.Take(_factory, *node.HUDDocker->ExpGaugeRoot)) return;
        _levelUp = _gauge->OnPlayerJobLevelUp.Add(Bind<&HeadUpDisplayExpGaugeEngine::OnLevelUp>(this));
        SetupGauge();
    }
    void RemoveNode(HeadUpDisplayDockerNode& node) override {
        if (node.ID != PlayerId()) return;
        // The subscription ends before the gauge goes back to the factory, so that it can no
        // longer call this engine.
        _levelUp = {};
        _gauge.ReturnTo(_factory);
    }
    void AddNode(JobNode& node) override {
        if (node.ID == PlayerId()) SetupGauge();
    }

    void Step(GmclDropExperience& drop, int) override { GainExp(drop.Amount); }
    void Step(RewardExpInfo& reward, int) override { GainExp(reward.Exp); }
    void Step(DebugPlayerJobExpGainInfo& gain, int) override { GainExp(gain.Exp); }
    void Step(JobChangeInfo& change, int) override {
        if (change.UnitId == PlayerId()) SetupGauge();
    }
    void Step(DebugPlayerJobLevelUpInfo& info, int) override {
        // OnLevelUp comes first because it stores the new level; SetupGauge then finds nothing to
        // catch up on and does not announce the same level twice.
        OnLevelUp(info.MasterJobId, info.FromLevel, info.ToLevel);
        SetupGauge();
    }

  private:
    void SetupGauge() {
        if (_gauge.IsGone()) return;
        const auto* const jobs = nodesDB.TryQueryNode<JobNode>(PlayerId());
        const auto job = jobs ? jobs->Jobs->CurrentJob() : nullptr;
        // Without a current job the gauge is no longer set up, and GainExp ignores gains until it
        // is.
        if (!job) return _gauge->Reset();
        _gauge->Setup(job->MasterJobId, job->Level, job->ExperiencePoint);
        // Who leaves the area right after a blow takes its experience along, but not the gauge that would
        // rise.
        if (_masterJobId == job->MasterJobId && _level < job->Level)
            OnLevelUp(job->MasterJobId, _level, job->Level);
        // Stored only after the comparison above. If level 4 was announced last and the same job
        // now stands at 5, the step from 4 to 5 is told; a change of job is just remembered, since
        // levels of different jobs can't be compared.
        _masterJobId = job->MasterJobId;
        _level = job->Level;
    }

    void GainExp(int64_t amount) {
        if (!_gauge.IsGone() && _gauge->IsAlreadySetup()) _gauge->GainExp(amount);
    }

    void OnLevelUp(int32_t masterJobId, int32_t fromLevel, int32_t toLevel) {
        _level = toLevel;
        _statusUpdateSequencer.Next(this,
                                    CharacterJobLevelUpInfo{fromLevel, masterJobId, toLevel, PlayerId()},
                                    CharacterStatusUpdateCondition::PlayerLevelUp);
    }

    HeadUpDisplayExpGaugeFactory& _factory = Get<HeadUpDisplayExpGaugeFactory>();
    StatusUpdateSequencer& _statusUpdateSequencer = Get<StatusUpdateSequencer>();
    DockedWidget<HeadUpDisplayExpGaugeView> _gauge;
    Subscription _levelUp;
    // As the field was told last.
    int32_t _masterJobId = 0, _level = 0;
};
ENGINE(HeadUpDisplayExpGaugeEngine);

}

}
