/*
 * Loads the quest group summaries for three tabs, works out which groups are new, and takes the
 * player between tabs and out of the board. Setup drops what is held and starts LoadAll, where the
 * current tab's Load finishes before the others are started; a Load that succeeds fills its Page,
 * the footer icons and the shared _nextEnd, and OnUpdate calls Setup again once that has passed.
 * Pages read through PageOf and report back what was seen or opened, which goes into the save data
 * that the next PickNewQuest reads.
 */
#include "features/quest/board/QuestBoardFooterView.h"

#include "app/session/AccountAgent.h"
#include "app/session/SkitStatus.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/ScheduleUtility.h"
#include "data/savedata/QuestSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundManager.h"
#include "data/sound/SoundOptions.h"
#include "features/quest/board/QuestBoardSchedules.h"
#include "features/quest/board/QuestBoardViews.h"
#include "foundation/EventBus.h"
#include "network/GameTime.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/ExitButtonController.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(QuestBoardFooterView);

namespace {

Data::QuestSaveData* Saved() { return Data::SaveDataManager::Get().TryGet<Data::QuestSaveData>(); }

bool IsTutorialGroup(const Types::QuestGroupSummary& summary) {
    return summary.MasterQuestGroupId == Data::Master().TutorialParameterTable->TutorialMasterQuestGroupId();
}

}

void QuestBoardFooterView::OnCreated() {
    _radioGroup->OnSelect += Bind<&QuestBoardFooterView::OnSelectTab>(this);
}

void QuestBoardFooterView::OnStart() {
    ExitButtonController::Get()->Push(ExitButtonType::Close, *_closeButtonParent,
                                      Bind<&QuestBoardFooterView::OnClickCloseButton>(this));
    World::Register(_board, _summaries);
    Foundation::EventBus::Subscribe<Events::QuestBoardEvent>(
        Bind<&QuestBoardFooterView::OnQuestBoardEvent>(this));
    Setup();
    Sound::SetFieldVolume(0);
}

void QuestBoardFooterView::OnEnd() {
    World::Unregister(_board, _summaries);
    Foundation::EventBus::Unsubscribe<Events::QuestBoardEvent>(
        Bind<&QuestBoardFooterView::OnQuestBoardEvent>(this));
    if (ExitButtonController* buttons = ExitButtonController::Get(); buttons && _closeButtonParent)
        buttons->RemoveFrom(*_closeButtonParent);
    _patienceEnds.reset();
    _setup.Stop();
    for (RoutineSlot& loading : _loading) loading.Stop();
    Sound::SetFieldVolume(1);
}

void QuestBoardFooterView::OnUpdate() {
    auto* const page = GetCurrentNodeUIBehaviour<QuestBoardSummaryViewBase>();
    if (!page || !_nextEnd.HasPassed()) return;
    // Setup clears _nextEnd, so that one passed end does not set off a new load in every frame.
    Setup();
    page->TransitionToEntry();
}

void QuestBoardFooterView::QuestBoardPartsDisplay(bool isShown) {
    _footerRoot->SetActive(isShown);
    _questBoardBackground->SetActive(isShown);
}

void QuestBoardFooterView::Setup() {
    // With Summaries gone StartLoading asks again, and with HasBeenSeen back to false the next
    // look at a tab handles its new groups once more.
    _pages = {};
    _nextEnd.Clear();
    _radioGroup->Select(_currentTab);
    // StartLoading turns down a tab whose load is still running, so old loads stop before LoadAll
    // starts.
    for (RoutineSlot& loading : _loading) loading.Stop();
    _setup.Start(*this, LoadAll());
    _patienceEnds = Clock::RealTime() + World::AnswerSeconds;
}

// On a slow line each list takes its time: the one that is looked at comes first.
Routine<> QuestBoardFooterView::LoadAll() {
    // Copied, because the player may change tabs during the wait. A tab picked then is started by
    // OnSelectTab, and StartLoading does not start it twice.
    const int32_t first = _currentTab;
    co_await StartLoading(first);
    for (int32_t tab = 0; tab < std::ssize(_pages); ++tab)
        if (tab != first) StartLoading(tab);
}

RoutineHandle QuestBoardFooterView::StartLoading(int32_t tab) {
    RoutineSlot& loading = _loading.at(size_t(tab));
    // After a failed load a tab has neither, so choosing it again asks once more.
    if (_pages.at(size_t(tab)).Summaries || loading.Running()) return {};
    return loading.Start(*this, Load(tab));
}

Routine<> QuestBoardFooterView::Load(int32_t tab) {
    auto summaries = co_await Ask(_summaries->RequestQuestGroupSummaries, Category(tab));
    // Only a list that has come can be empty.
    _radioGroup->RadioButtons().at(size_t(tab))->SetInteractable(!summaries || !summaries->empty());
    if (!summaries) {
        co_return Log::Error(
            Format("Error : Failed to acquire questGroupSummaries from questGroupCategory<{0}>",
                   NameOf(Category(tab))));
    }
    for (const Types::QuestGroupSummary& summary : *summaries) _nextEnd.Add(summary.EventSchedule);
    Page& page = _pages.at(size_t(tab));
    page.Summaries = std::move(*summaries);
    // Reads page.Summaries, so it comes after the move; the footer icons in turn need the lists it
    // fills.
    PickNewQuest(page);
    UpdateFooterButtonNewIcon();
    if (tab == _currentTab) ShowTab();
}

// A failed load counts as ready too, since only a running one is waited for, and no longer than
// until _patienceEnds.
bool QuestBoardFooterView::IsReady() const {
    return _patienceEnds &&
           (!_loading.at(size_t(_currentTab)).Running() || Clock::RealTime() >= *_patienceEnds);
}

void QuestBoardFooterView::PickNewQuest(Page& page) {
    const Data::QuestSaveData* const saved = Saved();
    if (!saved) return;
    for (const Types::QuestGroupSummary& summary : *page.Summaries) {
        if (IsTutorialGroup(summary)) continue;
        const int64_t id = summary.MasterQuestGroupId;
        // A chapter that has been begun is no news, however the player got there, also on another device.
        const std::optional<bool> isMarked =
            summary.QuestClearCount > 0 ? false : saved->TryGetNewDisplay(id);
        // No entry means never shown, which gets the animation. A true entry still waits to be
        // opened and gets the icon; a false one gets it again only when a lottery has come since
        // the last access.
        if (!isMarked) {
            page.NewAnimationIds.push_back(id);
        } else if (*isMarked || QuestBoardSchedules::IsNextLotTime(
                                    Data::ScheduleUtility::TickTimeToDateTime(saved->GetBeforeAccessTime(id)),
                                    App::GameTime::Get(true)->DateTimeJst(),
                                    QuestBoardSchedules::LotteryTimes(int32_t(id)))) {
            page.NewIconIds.push_back(id);
        }
    }
}

void QuestBoardFooterView::UpdateFooterButtonNewIcon() {
    for (size_t tab = 0; tab < _pages.size(); ++tab) {
        const Page& page = _pages[tab];
        const auto isNew = [&](const Types::QuestGroupSummary& summary) {
            const int64_t id = summary.MasterQuestGroupId;
            // A listed group that can't be entered now does not light its tab.
            return QuestBoardSchedules::CanBeEntered(summary) &&
                   (std::ranges::count(page.NewAnimationIds, id) || std::ranges::count(page.NewIconIds, id));
        };
        _footerNewIcons.at(tab)->SetActive(page.Summaries && std::ranges::any_of(*page.Summaries, isNew));
    }
}

bool QuestBoardFooterView::OnQuestBoardEvent(Events::QuestBoardEvent&) {
    UpdateFooterButtonNewIcon();
    return true;
}

void QuestBoardFooterView::RemoveNewQuestGroupIds(Category category) {
    Page& page = _pages.at(size_t(category));
    // HasBeenSeen is set last, so a visit without a list or save data does not use up the first
    // look.
    if (!page.Summaries || !Saved() || std::exchange(page.HasBeenSeen, true)) return;
    // Moves the ids from animation to icon: the animation belongs to one visit, and the true entry
    // makes PickNewQuest choose the icon from then on.
    for (const int64_t id : std::exchange(page.NewAnimationIds, {})) {
        Saved()->SetDisplayQuestGroupId(id, true, 0);
        page.NewIconIds.push_back(id);
    }
    Saved()->SaveQuestGroupData();
    UpdateFooterButtonNewIcon();
    _summaries->RequestUpdateQuestButtonBadge();
}

void QuestBoardFooterView::RemoveNewIconQuestGroupId(int64_t masterQuestGroupId) {
    if (Data::QuestSaveData* saved = Saved()) {
        // Later lotteries are measured against the time stored here. The held NewIconIds keep the
        // id until Setup builds them anew.
        saved->SetDisplayQuestGroupId(masterQuestGroupId, false, QuestUtility::TicksInJapan());
        saved->SaveQuestGroupData();
    }
}

void QuestBoardFooterView::OnSelectTab(RadioButton&, int32_t index) {
    // The new index is stored before the rest runs, so IsReady and the page reached through
    // ShowTab go by the new tab.
    if (std::exchange(_currentTab, index) == index) return;
    StartLoading(index);
    _patienceEnds = Clock::RealTime() + World::AnswerSeconds;
    ShowTab();
}

void QuestBoardFooterView::ShowTab() {
    if (auto* page = GetCurrentNodeUIBehaviour<QuestBoardSummaryViewBase>()) page->TransitionToEntry();
}

void QuestBoardFooterView::OnCloseTriggered() {
    if (!App::SkitStatus::IsPlaying() && !TouchBlocker::IsBlocking() &&
        App::AccountAgent::Get().IsTutorialCompleted())
        OnClickCloseButton();
}

void QuestBoardFooterView::OnClickCloseButton() {
    // Ignores a second press while the first is still waiting for a dialog or an answer.
    if (!_closing.Running() && GetCurrentNodeUIBehaviour<QuestBoardSummaryViewBase>())
        _closing.Start(*this, OnCloseButtonProcess());
}

Routine<> QuestBoardFooterView::OnCloseButtonProcess() {
    const std::optional<World::CurrentQuestState> current = _board->RequestTryGetCurrentQuestState();
    // Only ReAcceptWaiting needs steps before leaving; without that state or the quest's row the
    // board closes at once.
    const QuestRow* const waiting = current && current->QuestState == Types::QuestState::ReAcceptWaiting
                                        ? Data::Master().QuestTable->Find(current->AcceptedMasterQuestId)
                                        : nullptr;
    if (waiting) {
        if (waiting->QuestKind == Types::QuestKind::Quest &&
            !co_await QuestUtility::LeaveQuestWarningDialog())
            co_return;
        // Begins after the dialog, which has to take touches.
        const TouchBlock block;
        if (!co_await QuestUtility::AdvanceToTown()) co_return QuestUtility::NotifyLeavingFailed();
    }
    if (auto* page = GetCurrentNodeUIBehaviour<QuestBoardSummaryViewBase>()) page->TransitionToExit();
    _board->NotifyCloseQuestBoard(false);
}

}
