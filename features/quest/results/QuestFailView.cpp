#include "data/masterdata/MasterDataTable.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/results/CountdownView.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/quests/QuestBoardMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t FightAdviceTextId = 80000020, OtherAdviceTextId = 80000021;

// After a quest that was lost: the way back to town, taken by itself when the time has run out.
class QuestFailView final : public UIBehaviour, public ICloseTriggerReceiver {
  public:
    void OnCreated() override { Wire(_returnTownButton, Bind<&QuestFailView::OnClickReturnTown>(this)); }

    void OnStart() override {
        _board.Register();
        const auto current = _board->RequestTryGetCurrentQuestState();
        const int32_t questId = current ? current->AcceptedMasterQuestId : 0;
        // A search has no goals: only who falls loses it.
        const bool isSearch =
            Data::Master().QuestTable->FindOrDefault(questId).QuestKind == Types::QuestKind::Search;
        _advice->SetText(QuestUtility::Text(QuestUtility::IsFight(questId) || isSearch ? FightAdviceTextId
                                                                                       : OtherAdviceTextId));
        _window->Show();
        StartCountdown();
        // The time may have run out below a finger that fights.
        Start(BlockUntilHandsRest());
    }

    void OnCloseTriggered() override { _returnTownButton->Press(); }

    FIELDS_AFTER(UIBehaviour, _window, _advice, AS(_countdownView, "countdown"), _returnTownButton);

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

    World::Receiver<World::QuestBoardMediator> _board;
    Ref<UIAnimation> _window;
    Ref<UITextReference> _advice;
    Ref<CountdownView> _countdownView;
    Ref<UIButton> _returnTownButton;
    RoutineSlot _returning;
};

COMPONENT(QuestFailView);

}

}
