#pragma once

#include <deque>

#include "features/rewards/RewardViewInfo.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/menus/RewardViewMediator.h"

namespace Tovanel::UI {

class RewardEffect;
class UIAnimation;
struct BackKeyEvent;

// The behaviour of the same screen that opens the result windows.
struct IResultOpener {
    virtual void TransitionToResult(World::RewardViewInfoPtr rewardViewInfo) = 0;
};

// Dims the field, reveals a grant card by card and hands it to the result window. It is stationary; its parts
// are those of ui/rewards/RewardStage.
class RewardViewModel final : public UIBehaviour {
  public:
    // The result window has been left.
    void OnHide() { Start(Hide()); }

    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _viewParent, _backgroundAnimation, _rewardEffectTemplate, _skipButton);

  private:
    Routine<> Listen();
    bool OnBackKey(BackKeyEvent& key);
    void OnReceiveShowRewardNotify(const World::RewardViewInfoPtr& rewardViewInfo);
    Routine<> Show(World::RewardViewInfoPtr info);
    Routine<> Hide();

    Ref<SceneObject> _viewParent;
    Ref<UIAnimation> _backgroundAnimation;
    Asset<RewardEffect> _rewardEffectTemplate;
    Ref<UIButton> _skipButton;

    World::Receiver<World::RewardViewMediator> _rewards;
    // In the order of arrival; the first is on the screen.
    std::deque<World::RewardViewInfoPtr> _rewardViewInfos;
    bool _isResultShown = false;
};

}
