/*
 * Prepares the tutorial scene and runs its first and last states. The controller's Prepare loads
 * shared resources and then starts the first state by hand; that state builds the world,
 * synchronizes the clock and creates the screens. Login then picks the next state from the
 * progress the server holds, which the states in between raise. The last state saves the job and
 * the final progress, drops the connection and logs in again during a story. Server updates go
 * through IsFulfilled, which turns a refusal or a missing answer into false, so that the caller
 * chooses the error path.
 */
#include "app/scenes/tutorial/TutorialScene.h"

#include "app/scenes/LoginError.h"
#include "app/scenes/SceneRoutines.h"
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/NowLoadingView.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/patch/PatchDownloadAgent.h"
#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundOptions.h"
#include "features/chat/engines/GodOfChat.h"
#include "features/story/SkitPlayer.h"
#include "foundation/ServiceRegistry.h"
#include "network/GameTime.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Waits.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/widgets/UIPreloadResources.h"
#include "world/ecs/contexts/TutorialContext.h"
#include "world/hud/drops/ExpDropView.h"
#include "world/hud/panel/MpBall.h"
#include "world/player/AwaitedAnswer.h"

// The way into the tutorial, and the way out of it.
namespace App::TutorialScene {

using namespace Foundation;
using namespace Tovanel::UI;
using Types::TutorialProgress;

namespace {

constexpr int32_t AssetErrorDialogId = 5000003;
// Real seconds.
constexpr double LoginTimeout = 30;

// Given up on only when no answer can come any more: it may have been done.
Routine<bool> IsFulfilled(Promise<> promise, const char* complaint) {
    // Attached before the wait, so that a refusal is logged with its reason and not just as a
    // failed update.
    promise.Then({}, [](std::exception_ptr reason) { Log::Error(Describe(reason)); });
    const bool hasSettled = co_await World::EndsInTime(promise, World::LinkPatience);
    // The flag in the complaint tells the two failures apart: true when the wait ended with the
    // promise unsettled, false when it was refused.
    if (!promise.IsFulfilled()) Log::Error(Format(complaint, !hasSettled));
    // The promise itself is asked, since a refused promise has settled in time too.
    co_return promise.IsFulfilled();
}

}

// Makes the tutorial's world and its screens, behind the loading screen.
class Startup final : public StateBehaviour {
  public:
    std::vector<Asset<SceneObject>> modelBuilders;
    Asset<World::TutorialContext> tutorialContext;
    Ref<Canvas> debugUICanvas;
    StateLink nextState;
    FIELDS(modelBuilders, tutorialContext, debugUICanvas, nextState);

    void OnEnter() override {
        // Entering the state only makes the models. The rest waits for Execute, which the
        // controller calls once the shared resources are loaded.
        for (const Asset<SceneObject>& builder : modelBuilders) Instantiate(*builder);
    }
    void Execute() { Start(OrErrorScene(Initialize())); }

  private:
    Routine<> Initialize() {
        LoadingScreenController& loading = Need(LoadingScreenController::Get());
        // Where the loading screen is up already, there is nothing to fade out; the fade-in below
        // then runs in both cases.
        if (!loading.IsShowing()) co_await UIManagerUtility::DoFadeOut(FadeDuration);
        co_await loading.Show(-1);
        co_await UIManagerUtility::DoFadeIn(FadeDuration);

        GameTime& time = Need(GameTime::Get(true));
        time.StartSynchronization(std::make_shared<::Network::GameServerClockSynchronizer>());
        const Ref context = Instantiate(tutorialContext);
        // Failure has to end this wait as well, because it has no time limit of its own.
        co_await Until([&] { return context->IsInitialized() || context->HasFailed(); });
        if (context->HasFailed()) co_return;
        if (!co_await World::HappensInTime([&time] { return time.IsReady(); }, LoginTimeout))
            co_return LoginErrorDialog::Show({});

        UIManager& screens = Need(UIManager::Get());
        for (const char* key : TutorialSceneController::UIList) co_await screens.CreateUIRootRoutine(key);
        debugUICanvas->SetCamera(screens.CurrentCamera());
        debugUICanvas->sortingOrder = screens.SortOrderBase(SortOrderLevel::Tutorial);
        // The next state may count on the world, the clock and the UI roots, since this is reached
        // only after all three.
        Follow(nextState);
    }
};

// Logs the character in, and goes on where its tutorial was left.
class Login final : public StateBehaviour {
  public:
    StateLink characterMakeState, checkFirstTutorialQuestStatusState, assetDownloadState,
        tutorialCompletedState;
    FIELDS(characterMakeState, checkFirstTutorialQuestStatusState, assetDownloadState,
           tutorialCompletedState);

    void OnEnter() override { Start(OrErrorScene(Run())); }

  private:
    Routine<> Run() {
        AccountAgent& account = AccountAgent::Get();
        // The failure comes back as a value and is not thrown, so a null pointer here means
        // success.
        if (const std::exception_ptr reason = co_await WaitForPromise(account.Login())) {
            Log::Error(Describe(reason));
            co_return LoginErrorDialog::Show(LoginError::Of(reason));
        }
        // The answer to the login and the character's data arrive separately. The flag is raised
        // by the provider's end-of-sync event, so the resolved promise alone does not mean that
        // the data is there.
        if (!co_await World::HappensInTime([&account] { return account.SyncedCharacterInfo(); },
                                           LoginTimeout))
            co_return LoginErrorDialog::Show({});
        co_await Data::SaveDataManager::Get().LoadAll();
        World::GodOfChat::Get().Connect();

        const TutorialProgress progress = account.CurrentTutorialProgress();
        // An unknown value would still compare as lower or higher below and slip into one of the
        // four states.
        if (!IsKnown(progress)) {
            Log::Error(Format("this tutorialProgress {0} not implement yet", progress));
            co_return LoginErrorDialog::Show({});
        }
        // Tested from the earliest step up, and a progress equal to a step counts that step as
        // done. A character at exactly ProcCharaMake fails the first test and goes to the check of
        // the first quest, not back to character creation.
        Follow(progress < TutorialProgress::ProcCharaMake      ? characterMakeState
               : progress < TutorialProgress::TutorialQuestV2  ? checkFirstTutorialQuestStatusState
               : progress < TutorialProgress::SkitDescPortCity ? assetDownloadState
                                                               : tutorialCompletedState);
    }
};

// Gives the character its first job and logs it in again, into the game proper, while the last story plays.
class TutorialCompleted final : public StateBehaviour {
  public:
    Ref<TutorialSceneController> tutorialSceneController;
    FIELDS(tutorialSceneController);

    // It outlives the scene.
    void OnEnter() override { Tasks::Start(OrErrorScene(Complete(tutorialSceneController))); }

  private:
    // Static, with the controller passed as a Ref: the scene can go during a wait, so the Ref is
    // tested again before the work goes on.
    static Routine<> Complete(Ref<TutorialSceneController> controller) {
        NowLoadingView::Show();
        co_await UIManagerUtility::DoFadeOut(FadeDuration);
        if (!controller) co_return;
        if (auto* context = ServiceRegistry::GetService<World::IContext>()) context->Dispose();

        // The order matters: the progress is raised only after the job is changed. If the job
        // fails, the progress stays below Completed and the step can be repeated.
        const bool isSaved =
            co_await UpdateToFirstJob() && co_await UpdateProgress(TutorialProgress::Completed);
        if (!controller) co_return;
        // The next login comes back to this state.
        if (!isSaved) co_return SceneDirector::MoveToErrorScene(SceneDirector::GeneralErrorDialogId);

        for (const char* key : TutorialSceneController::UIList) Need(UIManager::Get()).DestroyUIRoot(key);
        // From here on a failed load no longer leads to the tutorial's error dialog, which would
        // break into the story and the login behind it.
        controller->UnsubscribeEvents();
        // Has to come before ReleaseClient, which drops the connection on purpose and should not
        // be reported to the player as a lost one.
        Need(SceneDirector::Get()).IgnoreDisconnectMessageOneTime();
        ::Network::GameServer::Instance().ReleaseClient();

        SkitPlayer& skits = Need(SkitPlayer::Get());
        skits.Load(Parameter().PortTownIntroductionSkitId());
        co_await Need(LoadingScreenController::Get()).Show(-1);
        // The second condition alone could wait forever if the scene went away during the load.
        co_await Until([&] { return !controller || skits.IsSkitLoadEnd(); });
        if (!controller) co_return;
        // Not awaited, so that the login runs behind the story. It starts only once the story is
        // loaded.
        Tasks::Start(Relogin());
        co_await skits.Play();
        skits.Stop();
        // An arrival behind a story leaves the field silent.
        Tovanel::Sound::SetFieldVolume(1);
    }

    // May run again for a character whose job was changed but whose progress was not saved; the
    // agent then resolves without a request, as the job already matches.
    static Routine<bool> UpdateToFirstJob() {
        Log::Info("Request update job");
        const bool isChanged =
            co_await IsFulfilled(AccountAgent::Get().UpdateToFirstJob(), "Update Job error or timeout<{0}>");
        if (isChanged) Log::Info("update job Success");
        co_return isChanged;
    }

    static Routine<> Relogin() {
        Log::Info("Start relogin");
        const double began = Clock::RealTime();
        SceneDirector& director = Need(SceneDirector::Get());
        // Both are set before the move, so that the scene that comes next finds them.
        director.IsRelogin = director.IsTutorial = true;
        director.MoveToNextScene();
        // The title takes the flags back, whether it has got through or not.
        co_await Until([&director] { return !director.IsTutorial; });
        // Measures only: if Main is not active within 30 seconds, no time is logged and nothing
        // else happens.
        if (co_await World::HappensInTime([] { return ActiveScene()->Name() == "Main"; }, LoginTimeout))
            Log::Info(Format("再ログインに使われた時間 : {0}秒", Clock::RealTime() - began));
    }
};

// The handler is held by the asset system and not by this component, so it has to be taken off
// explicitly, by OnDisabled or earlier by the last state.
void TutorialSceneController::OnEnabled() {
    _handlesExceptions = true;
    AssetSystem::SetExceptionHandler([](AsyncOperationHandle<>, std::exception_ptr exception) {
        LogExceptions(exception, "Loading for the tutorial");
        // A download that fails is offered again.
        if (!Tovanel::Network::PatchDownloadAgent::Get().IsLoading())
            SceneDirector::MoveToErrorScene(AssetErrorDialogId);
    });
}

void TutorialSceneController::UnsubscribeEvents() {
    // The exchange makes a second call do nothing. OnDisabled follows the last state's own call,
    // and must not clear a handler that another scene has set by then.
    if (std::exchange(_handlesExceptions, false)) AssetSystem::SetExceptionHandler({});
}

void TutorialSceneController::OnStart() { Start(OrErrorScene(Prepare())); }

Routine<> TutorialSceneController::Prepare() {
    // Kept in a field, so that the handle outlives this routine and stays with the controller.
    _preloaded = UIPreloadResources::Initialize();
    co_await *_preloaded;
    World::MpBallDropView::CacheAnimationInfo();
    // The machine beside this starts in the same frame.
    co_await NextFrame();
    World::ExpDropView::CacheAnimationInfo();
    Need(Need(Need(Object().Get<StateMachine>()).StartState()).Get<Startup>()).Execute();
}

const Data::TutorialParameterTable& Parameter() { return *Data::Master().TutorialParameterTable; }

bool HasReached(TutorialProgress progress) {
    // Reaching includes the step itself, not just the ones after it.
    return AccountAgent::Get().CurrentTutorialProgress() >= progress;
}

Routine<> ShowSkit(int32_t masterSkitId) {
    if (masterSkitId <= 0) co_return;
    SkitPlayer& skits = Need(SkitPlayer::Get());
    skits.Load(masterSkitId);
    co_await skits.Play();
    skits.Stop();
}

// The agent raises its own copy of the progress before its promise resolves, so after a true
// result HasReached already answers for the new step.
Routine<bool> UpdateProgress(TutorialProgress progress) {
    Log::Info(Format("Request update tutorialProgress {0}", progress));
    const bool isUpdated = co_await IsFulfilled(AccountAgent::Get().UpdateTutorialProgress(progress),
                                                "Update tutorial error or timeout<{0}>");
    if (isUpdated) Log::Info(Format("TutorialProgress Updated. {0}", progress));
    co_return isUpdated;
}

COMPONENT(TutorialSceneController);
COMPONENT(Startup);
COMPONENT(Login);
COMPONENT(TutorialCompleted);

}
