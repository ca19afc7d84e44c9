/*
 * Takes the player from character creation through two quests, the download of the remaining
 * content and the stories. The states share no data directly: they are joined by the progress that
 * AccountAgent holds, which decides on entry what can be skipped, and by the black cover that one
 * state may put on and a later one take off. The three states around the quests also talk to the
 * engine through a receiver that is released when they are left. A step that fails mostly leads to
 * the error scene and follows no link, so the next login resumes from the saved progress.
 */
#include "app/scenes/SceneRoutines.h"
#include "app/scenes/tutorial/TutorialScene.h"
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/NowLoadingView.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "app/session/Town.h"
#include "data/events/DialogEvents.h"
#include "data/patch/PatchDownloadAgent.h"
#include "features/tutorial/BackgroundDownloadProgressView.h"
#include "features/tutorial/character/CharacterCreateController.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/FadeView.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/TutorialProgressMediator.h"

// What a new player goes through, in this order.
namespace App::TutorialScene {

namespace {

using namespace Tovanel::UI;
using Tovanel::Events::CommonButton, Tovanel::Events::DialogEvent, Tovanel::Network::PatchDownloadAgent;
using Types::TutorialProgress, World::TutorialProgressMediator;

constexpr int32_t CharacterErrorDialogId = 1000000, DisconnectedDialogId = 804000000;
constexpr int32_t DownloadFailedDialogId = 5000002;
// Real seconds: an area may have to load.
constexpr double TravelTimeout = 60;

// Asks for the error scene but does not end the caller, which has to return by itself.
void Fail() { SceneDirector::MoveToErrorScene(SceneDirector::GeneralErrorDialogId); }

class CreateCharacter final : public StateBehaviour {
  public:
    StateLink nextState;
    FIELDS(nextState);

    void OnEnter() override { Start(OrErrorScene(Run())); }

  private:
    static constexpr const char* CHARACTER_CREATE_UI_KEY = "CharacterCreateUI";

    Routine<> Run() {
        // The screen has a routine of its own so that it is destroyed, behind the finished fade,
        // before the progress is sent.
        co_await ShowScreen();
        // Lives to the end of the routine and so spans the request below.
        const BusyIfSlow slow;
        if (co_await UpdateProgress(TutorialProgress::ProcCharaMake)) co_return Follow(nextState);
        Log::Error("キャラ作成に失敗しました");
        SceneDirector::MoveToErrorScene(CharacterErrorDialogId);
    }

    static Routine<> ShowScreen() {
        // Runs when the routine ends, by an exception too. The manager is looked up again at that
        // point, since it may be gone while the scene is torn down.
        const GiveBack screen([] {
            if (UIManager* screens = UIManager::Get()) screens->DestroyUIRoot(CHARACTER_CREATE_UI_KEY);
        });
        const UIRoot& root =
            Need(co_await Need(UIManager::Get()).CreateUIRootRoutine(CHARACTER_CREATE_UI_KEY));
        Reply<> closed;
        Need(root.FindUIBehaviour<CharacterCreateController>()).SetCloseHandler(closed.Callback());
        // No time limit here: the player may take as long as he likes over the character.
        co_await closed;
        co_await UIManagerUtility::DoFadeOut(FadeDuration);
    }
};

// A state that speaks with the engine that leads the player, and covers the ways between town and field.
class ProgressReceiver : public StateBehaviour {
  public:
    Ref<SceneObject> blackUI;
    FIELDS(blackUI);

    // Counterpart to the registration that the derived states make on entry. A derived state that
    // overrides this has to call it.
    void OnLeave() override { _engine.Unregister(); }

  protected:
    // With the cover on, so that the town is not seen before its time.
    Routine<bool> AcceptFirstQuest() {
        blackUI->SetActive(true);
        // On false the error scene has already been asked for by Arrives, so nothing more is done
        // here or in the callers.
        if (!co_await Arrives(&IsInTown)) co_return false;
        // Holds until this routine returns, which spans the request.
        const TouchBlock block(TravelTimeout);
        if (!co_await Ask(_engine->RequestAcceptFirstTutorialQuest)) {
            Fail();
            co_return false;
        }
        // Started and not awaited: true means that the quest was accepted, not that the field is
        // reached. The cover is still on when the caller goes on.
        Start(UncoverInTheField());
        co_return true;
    }

    // Nobody can do anything under the cover: a way that takes too long ends in the error scene.
    static Routine<bool> Arrives(Delegate<bool()> there) {
        const bool isThere = co_await World::HappensInTime(std::move(there), TravelTimeout);
        if (!isThere) Fail();
        co_return isThere;
    }

    // Both conditions guard against accepting the quest twice: its map step must still be open,
    // and the engine must answer that no quest is in progress.
    bool AwaitsFirstQuest() const {
        return !HasReached(TutorialProgress::TutorialQuestMapV2) &&
               _engine->RequestCheckInprogressQuest() == false;
    }

    World::Receiver<TutorialProgressMediator> _engine;

  private:
    Routine<> UncoverInTheField() {
        // Not being in town proves nothing while no area is known, as between two areas, so the
        // area is asked for first.
        if (co_await Arrives([] { return AccountAgent::HasAreaInfo() && !IsInTown(); }))
            blackUI->SetActive(false);
    }
};

class CheckFirstTutorialQuestStatus final : public ProgressReceiver {
  public:
    StateLink tutorialState;
    FIELDS_AFTER(ProgressReceiver, tutorialState);

    void OnEnter() override { Start(OrErrorScene(Run())); }

  private:
    Routine<> Run() {
        // AwaitsFirstQuest puts a question to the engine, so the registration has to be complete
        // first.
        co_await _engine.Registered();
        // A player who comes back with the quest under way or behind him skips both the story and
        // the request.
        if (!AwaitsFirstQuest()) co_return Follow(tutorialState);
        blackUI->SetActive(true);
        if (!HasReached(TutorialProgress::SkitDescTheWorldV2)) {
            // Saved while the story plays, so the player does not wait for the answer. A refusal
            // leads to the error scene even in the middle of the story.
            Start(CountStoryAsTold());
            co_await ShowSkit(Parameter().WorldIntroductionSkitId());
        }
        if (co_await AcceptFirstQuest()) Follow(tutorialState);
    }

    static Routine<> CountStoryAsTold() {
        if (!co_await UpdateProgress(TutorialProgress::SkitDescTheWorldV2)) Fail();
    }
};

// Lasts while the two quests are played.
class TutorialStage final : public ProgressReceiver {
  public:
    StateLink nextState;
    FIELDS_AFTER(ProgressReceiver, nextState);

    void OnEnter() override { Start(OrErrorScene(Run())); }

  private:
    Routine<> Run() {
        _engine.Register();
        _engine.Hear(&TutorialProgressMediator::NotifyTutorialQuestFailed,
                     Bind<&TutorialStage::OnReceiveTutorialQuestFailedNotify>(this));
        // Looks at the state of things in every frame. A player who fails the first quest and is
        // put back in town meets all the conditions, so the cover goes on and the quest is
        // accepted anew; during the quest the engine's answer keeps the branch closed.
        while (!HasReached(TutorialProgress::TutorialQuestV2)) {
            // Not only when the failure is told: that may have been during the login.
            if (IsInTown() && AwaitsFirstQuest() && !co_await AcceptFirstQuest()) co_return;
            co_await NextFrame();
        }
        // Stays on across the change of state; AssetDownload removes it once the town is ready.
        blackUI->SetActive(true);
        Follow(nextState);
    }

    // Only puts the cover on early, so that the return to town is not seen. Accepting the quest
    // again is left to the loop in Run. Other quests, and a first quest whose map step is done,
    // are ignored.
    void OnReceiveTutorialQuestFailedNotify(int32_t masterQuestId) {
        if (masterQuestId == Parameter().TutorialStage1MasterQuestId() &&
            !HasReached(TutorialProgress::TutorialQuestMapV2))
            blackUI->SetActive(true);
    }
};

// Fetches the rest of the game while the player learns about the camera and the chat.
class AssetDownload final : public ProgressReceiver {
    using Self = AssetDownload;

  public:
    StateLink nextState;
    FIELDS_AFTER(ProgressReceiver, nextState);

    void OnEnter() override {
        // Registered before Show starts, so that the engine can be asked and its notice heard from
        // the beginning.
        _engine.Register();
        _engine.Hear(&TutorialProgressMediator::NotifyCameraTutorialCompleted,
                     Bind<&Self::OnReceiveCameraTutorialQuestCompletedNotify>(this));
        Start(OrErrorScene(Show()));
    }

  private:
    static constexpr double CameraTutorialTimeout = 60;  // real seconds
    static constexpr float LeavingDuration = 2;

    Routine<> Show() {
        UIManager& screens = Need(UIManager::Get());
        co_await Seconds(1);
        screens.DestroyUIRoot("BattleUI");
        // Being in town is not enough: the loading screen has to be gone as well, or the cover
        // would come off beneath it.
        if (!co_await Arrives([] { return IsInTown() && !Need(LoadingScreenController::Get()).IsShowing(); }))
            co_return;
        blackUI->SetActive(false);
        _downloadProgressView = screens.GetUIBehaviour<BackgroundDownloadProgressView>("TutorialUI");
        _downloadProgressView->OnClickedStartGame += Bind<&Self::OnClickedStartGame>(this);
        co_await UIManagerUtility::DoFadeIn(0);
        NowLoadingView::Hide();

        PatchDownloadAgent& patch = PatchDownloadAgent::Get();
        // Attached before the download is offered, so that an early failure is not missed. It
        // stays attached, so a second failure asks again too.
        patch.OnDownloadCompleted += WhileAlive(*this, [this](bool hasSucceeded) {
            if (!hasSucceeded) Start(OrErrorScene(AskAgain()));
        });
        // A download that is already running needs no consent. After a refusal the scene is being
        // left, so the lesson must not start.
        if (!patch.IsLoading() && !co_await AskForDownload()) co_return;

        if (!HasReached(TutorialProgress::TutorialCommunication)) {
            _engine->RequestStartAssetDownloadTutorial();
            // A fallback for a lesson that is not finished: the full wait of 60 real seconds
            // passes in any case, while the completion notice switches the view sooner. The switch
            // can therefore come twice.
            co_await RealSeconds(CameraTutorialTimeout);
        }
        // Tested because the view may have been destroyed during the long wait.
        if (_downloadProgressView) _downloadProgressView->SwitchToFullView();
    }

    // Who declines is led back to the title, and asked again at his next login.
    Routine<bool> AskForDownload() {
        PatchDownloadAgent& patch = PatchDownloadAgent::Get();
        co_await patch.GetDownloadSizeAsync();
        // The callback writes to this local by reference, which holds because the dialog is
        // awaited before it is read.
        bool isDeclined = false;
        const auto load = [&patch] { patch.StartLoadAsset(); };
        // Also where all has come by other ways meanwhile: the end of this download is what leads on.
        co_await patch.ShowBackgroundDownloadConfirmDialog(load, [&isDeclined] { isDeclined = true; }, load);
        if (!isDeclined) co_return true;
        SceneDirector& director = Need(SceneDirector::Get());
        director.IgnoreDisconnectMessageOneTime();
        director.MoveToNextScene();
        co_return false;
    }

    // The result can be dropped: on a refusal AskForDownload has already started the way back to
    // the title.
    Routine<> AskAgain() {
        co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = DownloadFailedDialogId,
                                         .MasterButtonIds = {CommonButton::Ok},
                                         .DefaultButton = CommonButton::Ok});
        co_await AskForDownload();
    }

    void OnReceiveCameraTutorialQuestCompletedNotify() {
        // Where this is lost, the lesson is only given again.
        AccountAgent::Get().UpdateTutorialProgress(TutorialProgress::TutorialCommunication);
        _downloadProgressView->SwitchToFullView();
    }

    void OnClickedStartGame() {
        _engine->NotifyGameStartButtonClick();
        Start(Leave());
    }

    Routine<> Leave() {
        NowLoadingView::Show();
        co_await UIManagerUtility::DoFadeOut(LeavingDuration);
        Follow(nextState);
    }

    // Null until Show has found the view, after the arrival in town.
    Ref<BackgroundDownloadProgressView> _downloadProgressView;
};

class PlaySkit final : public StateBehaviour {
  public:
    // The tutorial parameter that names it.
    std::string skitParameterName;
    // Unstarted: the progress stays as it is.
    TutorialProgress completedProgress = TutorialProgress::Unstarted;
    StateLink nextState;
    FIELDS(skitParameterName, completedProgress, nextState);

    void OnEnter() override { Start(OrErrorScene(Run())); }

  private:
    Routine<> Run() {
        // An id of 0 or less plays nothing, and the state goes straight on to the progress.
        co_await ShowSkit(Parameter().GetId(skitParameterName));
        const BusyIfSlow slow;
        // The story counts as told only after it has ended, so leaving in the middle of it means
        // seeing it again.
        if (completedProgress != TutorialProgress::Unstarted && !co_await UpdateProgress(completedProgress))
            co_return SceneDirector::MoveToErrorScene(DisconnectedDialogId);
        Follow(nextState);
    }
};

COMPONENT(CreateCharacter);
COMPONENT(CheckFirstTutorialQuestStatus);
COMPONENT(TutorialStage);
COMPONENT(AssetDownload);
COMPONENT(PlaySkit);

}

}
