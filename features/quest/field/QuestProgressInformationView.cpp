/*
 * Builds a row for each success event of the current quest and keeps the counters up to date until
 * the quest is hidden. Show also starts the time limit view and Hide stops it. When the list is
 * folded, a headline item copies the rows in turn, and a shared index says which comes next. On
 * each frame the panel follows one anchor and then moves a second one, from which the time limit
 * view takes its height in its emphasised look.
 */
#include "features/quest/field/QuestProgressInformationView.h"

#include <algorithm>

#include "app/session/AccountAgent.h"
#include "data/events/DialogEvents.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/field/QuestAnchors.h"
#include "features/quest/field/QuestTimeLimitView.h"
#include "features/quest/information/QuestTargetModel.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Template.h"
#include "ui/framework/BackKey.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

COMPONENT(QuestProgressInformationView);

namespace {

bool IsTutorialCompleted() { return App::AccountAgent::Get().IsTutorialCompleted(); }

std::shared_ptr<const QuestTargetModel> TargetOf(int32_t masterQuestEventId) {
    return Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(masterQuestEventId);
}

}

void QuestProgressInformationView::OnCreated() {
    _panel->Object().SetActive(false);
    Wire(_expandProgressListButton, [this] { UpdateQuestTargetList(!_isExpandedProgressList); });
    Wire(_openInformationWindowButton, Bind<&QuestProgressInformationView::OpenInformationWindow>(this));
}

void QuestProgressInformationView::OnStart() {
    _isOpeningInformationWindow = false;
    // Matches OnCloseTriggered, which doesn't open the window during the tutorial either.
    _openInformationWindowButton->Object().SetActive(IsTutorialCompleted());
}

void QuestProgressInformationView::OnEnd() {
    // Going to the information window keeps the rows and the quest ids, which the lookup methods
    // go on reporting. When the object itself is dying, nothing is taken down here.
    if (!_isOpeningInformationWindow && !Object().IsDying()) Hide();
}

void QuestProgressInformationView::Show(int32_t masterQuestId, int32_t lottedQuestId) {
    // A repeated call keeps the rows and the folding as they are. Hide sets both ids to 0, so the
    // same quest can be shown again after it.
    if (masterQuestId == _currentMasterQuestId && lottedQuestId == _currentLottedQuestId) return;
    const QuestRow* const quest =
        QuestUtility::FindQuest(QuestUtility::ShownQuestId(masterQuestId, lottedQuestId));
    // Checked before Hide, so an unknown quest leaves the present display alone.
    if (!quest) return;
    Hide();
    _currentMasterQuestId = masterQuestId;
    _currentLottedQuestId = lottedQuestId;
    _questName->SetText(quest->Name);
    _panel->Object().SetActive(true);

    // The list also comes back when giving up has failed, and then goes on from where it was.
    World::Receiver<World::QuestInprogressMediator> inprogress;
    inprogress.Register();
    for (const int32_t id : quest->SuccessQuestEventIds) {
        const auto target = TargetOf(id);
        // An event for which the mediator has no progress starts at 0.
        const int32_t progress = inprogress->TryGetAcceptedQuestEventProgress(id).value_or(0);
        auto* const item = Instantiate(_questProgressItemTemplate, _questProgressListRoot.Get());
        item->Setup(target->GetTargetText(), target->GetCounterText(progress), target->CategoryIconSprite,
                    target->IsClearEvent(progress), target->IsDisplayCounterText());
        _questProgressItems.push_back({id, item});
    }
    // A single target can't be folded, so its button goes away and the list stays open.
    _expandProgressListButton->Object().SetActive(IsMultipleQuestProgress());
    // Has to follow the loop, because the list root is switched on only when there are rows.
    UpdateQuestTargetList(true);
    Need(FindUIBehaviour<QuestTimeLimitView>()).RunTimer(quest->TimeLimitHighlighting);
}

void QuestProgressInformationView::Hide() {
    if (!_panel) return;
    _headlineProgressItem->DestroyAnimation();
    _panel->Object().SetActive(false);
    // OnUpdate no longer moves this anchor once the quest id is 0, so it is put back to the height
    // of the ordinary time limit.
    if (const IQuestAnchors* const anchors = IQuestAnchors::Find())
        TakeHeightOf(anchors->BelowProgressQuestAnchor().Object(),
                     anchors->QuestTimeLimitGationAnchor().Object());
    if (auto* timeLimit = FindUIBehaviour<QuestTimeLimitView>()) timeLimit->StopTimer();
    for (const Row& row : std::exchange(_questProgressItems, {})) {
        row.Item->SetActive(false);
        Destroy(&row.Item->Object());
    }
    _currentMasterQuestId = _currentLottedQuestId = 0;
    _isOpeningInformationWindow = false;
}

void QuestProgressInformationView::UpdateQuestTargetList(bool isExpand) {
    _isExpandedProgressList = isExpand;
    _questProgressListRoot->SetActive(isExpand && !_questProgressItems.empty());
    _expandIcon->SetLocalScale({1, isExpand ? 1 : -1, 1});
    // Ends a running headline animation before another may start, and leaves none behind an open
    // list.
    _headlineProgressItem->DestroyAnimation();
    _headlineProgressItem->SetActive(!isExpand);
    if (isExpand) return;
    _headlineAnimationItemIndex = 0;
    // Fills the headline at once instead of waiting for the first change of the animation. That
    // uses row 0, so the animation goes on with row 1.
    OnHeadlineInformationChange();
    _headlineProgressItem->StartAnimation(
        Bind<&QuestProgressInformationView::OnHeadlineInformationChange>(this));
}

void QuestProgressInformationView::OnHeadlineInformationChange() {
    if (_questProgressItems.empty()) return;
    // With three rows the index runs 0, 1, 2. At 3 it wraps to 0 before the row is read.
    if (_headlineAnimationItemIndex >= _questProgressItems.size()) _headlineAnimationItemIndex = 0;
    _headlineProgressItem->Setup(*_questProgressItems[_headlineAnimationItemIndex++].Item);
}

void QuestProgressInformationView::UpdateProgress(int32_t masterQuestEventId, int32_t questEventProgress) {
    const auto row = std::ranges::find(_questProgressItems, masterQuestEventId, &Row::MasterQuestEventId);
    // Progress of events that aren't among the rows is ignored.
    if (row == _questProgressItems.end()) return;
    const auto target = TargetOf(masterQuestEventId);
    row->Item->SetProgressText(target->GetCounterText(questEventProgress));
    row->Item->SetClearMark(target->IsClearEvent(questEventProgress));
    if (_isExpandedProgressList) return;
    // The next change of the headline shows the row that has just moved on. If that is row 2, the
    // index becomes 2 and the turn continues from there.
    _headlineAnimationItemIndex = size_t(row - _questProgressItems.begin());
    _headlineProgressItem->RewindAnimation();
}

void QuestProgressInformationView::UpdateProgresses(
    const std::vector<Events::QuestEventData>& questEventDataList) {
    for (const auto& event : questEventDataList)
        UpdateProgress(event.MasterQuestEventId, event.ProgressCount);
}

void QuestProgressInformationView::OnUpdate() {
    const IQuestAnchors* const anchors = _currentMasterQuestId ? IQuestAnchors::Find() : nullptr;
    if (!anchors) return;
    TakeHeightOf(_panel->Object(), anchors->InprogressQuestAnchor().Object());
    // Read after the panel has been moved, so that what hangs below it follows in the same frame.
    SetHeightOf(anchors->BelowProgressQuestAnchor().Object(), _panel->WorldCorners()[0].y);
}

void QuestProgressInformationView::OpenInformationWindow() {
    // Set before the transition, since OnEnd reads it to decide whether the rows stay.
    _isOpeningInformationWindow = true;
    Transition(_toInprogressQuestInformationWindow);
}

void QuestProgressInformationView::OnCloseTriggered() {
    if (IsBackKeyTaken()) return;
    if (!IsTutorialCompleted()) {
        // Pressing back again while the question is open doesn't ask a second time.
        if (!_quitDialog.Running()) _quitDialog.Start(*this, OfferToQuit());
    } else if (_panel->Object().IsActiveInHierarchy()) {
        OpenInformationWindow();
    }
}

Routine<> QuestProgressInformationView::OfferToQuit() {
    if (co_await Events::AskWhetherToQuit()) Loop::Quit();
}

}
