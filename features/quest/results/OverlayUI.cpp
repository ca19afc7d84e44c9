/*
 * Carries a reward's data from its reveal into the result window and reports back when that window
 * is left. TransitionToResult keeps the data and picks the destination; the transition to the
 * window reads it from there, and the one that leads back calls OnHide on RewardViewModel.
 */
#include "features/quest/results/ResultView.h"
#include "features/rewards/RewardViewModel.h"
#include "ui/framework/windows/ModalWindowTransition.h"

namespace Tovanel::UI {

namespace {

// Opens the result window behind a reward's reveal.
class OverlayUI final : public UIBehaviour, public IResultOpener, public ISubWindowFailedReceiver {
  public:
    void TransitionToResult(World::RewardViewInfoPtr rewardViewInfo) override {
        // Stored first, because TransitionOverlayUIToResult reads it when the transition starts.
        RewardViewInfo = std::move(rewardViewInfo);
        Transition(RewardViewInfo->QuestData ? _toQuestResult : _toResult);
    }

    // Whoever gave the reward waits for its end, also where the window can't be had.
    void OnSubWindowFailed() override { Need(FindUIBehaviour<RewardViewModel>()).OnHide(); }

    World::RewardViewInfoPtr RewardViewInfo;
    FIELDS_AFTER(UIBehaviour, _toQuestResult, _toResult);

  private:
    UITransitionDestination _toQuestResult, _toResult;
};

class TransitionOverlayUIToResult final : public ModalWindowTransition {
  public:
    void OnStart() override {
        ModalWindowTransition::OnStart();
        Need(GetDestinationNodeUIBehaviour<ResultView>())
            .Show(Need(GetSourceNodeUIBehaviour<OverlayUI>()).RewardViewInfo);
    }
};

class TransitionOverlayUIFromResult final : public UITransitionBehaviour {
  public:
    void OnStart() override { Need(GetDestinationParentUIBehaviour<RewardViewModel>()).OnHide(); }
    // Nothing is animated, so the transition is over as soon as it has passed on the end.
    bool IsFinished() override { return true; }
};

COMPONENT(OverlayUI);
COMPONENT(TransitionOverlayUIToResult);
COMPONENT(TransitionOverlayUIFromResult);

}

}
