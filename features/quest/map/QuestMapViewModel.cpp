/*
 * Drives an open quest map from its first request for records to its teardown. Startup finds the
 * layout, builds nodes and button, and picks the first place; ApplyRecords then carries each set
 * of records into graph, node views, camera limit and panel. Notices about quests start
 * UpdateAndPerform in the _update slot, which refreshes the map, performs first clears and
 * refreshes again. _isBehind marks records known to be out of date, and CatchUp renews them before
 * a tap counts. The selection is a bare pointer into the layout's nodes and must be dropped with
 * them.
 */
#include "features/quest/map/QuestMapViewModel.h"

#include <set>

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/QuestSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "features/quest/map/QuestMapScenery.h"
#include "features/quest/map/QuestMapView.h"
#include "foundation/Reset.h"
#include "network/GameTime.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/HandsRest.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(QuestMapViewModel);

namespace {

using QuestUtility::FadeSeconds;
using World::AnswerSeconds;

// Whoever opens a map waits longer for its records: there is nothing to see without them.
constexpr double LongestOpening = 2 * AnswerSeconds;
// What has not loaded by then appears on the open map.
constexpr double LoadSeconds = 5;

// Kept outside the view model, so that closing a map does not forget which groups were entered.
Data::OfCharacter<std::set<int32_t>> s_enteredQuestGroups;
const Foundation::OnReset s_reset([] { s_enteredQuestGroups = {}; });

}

void QuestMapModel::EnterQuestMap() const { s_enteredQuestGroups->insert(MasterQuestGroupId); }
bool QuestMapModel::IsEnteredQuestMap() const { return s_enteredQuestGroups->contains(MasterQuestGroupId); }

QuestMapView& QuestMapViewModel::View() const { return Need(FindUIBehaviour<QuestMapView>()); }

QuestMapLayoutController& QuestMapViewModel::Layout() const {
    return Need(FindUIBehaviour<QuestMapLayoutController>());
}

QuestMapCharacterController& QuestMapViewModel::Character() const {
    return Need(FindUIBehaviour<QuestMapCharacterController>());
}

void QuestMapViewModel::OnCreated() {
    _questMapInformation->OnDetails +=
        WhileAlive(*this, [this](int32_t masterQuestId, int32_t lottedQuestId) {
            // The panel can still be clicked during a performance, so the test is made at each
            // click.
            if (!IsPlayingPeformance()) OpenQuestInformation(masterQuestId, lottedQuestId, true);
        });
    _questMapInformation->Rewards().OnClick +=
        WhileAlive(*this, [this](const std::shared_ptr<ItemModel>& item) {
            if (!IsPlayingPeformance()) View().OpenItemDetailPopup(item);
        });
}

void QuestMapViewModel::OnStart() {
    ClosingQuestMapAndBoard = false;
    World::Register(_information, _inprogress, _board);
    using M = World::QuestInprogressMediator;
    _inprogress.Hear(&M::NotifyQuestEnd, Bind<&QuestMapViewModel::OnReceiveQuestEndNotify>(this));
    _inprogress.Hear(&M::NotifyQuestResultStart,
                     Bind<&QuestMapViewModel::OnReceiveQuestResultStartNotify>(this));
    _inprogress.Hear(&M::NotifyQuestResultEnd, Bind<&QuestMapViewModel::OnReceiveQuestResultEndNotify>(this));
}

void QuestMapViewModel::OnEnd() {
    // The view's Shutdown calls back into the one of this class. The receivers are given up only
    // after that.
    View().Shutdown();
    World::Unregister(_information, _inprogress, _board);
}

Routine<bool> QuestMapViewModel::Startup(QuestMapModel model, int32_t masterQuestId, bool randomQuestLot) {
    _model = model;
    const QuestGroupRow* const group = Data::Master().ExcelQuestGroupTable->Find(model.MasterQuestGroupId);
    // A missing group and a missing layout take the same way out, before anything of the map is
    // built.
    const QuestMapLayout* const layout =
        group ? Data::Master().QuestMapLayoutTable->Find(group->QuestMapId) : nullptr;
    if (!layout) {
        Log::Error(Format("クエストグループデータ<{0}>が見つかりません。QuestGroup.xlsxを確認してください。",
                          model.MasterQuestGroupId));
        co_return false;
    }
    Need(FindUIBehaviour<QuestMapScenarioPerformancePlayer>()).SetGroupData(*group);
    _questMapInformation->Startup(*group);
    _questMapInformation->ShowAchievement(group->Category != Types::QuestGroupCategory::Hunter &&
                                          App::AccountAgent::Get().IsTutorialCompleted());
    // One deadline covers the draw and the records. If the draw takes 3 seconds, the records have
    // 3 seconds less.
    const double latest = Clock::RealTime() + LongestOpening;
    // Also true when no draw was asked for or the layout lists no random quests; only a draw that
    // was tried and did not succeed gives false.
    const bool isDrawn = !randomQuestLot || layout->RandomQuestLotList.empty() || co_await DrawRandomQuests();

    QuestMapBackgroundView& background = Need(FindUIBehaviour<QuestMapBackgroundController>()).View();
    _questMapCamera->Startup(_performanceSection);
    // Background and character begin before the records are asked for, so their loading overlaps
    // with that wait.
    background.Setup(layout->Background);
    Character().Startup();
    const std::optional<QuestMapGraph::Records> records = co_await RequestRecords(latest - Clock::RealTime());
    if (!records) co_return false;

    std::vector<QuestRow> quests;
    for (const QuestRow& quest : Data::Master().QuestTable->TryFindQuestGroup(group->ID))
        quests.push_back(quest);
    Layout().Startup(*layout, quests, _performanceSection, *records);
    // Made before ApplyRecords, which attaches the button to the selected place.
    _questStartButton = Instantiate(_questStartButtonTemplate, &Object(), {}, Begin::Inactive);
    _questStartButton->Clicked += Bind<&QuestMapViewModel::OnClickedQuestStartButton>(this);
    ApplyRecords(*records);
    // What was drawn since shows at the next tap.
    if (!isDrawn) _isBehind = true;

    const auto hasLoaded = [&] {
        return background.IsReady() && Layout().IsReady() && !Character().IsWaitingForPlayer();
    };
    // The outcome is not looked at: when the time is up the map opens all the same, and Startup
    // still returns true.
    co_await World::HappensInTime(hasLoaded, LoadSeconds);
    InitPosition(masterQuestId);
    co_return true;
}

Routine<bool> QuestMapViewModel::DrawRandomQuests() {
    auto drawn = Ask(_information->RequestRandomQuestLot, _model.MasterQuestGroupId);
    // The first wait tells whether an answer came in time, the second takes the answer itself.
    // Either can fail the draw.
    if (!co_await World::EndsInTime(drawn) || !co_await std::move(drawn)) co_return false;
    if (auto* saved = Data::SaveDataManager::Get().TryGet<Data::QuestSaveData>()) {
        // The date is written only after a draw that succeeded, so a failed one leaves the former
        // date standing.
        saved->SetLotteryDate(_model.MasterQuestGroupId, QuestUtility::TicksInJapan());
        saved->SaveQuestGroupData();
    }
    co_return true;
}

void QuestMapViewModel::Shutdown() {
    // The routines stop first, because they hold pointers to nodes that the layout gives up
    // further down.
    _departure.Stop();
    _update.Stop();
    _result.reset();
    // Set directly: ChangeSelectionNodeController would still work on views, button and panel.
    _selectedNodeController = nullptr;
    // There is no button yet when Startup gave up early, for instance because the records did not
    // come.
    if (_questStartButton) Destroy(&_questStartButton->Object());
    Character().Shutdown();
    Layout().Shutdown();
    if (_questMapCamera) _questMapCamera->Shutdown();
}

Routine<std::optional<QuestMapGraph::Records>> QuestMapViewModel::RequestRecords(double patience) {
    auto records =
        co_await Ask(_information->RequestQuestRecords, _model.MasterQuestGroupId).Within(patience);
    if (records) co_return std::move(*records);
    Log::Error(Format("MasterQuestGroupId <{0}> のQuestRecord読み込み失敗", _model.MasterQuestGroupId));
    co_return std::nullopt;
}

Routine<bool> QuestMapViewModel::UpdateState() {
    const Busy busy;
    const std::optional<QuestMapGraph::Records> records = co_await RequestRecords(AnswerSeconds);
    if (records) {
        ApplyRecords(*records);
    } else {
        // The old state stays on the screen, and the next tap asks again through CatchUp.
        _isBehind = true;
        QuestUtility::NotifyRequestFailed();
    }
    co_return records.has_value();
}

void QuestMapViewModel::ApplyRecords(const QuestMapGraph::Records& records) {
    _isBehind = false;
    // One cleared quest shows that the player has been here before. Startup comes this way before
    // the title would play, so the title is then skipped.
    if (std::ranges::any_of(records, [](const auto& record) { return record.ClearCount > 0; }))
        _model.EnterQuestMap();
    // Each first clear is performed once.
    const auto firstCleared = _information->TryGetFirstClearedMasterQuestIds(_model.MasterQuestGroupId);
    // The ids are read first and then removed at their source, so the next refresh does not find
    // them again.
    _information->RequestQuestIdsRemove(_model.MasterQuestGroupId);

    QuestMapGraph& map = *Layout().Map();
    // The node state comes first: the views, the camera's limit and the achievement rate below are
    // all taken from it.
    map.UpdateNodeState(records, firstCleared.value_or(std::vector<int32_t>()));
    Layout().UpdateNodeView();
    _questMapCamera->LookAtLimitRect = map.CalculateViewBounds();
    _questMapInformation->SetAchivementRate(map.AchievementRate());
    // A reward that has been taken offers no more.
    _questStartButton->Attach(_selectedNodeController);
    _questMapInformation->UpdateOffer();
}

void QuestMapViewModel::OnReceiveQuestEndNotify() {
    const QuestMapNodeController* const place = _selectedNodeController;
    // A quest that still waited ends as the story begins.
    const bool isStorysEnd =
        place && place->IsSkit() && _inprogress->TryGetAcceptedQuestMasterId() == place->QuestId();
    // A story that was cleared before starts no refresh, nor does one that ends while the map is
    // closing. An update already under way is left to finish.
    if (isStorysEnd && !place->IsCleared() && !ClosingQuestMapAndBoard && !_update.Running())
        _update.Start(*this, UpdateAndPerform());
}

void QuestMapViewModel::OnReceiveQuestResultStartNotify() {
    // A second notice leaves the scope that is already held untouched. For a selected quest none
    // is opened.
    if (_selectedNodeController && !_selectedNodeController->IsQuest() && !_result)
        _result.emplace(_performanceSection);
}

void QuestMapViewModel::OnReceiveQuestResultEndNotify(const std::vector<World::QuestRecord>& records) {
    // Given up before the early return, so the scope ends even when there is no map any more.
    _result.reset();
    if (!Layout().Map()) return;
    for (const QuestMapNodeController* cleared : Layout().Map()->NodesIn(QuestMapNodeState::FirstCleared)) {
        // Looks one step past each first clear. Only quests that are no longer locked and have a
        // record in this result get their mark.
        for (QuestMapNodeController* next : cleared->NextNodeControllers) {
            const auto* record = FirstWith(records, &World::QuestRecord::MasterQuestId, next->QuestId());
            if (!record || next->IsLocking() || !next->IsQuest()) continue;
            next->EntryWanted = record->EntryWanted;
            next->View->CreateEntryWanted();
        }
    }
    // With a quest selected, or with nothing selected, no refresh starts here.
    if (_selectedNodeController && !_selectedNodeController->IsQuest() && !_update.Running())
        _update.Start(*this, UpdateAndPerform());
}

Routine<> QuestMapViewModel::UpdateAndPerform() {
    // If the records fail nothing is performed. UpdateState has then set _isBehind, so the matter
    // is not lost.
    if (co_await UpdateState()) co_await PlayFirstClearedPeformance();
}

Routine<bool> QuestMapViewModel::CatchUp() {
    if (!_isBehind) co_return true;
    const QuestMapNodeController* const place = _selectedNodeController;
    // This is more than a refresh: it can perform first clears, which takes time and may move the
    // selection.
    co_await _update.Start(*this, UpdateAndPerform());
    // Performing first clears sets _isBehind again and only the refresh after it clears it, so a
    // failure there makes the tap void too. The same goes for a tap whose place is no longer the
    // selected one.
    co_return !_isBehind && _selectedNodeController == place;
}

Routine<> QuestMapViewModel::PlayScenarioStartPerformance() {
    if (_model.IsEnteredQuestMap()) co_return;
    // Noted before the performance begins, so one that is broken off does not come a second time.
    _model.EnterQuestMap();
    const QuestMapPerformanceScope scope(_performanceSection);
    co_await Need(FindUIBehaviour<QuestMapScenarioPerformancePlayer>())
        .DoPerformance(_scenarioStartAnimationTemplate);
}

Routine<> QuestMapViewModel::PlayFirstClearedPeformance() {
    if (!Layout().Map()->AnyFirstClearedNode()) {
        // With no first clear to show, a story that has just ended may still lead back to the
        // field.
        if (_selectedNodeController && _selectedNodeController->IsSkit()) QuestForceExit();
        co_return;
    }
    TouchBlock block(
        float(Data::Master().CommonParametersTable->GetInt("QUESTMAP_PRODUCTION_TOUCH_BLOCKER_TIMEOUT_SEC")));
    co_await Layout().PlayFirstClearedPeformance();
    // What has come to lie under the finger is not what that was after.
    co_await HandsRest();
    block.Release();
    // Only the next news let the player enter what has opened. A way out comes before them, and may fail.
    _isBehind = true;
    // A way out that began during the performance makes the refresh pointless. _isBehind stays
    // set.
    if (ClosingQuestMapAndBoard) co_return;
    // The end of the chapter is looked at only after fresh records have been applied.
    if (co_await UpdateState()) View().GoalAfterCloseMap();
}

bool QuestMapViewModel::QuestForceExit() {
    // Only what has just ended leads away, not what had been read before the map was opened.
    const QuestMapNodeController* const last = _update.Running() ? LastNode() : nullptr;
    return last && View().QuestForceExit(*last);
}

QuestMapNodeController* QuestMapViewModel::LastNode() const {
    const std::optional<int32_t> last =
        _information->TryGetLastClearedMasterQuestId(_model.MasterQuestGroupId);
    // No last clear, a negative id and a quest that is not on this map all lead to the start node.
    QuestMapNodeController* const place = last && *last >= 0 ? Layout().FindNodeController(*last) : nullptr;
    return place ? place : Layout().Map()->StartNodeController;
}

void QuestMapViewModel::InitPosition(int32_t masterQuestId) {
    // A negative id keeps a selection that already exists. A quest that is asked for but not found
    // here falls through to LastNode.
    QuestMapNodeController* place =
        masterQuestId < 0 ? _selectedNodeController : Layout().FindNodeController(masterQuestId);
    if (!place) place = LastNode();
    // With no place that can be moved to, selection and camera stay as they are.
    if (!place || !place->CanMove()) return;
    place->View->Select(false);
    _questMapCamera->LookAtPosition = place->ViewPosition();
    _questMapCamera->Reveal(place->ViewPosition());
}

bool QuestMapViewModel::ChangeSelectionNodeController(QuestMapNodeController* place) {
    QuestMapNodeController* const former = std::exchange(_selectedNodeController, place);
    // Comes before the comparison, so choosing the same place again still brings the button up to
    // date.
    _questStartButton->Attach(place);
    if (place == former) return false;
    if (former) former->View->ResetScale();
    if (place) Character().SetPlayerPosition(*place);
    // The test for null comes first, since a cleared selection goes this way as well.
    if (!place || place->IsEmpty() || place->IsGeneral()) {
        _questMapInformation->HideQuestInformation();
    } else {
        _questMapInformation->LoadQuestInformation(place->QuestId(), place->Model.LottedQuestID);
    }
    return true;
}

Routine<> QuestMapViewModel::Jump(int32_t masterQuestId) {
    co_await UIManagerUtility::DoFadeOut(FadeSeconds);
    // Listeners hear of the jump even if the quest turns out to be unknown.
    NotifyJumpQuestMap.Raise(masterQuestId);
    const QuestRow* const quest = QuestUtility::FindQuest(masterQuestId);
    if (quest && quest->QuestGroupId != _model.MasterQuestGroupId) {
        // This stops _departure and _update and gives up all nodes. The jump itself runs in
        // neither slot, so it goes on and can build the next map.
        View().Shutdown();
        // The view's Startup does its own fade in, so the one below must not follow.
        co_return co_await View().Startup(quest->QuestGroupId, masterQuestId, false);
    }
    // An unknown quest moves nothing; the screen only fades back in over the same map.
    if (quest) InitPosition(masterQuestId);
    co_await Seconds(FadeSeconds);
    co_await UIManagerUtility::DoFadeIn(FadeSeconds);
}

void QuestMapViewModel::OpenQuestInformation(int32_t masterQuestId, int32_t lottedQuestId, bool released) {
    const QuestMapNodeController* const place = Layout().FindNodeController(masterQuestId);
    // A quest that is not released and hides its name opens nothing here. One without a node on
    // this map goes through, as there is nothing to hide it.
    if (released || !place || !place->IsHideQuestName())
        View().OpenQuestInformation(masterQuestId, lottedQuestId, released);
}

void QuestMapViewModel::OnClickedClosedPlace(const QuestMapNodeController& place) {
    // A tap is dropped while an earlier one is still being dealt with.
    if (!_departure.Running()) _departure.Start(*this, TellOf(&place));
}

Routine<> QuestMapViewModel::TellOf(const QuestMapNodeController* closedPlace) {
    // The place is looked at only after this, since fresh records may have changed whether its
    // name is hidden.
    if (!co_await CatchUp()) co_return;
    // Of a secret only the way to it is told.
    if (closedPlace->IsHideQuestName()) co_return OpenReleaseCondition(closedPlace->QuestId());
    OpenQuestInformation(closedPlace->QuestId(), closedPlace->Model.LottedQuestID, false);
}

void QuestMapViewModel::RequestOpenMainMenu(int32_t masterQuestId) {
    using Kind = Data::QuestMapLayoutTable::GeneralNodeKind;
    // Places of any other kind, and ids without a node, open nothing.
    const QuestMapNodeController* const place = Layout().FindNodeController(masterQuestId);
    if (place && place->Model.GeneralNodeKind == Kind::Gacha) View().OpenGacha();
    if (place && place->Model.GeneralNodeKind == Kind::Shop) View().OpenShop();
}

Routine<> QuestMapViewModel::RequestOpenReleaseCondition(int32_t masterQuestId, bool forceOpenCondition) {
    const Busy busy;
    const auto condition =
        co_await Ask(_information->RequestQuestReleaseCondition, masterQuestId).Within(AnswerSeconds);
    if (!condition) co_return QuestUtility::NotifyRequestFailed();
    // A condition that is already met is shown only when the caller insists.
    if (forceOpenCondition || !condition->IsAchieved) View().OpenQuestReleaseCondition(*condition);
}

void QuestMapViewModel::OpenReleaseCondition(int32_t masterQuestId) {
    // Put together from the nodes of the open map, without a request, so it is only as fresh as
    // the last records applied.
    if (const QuestMapNodeController* place = Layout().FindNodeController(masterQuestId))
        View().OpenQuestReleaseCondition(place->GetQuestReleaseCondition(*Layout().Map()));
}

}
