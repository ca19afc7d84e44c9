/*
 * Loads a story stage by its master id, plays it and waits for its end. Load checks the table row
 * and starts LoadStage, which leaves its outcome in _skitDataLoadResult. Play waits for that,
 * turns on camera, touches, blur and sound ducking, and hands the scene to the NarrativeManager.
 * Stop takes all this back and raises _round, by which a Play that is still waiting learns that
 * its skit is gone.
 */
#include "features/story/SkitPlayer.h"

#include "app/session/SkitStatus.h"
#include "assets/AssetSystem.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/sound/SoundDucker.h"
#include "features/story/NarrativeManager.h"
#include "features/story/SkitView.h"
#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/overlays/TouchBlock.h"

namespace Tovanel::UI {

COMPONENT(SkitPlayer);

namespace {

bool IsSceneRunning() {
    const NarrativeManager* const manager = NarrativeManager::Get();
    // A scene paused for a tap isn't over, so Play must go on waiting for it.
    return manager && (manager->IsPlaying() || manager->IsPaused());
}

}

void SkitPlayer::OnCreated() {
    SingletonComponent::OnCreated();
    App::SkitStatus::RequestIsPlaying = Bind<&SkitPlayer::IsPlaying>(this);
}

bool SkitPlayer::IsPlaying() const { return _isLoading || IsSceneRunning(); }

bool SkitPlayer::Load(int32_t masterSkitId) {
    // Clears away the skit before it, and ends a Play still waiting for that one.
    Stop();
    _skitView->InitializeIfNeeded();
    _isLoading = true;

    const auto* const data = Data::MasterDataTable::Get();
    const auto* const row = data ? data->NarrativeTable->Find(masterSkitId) : nullptr;
    if (!row || row->TimelineAssetPath.empty() || row->StageTemplatePath.empty()) {
        Log::Error(Format("スキットデータ<{0}>が見つかりません。skitTableを確認してください{1}",
                          Data::MasterIdUtility::MasterIdToString(masterSkitId), row ? "" : "。"));
        // _isLoading stays true after a failure as well, until Play or Stop resets it.
        _skitDataLoadResult = false;
        return false;
    }
    _blocker->SetActive(true);
    _skitTemplateHandler = Foundation::AssetSystem::LoadAssetAsync<SceneObject>(row->StageTemplatePath);
    _loading.Start(*this, LoadStage());
    return true;
}

Routine<> SkitPlayer::LoadStage() {
    co_await *_skitTemplateHandler;
    _blocker->SetActive(false);
    // This stands if the stage throws.
    _skitDataLoadResult = false;
    if (_skitTemplateHandler.HasSucceeded()) _skitDataLoadResult = SetUpStage();
    // A stage that can't be used gives up its asset here; a good one keeps it until Stop.
    if (!*_skitDataLoadResult) _skitTemplateHandler.Release();
}

bool SkitPlayer::SetUpStage() {
    SceneObject* const instance = Instantiate(_skitTemplateHandler->Result());
    CoNarrative* const stage = instance->Get<CoNarrative>();
    if (!stage) {
        Log::Error(instance->Name() + " has no CoNarrative");
        Destroy(instance);
        return false;
    }
    _skitView->SetupView(*stage, Bind<&SkitPlayer::Advance>(this), Bind<&SkitPlayer::Skip>(this));
    return true;
}

Routine<> SkitPlayer::Play(Delegate<void()> onPlayed) {
    const int32_t round = _round;
    // Stands before the guard, whose closing call still reads it.
    bool hasEnded = false;
    // Whoever gives up waiting would leave the stage over the whole screen.
    const GiveBack end([self = Ref(this), round, &hasEnded] {
        // A Load or Stop since then has raised the number, and what is on the screen now isn't
        // this play's to clear.
        if (!self || self->_round != round) return;
        self->_isLoading = false;
        // Only for a play broken off halfway. After a normal end the stage stays up until the
        // caller's Stop.
        if (!hasEnded) self->Stop();
    });

    if (_loading.Running()) {
        const TouchBlock block;
        co_await Until([&] { return _round != round || !_loading.Running(); });
    }
    // Without any Load the result is empty, which doesn't equal true either, so nothing is played.
    if (_round == round && _skitDataLoadResult == true) {
        _narrativeCamera->SetEnabled(true);
        _skitView->SetTouchable(true);
        // Remembered, so that Stop hides a blur that was shown even if EnableBlurBg has changed
        // meanwhile.
        _isBlurred = EnableBlurBg;
        if (_isBlurred) _skitView->ShowBlurBg();
        _soundDucker->StartDucking();
        Need(NarrativeManager::Get()).Play(Need(_skitView->GetNarrative()));
        onPlayed();
        co_await Until([&] { return _round != round || !IsSceneRunning(); });
        // The next touches were meant for the story that has just ended.
        Start(BlockUntilHandsRest());
    }
    hasEnded = true;
}

void SkitPlayer::Stop() {
    // From here on, waiting plays see a foreign round and leave the rest alone.
    ++_round;
    _isLoading = false;
    _loading.Stop();
    _blocker->SetActive(false);
    // Reads the scene from the view, so it has to come before ReleaseView.
    Skip();
    _soundDucker->StopDucking();
    if (std::exchange(_isBlurred, false)) _skitView->HideBlurBg();
    _skitDataLoadResult.reset();
    _skitView->ReleaseView();
    _skitTemplateHandler.Release();
    _skitView->SetTouchable(false);
    _narrativeCamera->SetEnabled(false);
}

// A tap writes the line to its end first, and only the next one leads on.
void SkitPlayer::Advance() {
    Narrative* const narrative = _skitView->GetNarrative();
    NarrativeManager& manager = Need(NarrativeManager::Get());
    if (manager.IsTyping()) {
        manager.SkipText();
    } else if (narrative) {
        // Resume ignores a scene that isn't paused, so a tap has no effect while it plays on with
        // nothing being typed.
        manager.Resume(*narrative);
    }
}

void SkitPlayer::Skip() {
    NarrativeManager* const manager = NarrativeManager::Get();
    // Stopping the scene is enough to end Play's wait, as none is running then. The view and the
    // camera stay until Stop.
    if (Narrative* narrative = _skitView->GetNarrative(); narrative && manager) manager->Stop(*narrative);
}

}
