/*
 * Runs the tab that describes one quest and offers to set out on it or, for the quest under way,
 * to call for help or leave it. The first start takes the quest ids from the window's header and
 * fills the view; later starts keep that content. Which buttons apply hangs on whether the header
 * brought a map jump. Setting out looks in turn for a quest already under way, the cost and the
 * conditions, and only then asks for acceptance. Leaving the tab for good goes through the
 * header's exit request.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/quest/information/QuestInformationView.h"
#include "features/quest/information/QuestInformationWindow.h"
#include "features/quest/information/QuestReinforcementView.h"
#include "features/quest/map/QuestMapView.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "ui/framework/overlays/FadeView.h"
#include "world/mediators/Asking.h"
#include "world/mediators/quests/QuestReceptionMediator.h"

namespace Tovanel::UI {

namespace {

using World::AnswerSeconds;
using Code = Types::QuestAcceptanceResultCode;

constexpr int32_t AcceptTextId = 60060003, RetireTextId = 60060004, BackToTownTextId = 60060005,
                  RecruitTextId = 110000001;
constexpr int32_t RetireDialogId = 110000000, BackToTownDialogId = 110000002, YesButtonId = 110010000,
                  NoButtonId = 110000001;

// The map takes no way out while a window lies over it.
Routine<> CloseMapBehind(Ref<SceneObject> window, Ref<QuestMapView> map) {
    // A window that is gone shows as an empty Ref. Both conditions are polled together, so the map
    // is closed only at a moment when neither stands in the way.
    co_await Until([&] { return !window && !map->HasTransitionProcess(); });
    map->CloseQuestMap(false, true);
}

// The tab "Quest". From a map it sets out; for the quest that the player is on it calls for help, or gives
// up.
class QuestInformationDetailView final : public QuestDescriptionNode, public QuestInformationViewBase {
  public:
    void OnCreated() override {
        QuestDescriptionNode::OnCreated();
        World::Register(_inprogress, _reception);
        WireRoutine(_view->DecideButton, Bind<&QuestInformationDetailView::OnClickDecide>(this));
        WireRoutine(_view->LeaveButton, Bind<&QuestInformationDetailView::OnClickLeave>(this));
        _view->DecideButton->OnDisableButtonClick +=
            Bind<&QuestReinforcementView::OnOpenInterval>(_reinforcement.Get());
    }

    void OnStart() override {
        // A filled _quest means that the set-up is done, so coming back to the tab does not add
        // the targets and rules a second time. The exit request is looked at first, so that
        // nothing is built for a window about to close.
        if (GetHeaderView().IsRequestExit || (!_quest && !SetUp())) Start(ExitSoon());
    }

    FIELDS_AFTER(QuestDescriptionNode, _reinforcement, _decideButtonText, _leaveButtonText);

  private:
    QuestInformationHeaderView& GetHeaderView() const override {
        return Need(FindUIBehaviour<QuestInformationHeaderView>());
    }
    bool IsSearch() const { return _quest->QuestKind == Types::QuestKind::Search; }

    // Waits for the end of the frame, so that the transition to the hub does not begin inside this
    // node's own OnStart.
    Routine<> ExitSoon() {
        co_await EndOfFrame();
        Exit();
    }

    // Describe has to come first: it stores the map jump that IsAcceptedQuest reads and gives the
    // row to show. Where a row is missing, _quest stays empty, no other part is filled and OnStart
    // leaves.
    bool SetUp() {
        const QuestInformationHeaderView& header = GetHeaderView();
        const QuestRow* const quest =
            Describe(header.MasterQuestId, header.LottedMasterQuestId, header.QuestMapJump);
        if (!quest) return false;
        _quest = *quest;
        _view->SetupClearCondition(*quest, IsAcceptedQuest());
        _view->SetupRoomInformation(*quest, IsAcceptedQuest());
        // For a quest under way the full limit stands here too, until FollowQuest knows when it
        // ends.
        _view->SetupBasicRule(*quest, quest->TimeLimitSecond);
        if (IsAcceptedQuest()) Start(FollowQuest());
        _view->SetupSpecialRule(*quest);
        SetUpButtons();
        return true;
    }

    // Each call from the countdown rewrites the time left and the targets' progress together.
    // Without an answer, the full limit and the progress read at set-up stay.
    Routine<> FollowQuest() {
        const auto limit = co_await Ask(_inprogress->RequestQuestTimeLimit);
        if (!limit) co_return;
        co_await QuestUtility::CountDown(limit->EndAt, [this](int64_t left) {
            _view->SetupBasicRule(*_quest, int32_t(left), true);
            _view->UpdateProgresses();
        });
    }

    void SetUpButtons() {
        // ShowButtons must remain the left operand: it also switches the other buttons, and after
        // a false IsAcceptedQuest it would be skipped.
        _view->LeaveButton->Object().SetActive(ShowButtons() && IsAcceptedQuest());
        _decideButtonText->SetText(QuestUtility::Text(IsAcceptedQuest() ? RecruitTextId : AcceptTextId));
        if (!IsAcceptedQuest()) return;
        _reinforcement->GuardButton();
        _leaveButtonText->SetText(QuestUtility::Text(IsSearch() ? BackToTownTextId : RetireTextId));
        // The request fetches the present state and the subscription below brings later changes.
        // With the subscription alone, a block set before the tab opened would go unnoticed.
        _information->RequestBlockQuestRetireAndAdvance(
            WhileAlive(*this, [this](bool isBlocked) { _view->LeaveButton->SetInteractable(!isBlocked); }));
        _information.Hear(&World::QuestInformationMediator::NotifyBlockQuestRetireAndAdvance,
                          [this](bool isBlocked) { _view->LeaveButton->SetInteractable(!isBlocked); });
    }

    Routine<> OnClickDecide() {
        return IsAcceptedQuest()
                   ? _reinforcement->OnOpenReinforcementWindowButtonClicked(_quest->ID, _masterQuestGroupId)
                   : Accept();
    }

    // The records tell whether the quest was cleared before, which the check of the cost needs;
    // having no record counts as not cleared.
    Routine<> Accept() {
        if (QuestUtility::IsStillOnQuest()) co_return;
        Busy busy;
        const auto records =
            co_await Ask(_information->RequestQuestRecords, _masterQuestGroupId).Within(AnswerSeconds);
        // Hidden by hand, because the object itself lives until the routine ends, well past the
        // checks that follow.
        busy.Hide();
        if (!records) co_return QuestUtility::NotifyRequestFailed();
        const auto* const record = FirstWith(*records, &World::QuestRecord::MasterQuestId, _masterQuestId);
        if (!co_await QuestUtility::CheckConsumeCondition(_quest->ID, record && record->ClearCount > 0))
            co_return;
        if (const QuestMapView* map = Find<QuestMapView>())
            co_await QuestUtility::WarnOfComingLottery(_masterQuestId, _lottedQuestId, map->MapInTime());
        co_await RequestDeparture();
    }

    // A release condition goes before an acceptance condition, and an answer with neither counts
    // as a failed request. Only an achieved acceptance leads on to RequestAccept, which takes both
    // the id that the window was opened with and the id of the row shown.
    Routine<> RequestDeparture() {
        Busy busy;
        const auto conditions =
            co_await QuestUtility::RequestQuestAcceptConditionOrResultCondition(_masterQuestId);
        if (conditions.Release) co_return ShowReleaseCondition(*conditions.Release);
        if (!conditions.Acceptance) co_return QuestUtility::NotifyRequestFailed();
        if (!conditions.Acceptance->IsAchieved) co_return ShowAcceptanceCondition(*conditions.Acceptance);

        const Code code = co_await QuestUtility::RequestAccept(_masterQuestId, _quest->ID);
        busy.Hide();
        if (code == Code::Success) co_return co_await FadeExit();
        co_await QuestUtility::TellRefusal(code);
        // After other refusals the window stays open for another try; a closed quest takes the
        // window and the map with it.
        if (!QuestUtility::IsClosed(code)) co_return;
        if (QuestMapView* map = Find<QuestMapView>()) {
            Exit();
            // Started on the map and not on this view, whose own object is the one that the
            // routine waits to see gone.
            map->Start(CloseMapBehind(&Object(), map));
        }
    }

    // Yes alone is not enough: the button is checked again after the dialog, as a block may have
    // arrived while it was open. A search quest is left by advancing its state, the others by
    // retiring.
    Routine<> OnClickLeave() {
        const int32_t answer = co_await Events::DialogEvent::ShowAsync(
            {.MasterDialogNotificationId = IsSearch() ? BackToTownDialogId : RetireDialogId,
             .MasterButtonIds = {NoButtonId, YesButtonId},
             .DefaultButton = NoButtonId,
             .AutoCloseWhenQuestEnd = true});
        if (answer != YesButtonId || !_view->LeaveButton->Interactable()) co_return;

        const Waiting waiting;
        const bool hasLeft = IsSearch() ? co_await QuestUtility::AdvanceQuestState()
                                        : bool(co_await Ask(_reception->RequestRetireQuest));
        if (hasLeft) co_return Exit();
        // The quest may have ended by itself meanwhile.
        if (!GetUIParent().IsClosing()) QuestUtility::NotifyLeavingFailed();
    }

    Ref<QuestReinforcementView> _reinforcement;
    Ref<UITextReference> _decideButtonText, _leaveButtonText;
    World::Receiver<World::QuestInprogressMediator> _inprogress;
    World::Receiver<World::QuestReceptionMediator> _reception;
    // The one that is shown, from the set-up on.
    std::optional<QuestRow> _quest;
};

COMPONENT(QuestInformationDetailView);

}

}
