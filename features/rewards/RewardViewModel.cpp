/*
 * Shows grants one after another from a queue whose front is the one on screen. A notification
 * appends to it; Show plays the reveal and opens the result window, and OnHide then starts Hide,
 * which removes the front, starts the next and reports the old one as hidden.
 */
#include "features/rewards/RewardViewModel.h"

#include "features/rewards/RewardEffect.h"
#include "ui/framework/BackKey.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

COMPONENT(RewardViewModel);

void RewardViewModel::OnStart() {
    Start(Listen());
    Foundation::EventBus::Subscribe<BackKeyEvent>(Bind<&RewardViewModel::OnBackKey>(this));
}

void RewardViewModel::OnEnd() {
    Foundation::EventBus::Unsubscribe<BackKeyEvent>(Bind<&RewardViewModel::OnBackKey>(this));
    _rewards.Unregister();
}

bool RewardViewModel::OnBackKey(BackKeyEvent& key) {
    // While a grant is queued the key is taken even if no effect is there to hurry.
    if (key.IsTaken || _rewardViewInfos.empty()) return true;
    key.IsTaken = true;
    if (auto* const effect = _viewParent->GetBelow<RewardEffect>()) effect->Hurry();
    return true;
}

Routine<> RewardViewModel::Listen() {
    co_await _rewards.Registered();
    _rewards.Hear(&World::RewardViewMediator::NotifyShowReward,
                  Bind<&RewardViewModel::OnReceiveShowRewardNotify>(this));
}

void RewardViewModel::OnReceiveShowRewardNotify(const World::RewardViewInfoPtr& rewardViewInfo) {
    _rewardViewInfos.push_back(rewardViewInfo);
    // With others before it, Hide starts it when its turn comes.
    if (_rewardViewInfos.size() == 1) Start(Show(rewardViewInfo));
}

Routine<> RewardViewModel::Show(World::RewardViewInfoPtr info) {
    _backgroundAnimation->Show();
    co_await _backgroundAnimation->Played();
    co_await RewardEffect::DoGetAll(info->RewardItems, _skipButton, [this](RewardItem item) {
        return RewardEffect::DoGet({_rewardEffectTemplate, _viewParent, &_skipButton->OnClick},
                                   std::move(item));
    });
    _isResultShown = true;
    Need(FindUIBehaviour<IResultOpener>()).TransitionToResult(std::move(info));
}

Routine<> RewardViewModel::Hide() {
    const TouchBlock block;
    _backgroundAnimation->Hide();
    co_await _backgroundAnimation->Played();
    // Until a result was shown the front grant is not finished and stays queued. Clearing the flag
    // keeps a second Hide from removing the next one.
    if (!std::exchange(_isResultShown, false)) co_return;
    const World::RewardViewInfoPtr hidden = _rewardViewInfos.front();
    _rewardViewInfos.pop_front();
    if (!_rewardViewInfos.empty()) Start(Show(_rewardViewInfos.front()));
    _rewards->NotifyHideReward(hidden);
}

}
