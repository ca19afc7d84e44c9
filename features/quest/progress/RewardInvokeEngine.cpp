/*
 * Turns an obtained reward into what the reveal shows, sends the experience of the current job to
 * the gauge, and calls OnHide of the reward once the reveal reports that it is hidden. The shared
 * RewardViewInfo goes out with the show notice and comes back with the hide notice, and so serves
 * as the key to the waiting action.
 */
#include <map>

#include "data/records/RecordConverters.h"
#include "features/rewards/RewardViewInfo.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/mediators/menus/RewardViewMediator.h"

namespace World {

namespace {

// Hands a reward to its reveal and the experience in it to the gauge, and tells when the player has seen it.
class RewardInvokeEngine : public Engine, public Steps<RewardShowInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _view.NotifyHideReward = Bind<&RewardInvokeEngine::OnReceiveHideRewardNotify>(this);
    }

    void Step(RewardShowInfo& reward, int) override {
        std::vector<Types::ObtainedJob> grown;
        const auto info = std::make_shared<const RewardViewInfo>(
            RewardViewInfo{Tovanel::UI::RewardItemUtility::CreateRewardItems(reward.ObtainedItemSet, &grown),
                           reward.BeforeOverallPower, reward.AfterOverallPower, reward.BeforeCollectionStatus,
                           reward.AfterCollectionStatus, reward.QuestData, reward.DisplayAvatarPassiveList});
        if (const int64_t exp = GainedByCurrentJob(grown); exp > 0)
            _rewardInvokeSequencer.Next(this, RewardExpInfo{exp});

        // With nobody to show the reward no hide notice would come, so whoever waits for OnHide is
        // answered at once.
        if (_view.NotifyShowReward.Empty()) return reward.OnHide();
        // Stored before the notice is raised, so that a reveal which hides at once still finds its
        // action.
        _onHideActions[info] = reward.OnHide;
        _view.NotifyShowReward.Raise(info);
    }

  private:
    // Experience of other jobs is left out: with job 3 current, gains of 120 for job 3 and 80 for
    // job 5 give 120. Without a job node the result is 0.
    int64_t GainedByCurrentJob(const std::vector<Types::ObtainedJob>& jobs) const {
        const auto* const node = nodesDB.TryQueryNode<JobNode>(PlayerId());
        int64_t exp = 0;
        for (const Types::ObtainedJob& job : jobs) {
            if (node && job.AfterJob.MasterJobId == node->Jobs->CurrentMasterJobId)
                exp += Data::CalulateGainedExp(job);
        }
        return exp;
    }

    void OnReceiveHideRewardNotify(const RewardViewInfoPtr& info) {
        // The entry is taken out before its action runs, so a second notice for the same reward
        // does nothing.
        if (const auto entry = _onHideActions.extract(info)) entry.mapped()();
    }

    RewardViewMediator& _view = Get<RewardViewMediator>();
    RewardInvokeSequencer& _rewardInvokeSequencer = Get<RewardInvokeSequencer>();
    std::map<RewardViewInfoPtr, Delegate<void()>> _onHideActions;
};

ENGINE(RewardInvokeEngine);

}

}
