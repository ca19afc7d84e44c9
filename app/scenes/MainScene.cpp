/*
 * Takes the main scene from preloading to a logged-in character, through the states of one
 * machine. MainSceneController preloads what the screens need and then sends the machine on from
 * Startup. Game creates the world context, waits for the game clock, builds the screens and logs
 * in. A login that fails leaves its reason in the controller before the state changes, because
 * LoginFailed reads it from there. Game cleans up both on entering and on leaving, so it can be
 * entered again.
 */
#include "app/scenes/LoginError.h"
#include "app/scenes/SceneRoutines.h"
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "assets/operations/OwnedHandle.h"
#include "data/savedata/SaveDataManager.h"
#include "features/account/RestorePurchases.h"
#include "features/chat/engines/GodOfChat.h"
#include "network/GameTime.h"
#include "network/SystemEvents.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/states/StateMachine.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/widgets/UIPreloadResources.h"
#include "world/ecs/contexts/GameContext.h"
#include "world/hud/drops/ExpDropView.h"
#include "world/hud/drops/TreasureDropView.h"
#include "world/hud/panel/MpBall.h"

// Where the game is played: the world, the screens of the field, and the character's login.
namespace App::MainScene {

using namespace Foundation;
using namespace Platform;
using namespace Tovanel::UI;

// Game creates these roots one after the other in this order, and CleanUp destroys them by the
// same list, so a key added here is handled in both places.
constexpr const char* UIList[] = {"FieldUI",
                                  "GeneralInformationWindow",
                                  "CommunicationInputBar",
                                  "ContentsUI",
                                  "OverlayUI",
                                  "BattleNotification",
                                  "SimpleNotification",
                                  "FieldQuestUI",
                                  "TalkToasterUI",
                                  "TelopUI"};
constexpr double LoginTimeout = 30;  // game seconds, until the first teleport begins
constexpr float FadeDuration = 0.25f;

// Makes what builds the models of cards and quest targets.
class Startup final : public StateBehaviour {
  public:
    std::vector<Asset<SceneObject>> modelBuilders;
    StateLink gameState;
    FIELDS(modelBuilders, gameState);

    void OnEnter() override {
        for (const Asset<SceneObject>& builder : modelBuilders) Instantiate(*builder);
    }
    // Called by the controller and not by OnEnter, so the machine stays in this state until the
    // preloading is done.
    void Execute() { Follow(gameState); }
};

// Sits on the same object as the state machine, which is how the states find it through
// ControllerOf.
class MainSceneController final : public Component {
  public:
    // Set by Game::Fail before it follows the link, and read when LoginFailed is entered. A
    // timeout writes nothing here, so the dialog then shows what is already held, at first code 0.
    LoginError loginError;

    void OnStart() override { Start(OrErrorScene(Prepare())); }

  private:
    Routine<> Prepare() {
        // Kept in a field and not in a local, so that the handle outlives this routine and stays
        // with the controller.
        _preloaded = UIPreloadResources::Initialize();
        World::MpBallDropView::CacheAnimationInfo();
        World::ExpDropView::CacheAnimationInfo();
        World::TreasureDropView::CacheAnimationInfo();
        // The machine beside this starts in the same frame.
        co_await NextFrame();
        co_await *_preloaded;
        // The machine's start state must carry a Startup.
        Need(Need(Need(Object().Get<StateMachine>()).StartState()).Get<Startup>()).Execute();
    }

    OwnedHandle<> _preloaded;
};

MainSceneController& ControllerOf(const StateBehaviour& state) {
    return Need(state.Machine().Object().Get<MainSceneController>());
}

class Game final : public StateBehaviour {
  public:
    Asset<World::GameContext> gameContext;
    StateLink loginFailedState;
    FIELDS(gameContext, loginFailedState);

    void OnEnter() override {
        if (!AccountAgent::Get().IsContainsCharacters())
            return Fail({int64_t(AccountAgent::ClientErrorCode::DontContainCharacterId), ""});
        // Clears what an earlier stay in this state may have left, before new routines and objects
        // take its place.
        CleanUp();
        // Must be under way before Initialize waits for the clock to be ready; without
        // synchronization that wait would run into the timeout.
        Need(GameTime::Get(true))
            .StartSynchronization(std::make_shared<::Network::GameServerClockSynchronizer>());
        _initialization.Start(*this, OrErrorScene(Initialize()));
    }

    void OnLeave() override { CleanUp(); }

  private:
    Routine<> Initialize() {
        _context = Instantiate(gameContext);
        // Waits for either outcome, since a context that has failed might never count as
        // initialized.
        co_await Until([this] { return _context->IsInitialized() || _context->HasFailed(); });
        if (_context->HasFailed()) co_return;
        // A clock that never answers is a login that never comes.
        _timeout.Start(*this, FailInTime());
        co_await Until([] { return Need(GameTime::Get(false)).IsReady(); });
        for (const char* key : UIList) co_await Need(UIManager::Get()).CreateUIRootRoutine(key);
        // The loading screen is up before the fade in, so the fade uncovers that screen and not a
        // world still being set up.
        co_await Need(LoadingScreenController::Get()).Show(-1);
        co_await UIManagerUtility::DoFadeIn(FadeDuration);

        // Subscribed before the login is sent, so that the teleport it brings can't be missed.
        _arrival = SystemEvents::Get().OnBeginTeleport.Add(Bind<&Game::StopWaitingForArrival>(this));
        // The login gets a full LoginTimeout of its own, however much of the first one the clock
        // and the screens have used.
        _timeout.Start(*this, FailInTime());
        // The routine doesn't wait for this promise. Success shows in SyncedCharacterInfo below,
        // and a rejection goes to Fail with its reason.
        AccountAgent::Get().Login().Then(
            {}, WhileAlive(*this, [this](std::exception_ptr reason) { Fail(LoginError::Of(reason)); }));
        // Has no limit of its own: if the timeout leads to another state, OnLeave stops this
        // routine through CleanUp.
        co_await Until([] { return AccountAgent::Get().SyncedCharacterInfo(); });
        co_await Data::SaveDataManager::Get().LoadAll();
        World::GodOfChat::Get().Connect();
        co_await RestorePurchases();
    }

    Routine<> FailInTime() {
        co_await Seconds(LoginTimeout);
        Follow(loginFailedState);
    }

    void Fail(LoginError error) {
        ControllerOf(*this).loginError = std::move(error);
        Follow(loginFailedState);
    }

    // Runs when the first teleport begins, and from CleanUp. It ends its own subscription, so
    // later teleports don't come here.
    void StopWaitingForArrival() {
        _timeout.Stop();
        _arrival.End();
    }

    // May run before anything has been made, so the context and the UI manager are tested first.
    // The initialization is stopped before the roots are destroyed; it could otherwise go on
    // creating new ones.
    void CleanUp() {
        _initialization.Stop();
        StopWaitingForArrival();
        if (_context) Destroy(&_context->Object());
        if (UIManager* manager = UIManager::Get()) {
            for (const char* key : UIList) manager->DestroyUIRoot(key);
        }
    }

    Ref<World::GameContext> _context;
    RoutineSlot _initialization, _timeout;
    Subscription _arrival;
};

class LoginFailed final : public StateBehaviour {
  public:
    void OnEnter() override {
        Log::Error("ログイン失敗しました");
        LoginErrorDialog::Show(ControllerOf(*this).loginError);
    }
};

COMPONENT(MainSceneController);
COMPONENT(Startup);
COMPONENT(Game);
COMPONENT(LoginFailed);

}
