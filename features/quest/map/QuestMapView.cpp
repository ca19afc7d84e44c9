/*
 * Runs the window of a quest map from its opening behind a black image to every way out. An edge
 * hands the wanted group and quest to Startup, which lets the view model build the map, then fades
 * in and performs what is due. Ways out run in the _leaving slot, and those that lead to the field
 * end in CloseQuestMapAndBoard. The Open methods first store what the next window will look up
 * here, and only then make the transition.
 */
#include "features/quest/map/QuestMapView.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/ReviewGuidance.h"
#include "app/session/SkitStatus.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/menus/contents/ContentBase.h"
#include "network/GameTime.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/framework/ExitButtonController.h"
#include "ui/framework/UIRoot.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/graph/UITransitionBehaviour.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/overlays/UIBlurBg.h"
#include "world/area/SceneSettings.h"

namespace Tovanel::UI {

COMPONENT(QuestMapView);

namespace {

using App::AccountAgent;
using QuestUtility::FadeSeconds;

CalendarTime NowInJapan() { return App::GameTime::Get(true)->DateTimeJst(); }

// The map starts by itself, long after the edge has ended.
class OpenQuestMapViewTransition final : public UITransitionBehaviour {
  public:
    void OnStart() override {
        const IQuestMapLookup& asked = Need(GetSourceNodeUIBehaviour<IQuestMapLookup>());
        QuestMapView& map = Need(GetDestinationNodeUIBehaviour<QuestMapView>());
        // Startup takes its three values by copy, so the screen that asked for the map is not
        // needed once this call is over.
        map.Start(map.Startup(asked.MasterQuestGroupId, asked.MasterQuestId, asked.RandomQuestLot));
    }
    bool IsFinished() override { return true; }
};
COMPONENT(OpenQuestMapViewTransition);

// Into the shop or the gacha, and back.
class QuestMapContentTransition final : public UITransitionBehaviour {
  public:
    void OnStart() override {
        // One edge serves both directions. Different parents mean the way into the content, the
        // same parent means the way back.
        const bool isEntering = &DestinationParent() != &SourceParent();
        Need(GetSourceParentUIBehaviour<QuestMapView>()).GiveWay(isEntering);
    }
    bool IsFinished() override { return true; }
};
COMPONENT(QuestMapContentTransition);

}

QuestMapViewModel& QuestMapView::Controller() const { return Need(FindUIBehaviour<QuestMapViewModel>()); }
QuestMapLayoutController& QuestMapView::Layout() const {
    return Need(FindUIBehaviour<QuestMapLayoutController>());
}

void QuestMapView::OnStart() {
    // The tutorial leads the way itself.
    if (!AccountAgent::Get().IsTutorialCompleted()) return;
    World::Register(_board, _inprogress);
    _inprogress.Hear(&World::QuestInprogressMediator::NotifyQuestLoadAreaComplete, [this] {
        // A second notice that comes while the first still waits starts nothing new.
        if (!_following.Running()) _following.Start(*this, FollowIntoTheArea());
    });
    ExitButtonController::Get()->Push({
        {ExitButtonType::ReturnToPortTown, _returnButtonParent,
         WhileAlive(*this, [this] { CloseQuestMap(true, true); })},
        {ExitButtonType::ReturnToQuestBoard, _closeButtonParent,
         Bind<&QuestMapView::OnClickLeaveButton>(this)},
    });
}

void QuestMapView::OnEnd() {
    // The controller or the button's parent may be missing when the window ends, and then there is
    // nothing to take away.
    if (ExitButtonController* buttons = ExitButtonController::Get(); buttons && _returnButtonParent)
        buttons->RemoveFrom(*_returnButtonParent);
}

Routine<> QuestMapView::Startup(int32_t masterQuestGroupId, int32_t masterQuestId, bool randomQuestLot) {
    Waiting waiting;
    // Covers the window until the map is built. If that fails it stays on, since the way back is
    // taken at once.
    _blackImage->SetActive(true);
    // HasMapExpired later compares the current day with this one.
    _mapInTime = NowInJapan();
    // The figure is not to stand in the light of the area behind.
    _sceneSettings = World::SceneSettings::Get();
    // The settings are kept in the member so that Shutdown can turn them on again.
    if (_sceneSettings) _sceneSettings->SetEnabled(false);

    const bool isShown = co_await Controller().Startup({masterQuestGroupId}, masterQuestId, randomQuestLot);
    // Hidden by hand, because the object lives to the end of the routine and the performances
    // below would otherwise run under it.
    waiting.Hide();
    if (!isShown) {
        QuestUtility::NotifyRequestFailed();
        co_return Transition(_toCloseQuestMap);
    }
    _blackImage->SetActive(false);
    _acceptedQuestId = _inprogress->TryGetAcceptedQuestMasterId().value_or(0);
    // The answer to the request comes later. After a jump to another group the former time must
    // not count in the meantime.
    _timeLimitData.reset();
    _inprogress->RequestQuestTimeLimit(WhileAlive(*this,
                                                  [this](const World::QuestTimeLimitData& limit) {
                                                      _timeLimitData = Clock::JapanTime(limit.StartAt);
                                                  }),
                                       nullptr);

    // The opening performance and the fade run side by side; the first clears wait until both are
    // over.
    co_await All(Controller().PlayScenarioStartPerformance(), UIManagerUtility::DoFadeIn(FadeSeconds));
    co_await Controller().PlayFirstClearedPeformance();
}

void QuestMapView::Shutdown() {
    // The exchange empties the member, so a second call changes no settings. That happens after a
    // jump: it shuts the old map down itself, and the view model's OnEnd calls this again.
    if (const Ref<World::SceneSettings> settings = std::exchange(_sceneSettings, nullptr))
        settings->SetEnabled(true);
    Controller().Shutdown();
}

bool QuestMapView::HasMapExpired() const {
    // A map without random quests does not expire. One with them, opened on day 3 and looked at on
    // day 4, has expired.
    return Layout().Map() && Layout().Map()->AnyContainRandomQuest() && NowInJapan().Day != _mapInTime.Day;
}

bool QuestMapView::IsRandomQuestResetDue() const {
    // The second part concerns the accepted quest, which need not be on this map. It counts only
    // once the time limit has been answered.
    return HasMapExpired() ||
           (_timeLimitData && QuestUtility::IsDrawnAnewSince(_acceptedQuestId, *_timeLimitData));
}

bool QuestMapView::IsReAcceptWaiting() const {
    const std::optional<World::CurrentQuestState> quest = _board->RequestTryGetCurrentQuestState();
    return quest && quest->QuestState == Types::QuestState::ReAcceptWaiting;
}

bool QuestMapView::IsInTown() const {
    return Data::Master().CommonParametersTable->IsTownAreaId(_inprogress->TryGetCurrentAreaId().value_or(0));
}

void QuestMapView::OnCloseTriggered() {
    if (!App::SkitStatus::IsPlaying() && AccountAgent::Get().IsTutorialCompleted()) CloseQuestMap(true, true);
}

void QuestMapView::CloseQuestMap(bool isTouchBlock, bool isCheckRandomQuestLot) {
    // A tap is dropped while something performs or another way out is still running, its dialogs
    // included. The touch test applies only to callers that ask for it.
    if (Controller().IsPlayingPeformance() || _leaving.Running() ||
        (isTouchBlock && TouchBlocker::IsBlocking()))
        return;
    // While this content is stopped the player gets the notice and the map stays open.
    if (const App::ContentStop stop = AccountAgent::IsContentStop(Events::ContentType::QuestExitButton))
        return Events::SimpleNotificationEvent::Post(stop.SimpleNotificationId, stop.FormatParameter);
    _leaving.Start(*this, ReturnToBoard(isCheckRandomQuestLot && IsRandomQuestResetDue()));
}

Routine<> QuestMapView::ReturnToBoard(bool asksFirst) {
    // A refusal ends the routine before the fade. That frees _leaving, so the player can try
    // again.
    if (asksFirst && !co_await QuestUtility::RandomQuestResetWarningDialog()) co_return;
    co_await UIManagerUtility::DoFadeOut(FadeSeconds);
    Transition(_toCloseQuestMap);
}

void QuestMapView::OnClickLeaveButton() {
    if (!_leaving.Running()) _leaving.Start(*this, Leave());
}

Routine<> QuestMapView::Leave() {
    if (TouchBlocker::IsBlocking() || Controller().IsPlayingPeformance()) co_return;
    // An accepted quest in this state, outside the town, is what the player would lose by going.
    const bool leavesQuestArea = IsReAcceptWaiting() && !IsInTown();
    // When that quest is at stake its own reset counts as well; otherwise only the day of this map
    // does.
    const bool warnsOfReset = leavesQuestArea ? IsRandomQuestResetDue() : HasMapExpired();
    // Both questions can come one after the other, and a refusal of either keeps the map open.
    if (warnsOfReset && !co_await QuestUtility::RandomQuestResetWarningDialog()) co_return;
    if (leavesQuestArea && !co_await QuestUtility::LeaveQuestWarningDialog()) co_return;
    // The state is asked for again, since it may have changed while the dialogs were open.
    co_await CloseQuestMapAndBoard(IsReAcceptWaiting());
}

bool QuestMapView::QuestForceExit(const QuestMapNodeController& place) {
    const QuestRow* const quest = Data::Master().QuestTable->Find(place.QuestId());
    // The goal is left out here; the way out after the chapter's end is GoalAfterCloseMap.
    if (!quest || !quest->ForcedReturnFlag || place.IsGoal()) return false;
    if (quest->QuestKind != Types::QuestKind::Skit && !QuestUtility::IsReward(quest->QuestKind)) return false;
    _leaving.Start(*this, CloseQuestMapAndBoard(true));
    return true;
}

void QuestMapView::GoalAfterCloseMap() {
    if (Layout().TakeScenarioEndPerformancePlay()) _leaving.Start(*this, CloseQuestMapAndBoard(true));
}

// It does not stay over another area. What performs or asks the player comes to its end first.
Routine<> QuestMapView::FollowIntoTheArea() {
    co_await Until([this] { return !Controller().IsPlayingPeformance() && !_leaving.Running(); });
    // The exit that was waited for may itself have set the flag, and then the window is closing
    // already. The quest is not advanced here, because the player has already changed area.
    if (!Controller().ClosingQuestMapAndBoard) _leaving.Start(*this, CloseQuestMapAndBoard(false));
}

Routine<> QuestMapView::CloseQuestMapAndBoard(bool advancesQuest) {
    // Set before the first wait, so that FollowIntoTheArea and the view model's handler for a
    // quest's end start nothing more on a closing map.
    Controller().ClosingQuestMapAndBoard = true;
    const TouchBlock block;
    // Read before the quest is advanced, which may move the player to another area.
    const bool wasInTown = IsInTown();
    // Behind it nothing else leads out of the quest's area.
    if (advancesQuest && !co_await QuestUtility::AdvanceToTown()) {
        // The map stays open after a failure, so the flag is taken back and notices count again.
        Controller().ClosingQuestMapAndBoard = false;
        co_return QuestUtility::NotifyLeavingFailed();
    }
    if (wasInTown) {
        co_await AnimateAlpha(*_canvasGroup, 0, Need(GetUIParent().Root()).BlurBg().DurationFade());
        Need(App::ReviewGuidance::Get(true)).ReviewGuidanceView();
    }
    GetUIParent().ForceFadeCloseToRoot();
    _board->NotifyCloseQuestBoard(false);
}

void QuestMapView::GiveWay(bool isAside) {
    ContentBase& content = Need(Need(GetUIParent().CurrentSubWindow()).FindUIBehaviour<ContentBase>());
    if (isAside) {
        content.ShowFooter(false);
        // Every push on the way in has its pop on the way back, or the content would keep a button
        // too many.
        content.PushExitButton(ExitButtonType::Close);
    } else {
        content.PopExitButton();
        content.HideFooter();
    }
    // The map stays in place under the content, transparent and without hits, so coming back needs
    // no new Startup.
    _canvasGroup->SetTakesHits(!isAside);
    AnimateAlpha(*_canvasGroup, isAside ? 0 : 1, FadeSeconds);
}

void QuestMapView::OpenQuestAcceptanceCondition(const Types::QuestAcceptanceCondition& condition) {
    // The whole struct is replaced, so hidden names from an earlier release condition do not
    // linger.
    Condition = {.ConditionType = QuestConditionType::Accept, .QuestAcceptanceCondition = condition};
    Transition(_toCondition);
}

void QuestMapView::OpenQuestReleaseCondition(const Types::QuestReleaseCondition& condition) {
    Condition = {.ConditionType = QuestConditionType::Release,
                 .QuestReleaseCondition = condition,
                 .QuestMapJump = QuestMapJump()};
    for (const Types::QuestReleaseRequirement& requirement : condition.QuestReleaseRequirements) {
        const auto* const row = QuestUtility::FindReleaseCondition(requirement);
        if (!row) continue;
        for (const int32_t targetId : row->TargetIds) {
            // A target may have no node on this map. Only those found here with a hidden name are
            // listed.
            const QuestMapNodeController* const place = Layout().FindNodeController(targetId);
            if (place && place->IsHideQuestName()) Condition.HideQuestNameIds.push_back(targetId);
        }
    }
    Transition(_toCondition);
}

void QuestMapView::OpenQuestInformation(int32_t masterQuestId, int32_t lottedMasterQuestId, bool released) {
    // Stored before the transition, because the information window reads both ids through the
    // lookup methods.
    _masterQuestId = masterQuestId;
    _lottedQuestMasterId = lottedMasterQuestId;
    Transition(released ? _toOpenQuestInformation : _toOpenUnReleasedQuestInformation);
}

void QuestMapView::OpenItemDetailPopup(std::shared_ptr<ItemModel> item) {
    // GetItemModel hands this out to the popup, so it is set first.
    _itemModel = std::move(item);
    Transition(_toItemDetailPopupTransition);
}

}
