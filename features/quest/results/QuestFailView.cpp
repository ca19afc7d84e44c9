#include "features/quest/QuestUtility.h"
#include "features/quest/results/CountdownView.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

namespace {

// After a quest that was lost: the way back to town, taken by itself when the time has run out.
class QuestFailView final : public UIBehaviour {
  public:
    void OnCreated() override { Wire(_returnTownButton, Bind<&QuestFailView::OnClickReturnTown>(this)); }

    void OnStart() override {
        _window->Show();
        StartCountdown();
    }

    FIELDS_AFTER(UIBehaviour, _window, AS(_countdownView, "countdown"), _returnTownButton);

  private:
    void StartCountdown() { _countdownView->StartCoutDown(Bind<&QuestFailView::OnClickReturnTown>(this), 0); }

    void OnClickReturnTown() {
        if (!_returning.Running()) _returning.Start(*this, ReturnTown());
    }

    // It stays until the servers have agreed: nothing else leads out of the quest's area.
    Routine<> ReturnTown() {
        _countdownView->Finish();
        const TouchBlock block;
        if (co_await QuestUtility::AdvanceQuestState()) co_return CloseWindow();
        QuestUtility::NotifyLeavingFailed();
        StartCountdown();
    }

    Ref<UIAnimation> _window;
    Ref<CountdownView> _countdownView;
    Ref<UIButton> _returnTownButton;
    RoutineSlot _returning;
};

COMPONENT(QuestFailView);

}

}
