/*
 * Fetches the player's job and weapons, builds the editor from them, and keeps the deck and stock
 * views in step with it. The editor exists only after Initialize has got both answers, and a job
 * change that comes sooner is held back for it. A save sends the deck and commits it only once
 * that has succeeded. Exit and quitting both try to save a changed, complete deck first, while
 * Back and main menu presses go to the current page's state.
 */
#include "features/equipment/deck/WeaponDeckEditController.h"

#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "features/equipment/deck/WeaponDeckState.h"
#include "ui/cards/sorting/ItemUpdateLog.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"

namespace Tovanel::UI {

using Events::SimpleNotificationEvent;
using World::JobInfo;

COMPONENT(WeaponDeckEditController);

namespace {

constexpr int32_t IncompleteDeckNotice = 40000000, NotSavedNotice = 40000005;
constexpr int32_t JobFailureDialog = 43000000;

// The busy mark lasts until the routine ends. A failed question leads to the error scene and gives
// null, so callers have to test the result and stop.
Routine<std::shared_ptr<JobInfo>> AwaitJob(Question<int64_t, std::shared_ptr<JobInfo>> question) {
    const Busy busy;
    if (const auto job = co_await std::move(question)) co_return *job;
    App::SceneDirector::MoveToErrorScene(JobFailureDialog);
    co_return nullptr;
}

}

void MoveToDeckErrorScene() {
    App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
}

void PageAnimations::Play(const std::string& state) const {
    for (const Ref<UIAnimation>& panel : Panels) panel->Play(state);
}

void PageAnimations::Reset(const std::string& state) const {
    Play(state);
    for (const Ref<UIAnimation>& panel : Panels) panel->Stop(true);
}

// A page without panels counts as finished, so it can't hold up a transition.
bool PageAnimations::IsFinished() const {
    return std::ranges::none_of(Panels, [](const Ref<UIAnimation>& panel) { return panel->IsPlaying(); });
}

void WeaponDeckEditController::OnStart() {
    Register(_jobs, _bag);
    // Listening starts before Initialize does, so that a job change during the fetch isn't missed.
    _jobs.Hear(&World::WeaponDeckEditWindowMediator::NotifyPlayerCurrentJobChanged,
               Bind<&WeaponDeckEditController::OnReceivePlayerCurrentJobChangedNotify>(this));
    _quitting = SaveBeforeQuitting(*this, Bind<&WeaponDeckEditController::SaveIfWhole>(this));
    Start(Initialize());
}

void WeaponDeckEditController::OnEnd() {
    _quitting.End();
    Unregister(_jobs, _bag);
}

Routine<> WeaponDeckEditController::Initialize() {
    // Both questions are put before either is awaited, so that the two waits can overlap.
    auto jobQuestion = Ask(_jobs->RequestPlayerCurrentJobInfo);
    auto bagQuestion = Ask(_bag->RequestPlayerWeaponBag);
    const auto job = co_await std::move(jobQuestion);
    const auto bag = co_await std::move(bagQuestion);
    if (!job) Log::Error("Failed to get player current JobInfo.");
    if (!bag) Log::Error("Failed to get Player Weapon Bag.");
    if (!job || !bag) {
        // _isInitialized stays false on this path, so the failure shows only through HasFailed.
        _hasFailed = true;
        co_return MoveToDeckErrorScene();
    }
    auto updateWeaponIds = ItemUpdateLog::GetUpdateSet(
        "ItemLog.WeaponDeckEdit",
        ItemUpdateLog::EntriesOf(*bag, &World::WeaponInfo::MasterWeaponId, &World::WeaponInfo::Level));
    // A full bag is too much for one frame.
    co_await NextFrame();
    // A job that was announced during the fetch is taken over the one in the answer. From here on,
    // job changes go straight to the editor.
    _editor.emplace(_newerJob ? _newerJob : *job, *bag, std::move(updateWeaponIds));
    co_await NextFrame();
    ShowDeck(false);
    co_await NextFrame();
    _weaponStockView->ApplyStockModel(_editor->StockModel());
    // Set only after both views have been filled.
    _isInitialized = true;
}

void WeaponDeckEditController::OnReceivePlayerCurrentJobChangedNotify(
    const std::shared_ptr<JobInfo>& currentJob) {
    // There is no editor to change yet, so the job waits for Initialize. If several arrive, the
    // last one counts.
    if (!_editor) {
        _newerJob = currentJob;
        return;
    }
    _editor->ChangeJob(currentJob);
    ShowModels();
}

void WeaponDeckEditController::ShowDeck(bool playAnimation) {
    _weaponDeckView->ApplyDeckModel(_editor->EditDeckModel(), playAnimation);
    _jobInfoView->Setup(EditDeckModel().CurrentJobId(), EditDeckModel().JobInfo()->Level);
}

void WeaponDeckEditController::ShowModels() {
    ShowDeck(true);
    _weaponStockView->ApplyStockModel(_editor->StockModel());
}

void WeaponDeckEditController::CheckForEquippable(const DeckCard* target) {
    Editor().CheckForEquippable(target);
    _weaponStockView->SetupCardList(false);
}

Routine<std::optional<World::RecommendDeckError>> WeaponDeckEditController::RequestRecommendDeck(
    bool isChangeMainWeapon) {
    const Busy busy;
    const DeckCard& main = *EditDeckModel().MainWeapon();
    // An empty main slot has no weapon to keep, so it may be filled whatever the caller asked: the
    // request then carries the id -1 and true.
    const auto deck = co_await Ask(_jobs->RequestPlayerRecommendDeckInfo, EditDeckModel().CurrentJobId(),
                                   main.MasterWeaponId(), isChangeMainWeapon || main.IsEmpty());
    // On an error, the edited deck and the views stay as they were.
    if (!deck) co_return deck.Error();
    _editor->ApplyRecommendDeck(*deck);
    ShowModels();
    co_return std::nullopt;
}

Routine<std::shared_ptr<JobInfo>> WeaponDeckEditController::RequestCurrentJobInfo() {
    return AwaitJob(Ask(_jobs->RequestPlayerCurrentJobInfo));
}

Routine<std::shared_ptr<JobInfo>> WeaponDeckEditController::RequestJobInfo(int32_t masterJobId) {
    return AwaitJob(Ask(_jobs->RequestPlayerJobInfo, masterJobId));
}

bool WeaponDeckEditController::ValidateOrTell() {
    if (EditDeckModel().Validate()) return true;
    SimpleNotificationEvent::Post(IncompleteDeckNotice);
    return false;
}

Routine<bool> WeaponDeckEditController::Save() {
    const Busy busy;
    // Held by its own pointer across the wait, so that Commit reaches the very model that was
    // sent.
    const std::shared_ptr<WeaponDeckModel> deck = Editor().EditDeckModel();
    if (!co_await Ask(_jobs->RequestPlayerUpdateWeaponDeck, deck->ToWeaponDeckInfo())) co_return false;
    // Only after a yes, so that a failed save doesn't make the deck count as saved.
    deck->Commit();
    Log::Info("Weapon deck is Updated.");
    co_return true;
}

Routine<bool> WeaponDeckEditController::SaveOrTell() {
    if (co_await Save()) co_return true;
    Log::Error("The weapon deck was not saved.");
    SimpleNotificationEvent::Post(NotSavedNotice);
    co_return false;
}

Routine<bool> WeaponDeckEditController::RequestUpdateWeaponDeck() {
    // An unchanged deck gives true without a request. A changed one with an empty slot gives false
    // after the notice, and nothing is sent.
    co_return !EditDeckModel().IsDirty() || (ValidateOrTell() && co_await SaveOrTell());
}

Routine<> WeaponDeckEditController::SaveIfWhole() {
    // Quitting can come before the editor exists, so that is tested first. Unlike
    // RequestUpdateWeaponDeck, this says nothing to the player about an incomplete deck.
    if (_editor && EditDeckModel().IsDirty() && EditDeckModel().Validate()) co_await SaveOrTell();
}

void WeaponDeckEditController::TransitionToExit(const std::string& transitionTo) {
    // A further press while the save before closing still runs is ignored.
    if (_exit.Running()) return;
    // The test for the editor has to come first, as asking for the deck without one would throw.
    if (!_editor || !EditDeckModel().IsDirty()) return CloseWindow(transitionTo);
    if (ValidateOrTell()) _exit.Start(*this, CloseAfter(SaveOrTell(), transitionTo));
}

void WeaponDeckEditController::OnClickBackButton() {
    // Where the current node has no WeaponDeckState, Back does nothing, while the main menu button
    // still leads out through TransitionToExit.
    if (auto* state = GetCurrentNodeUIBehaviour<WeaponDeckState>()) state->OnClickBackButton();
}

void WeaponDeckEditController::OnClickMainMenuButton() {
    auto* const state = GetCurrentNodeUIBehaviour<WeaponDeckState>();
    if (state) {
        state->OnClickMainMenuButton();
    } else {
        TransitionToExit(MainMenuExit);
    }
}

}
