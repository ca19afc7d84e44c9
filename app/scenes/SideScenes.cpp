/*
 * Runs the short scenes between the larger ones, each a component whose OnStart begins one routine
 * that does its job and then asks the scene director for the next scene. The clean-up scene has
 * the strictest order: it ends the session, clears the services, waits for the connection to be
 * gone, and only then lets disconnect messages count again. The director's IsRelogin flag decides
 * how much the clean-up and logo scenes do. The black cover at the end has no routine and follows
 * its own enabling and disabling.
 */
#include "app/scenes/SceneRoutines.h"
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/NowLoadingView.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/ReviewGuidance.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "data/sound/SoundManager.h"
#include "features/story/SkitPlayer.h"
#include "foundation/ServiceRegistry.h"
#include "network/BuildInformation.h"
#include "network/GameTime.h"
#include "network/SystemEvents.h"
#include "network/http/WebApi.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Apps.h"
#include "platform/system/Bundle.h"
#include "platform/system/Resources.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "world/ecs/contexts/IContext.h"

// The scenes that do one job and go on.
namespace App {

using namespace Foundation;
using namespace Network;
using namespace Platform;
using namespace Tovanel::UI;

namespace {

constexpr float FadeDuration = 0.5f;

SceneDirector& Director() { return Need(SceneDirector::Get()); }

// Sends the player to the store's page for the new version.
class ApplicationVersionUpSceneController final : public Component {
  public:
    void OnStart() override { Start(Run()); }

  private:
    // The routine doesn't wait for the player to come back: once the store has been opened, it
    // fades out and moves on.
    Routine<> Run() {
        co_await UIManagerUtility::DoFadeIn(FadeDuration);
        Log::Info("JumpToStore");
        Apps::Open(BuildInformation::Load().StoreUrl);
        co_await UIManagerUtility::DoFadeOut(FadeDuration);
        Director().MoveToNextScene();
    }
};

// Throws away all content that was loaded, and begins with what came with the game.
class RebootSceneController final : public Component {
  public:
    void OnStart() override { Start(Run()); }

  private:
    // Old content goes in steps: the asset system lets go first, then unused resources are
    // unloaded, then the bundles are closed. Only after that is the asset system set up again,
    // with the built-in content alone.
    Routine<> Run() {
        constexpr double almostDone = 2.5, fullTime = 3;
        if (auto* loading = LoadingScreenController::Get(); loading && loading->IsShowing())
            co_await loading->Hide();
        const double start = Clock::RealTime();
        AssetSystem::ReleaseAllAssets();
        co_await Resources::UnloadUnused();
        Bundle::CloseAll();
        co_await AssetSystem::InitializeAsync(InitializationMode::BuiltInOnly, true);
        const double elapsed = Clock::RealTime() - start;
        // Only a run that took between 2.5 and 3 seconds is stretched: after 2.75 seconds it waits
        // 0.25 more, while after 2 or 4 seconds it goes on at once.
        if (elapsed > almostDone && elapsed < fullTime) co_await RealSeconds(fullTime - elapsed);
        Director().MoveToNextScene();
    }
};

// Ends the session. What the start-up has made stays, emptied.
class CleanupSceneController final : public Component {
  public:
    void OnStart() override { Start(Run()); }

  private:
    static void ReleaseSession() {
        if (GameTime::Exists()) GameTime::Get(false)->StopSynchronization();
        // The agent will report this as a loss.
        if (!Need(ConnectAgent::Get()).IsNoConnectionState()) Director().IgnoreDisconnectMessageOneTime();
        // The connection state is asked before this call, because afterwards it could no longer
        // tell whether there had been a connection whose loss must be kept quiet.
        Need(ConnectAgent::Get()).Disconnect();
        Need(ConnectAgent::Get()).SetConnectionId(0);
        Need(ChatConnectAgent::Get()).EndSession();
        ::Network::WebApi::Get().EndSession();
        AccountAgent::Get().CleanUp();
        if (auto* busy = ProcessingScreen::Get()) busy->Cleanup();
        if (auto* blocker = TouchBlocker::Get()) blocker->Cleanup();
        if (auto* manager = UIManager::Get()) manager->Cleanup();
        if (auto* sounds = Tovanel::Sound::SoundManager::Get(false)) sounds->Cleanup();
        // Everything above is done for both kinds of clean-up. A new login stops here and so keeps
        // the loading view and a running skit.
        if (Director().IsRelogin) return;
        // An error may have cut short whoever showed it.
        NowLoadingView::Hide();
        // The tutorial's last one goes on over a new login, but not over the title.
        if (auto* stories = SkitPlayer::Get()) stories->Stop();
    }

    static void ReleaseServices() {
        // The context is found through the registry, so it has to be disposed of before everything
        // is unregistered.
        if (auto* context = ServiceRegistry::GetService<World::IContext>()) context->Dispose();
        ServiceRegistry::UnregisterAll();
        // Comes before the two calls below, so that the reset can't undo what they set up.
        SystemEvents::Get().Reset();
        // These two last longer than a session.
        Need(ChatConnectAgent::Get()).ListenToTheGameConnection();
        Need(ReviewGuidance::Get(true)).ListenForTeleports();
    }

    Routine<> Run() {
        ReleaseSession();
        ReleaseServices();
        co_await Resources::UnloadUnused();
        // The disconnect may still be under way here. Were messages heeded before it had ended,
        // the game's own disconnect could be shown to the player as a lost connection.
        co_await Until([] { return Need(ConnectAgent::Get()).IsNoConnectionState(); });
        Director().HeedDisconnectMessages();
        LoadingScreenController& loading = Need(LoadingScreenController::Get());
        // During a new login the loading screen is left up, to cover the change of scenes.
        if (!Director().IsRelogin && loading.IsShowing()) co_await loading.Hide();
        Director().MoveToNextScene();
    }
};

// Sets up the web API and, unless this is a new login, shows its scene for two seconds or until a
// tap.
class LogoSceneController final : public Component {
  public:
    void OnTapped() { _tapped = true; }
    CALLS(OnTapped);

    void OnStart() override { Start(Run()); }

  private:
    Routine<> Run() {
        constexpr float showDuration = 2;
        WebApi::Get().Setup();
        if (!Director().IsRelogin) {
            co_await UIManagerUtility::DoFadeIn(FadeDuration);
            co_await UntilTapped(&_tapped, showDuration);
            co_await UIManagerUtility::DoFadeOut(FadeDuration);
        }
        Director().MoveToNextScene();
    }

    // Never set back, so a tap during the fade-in already counts when the wait begins.
    bool _tapped = false;
};

// A black cover, which shows the loading mark for as long as it is on.
class BlackUIView final : public SingletonComponent<BlackUIView> {
  public:
    void OnEnabled() override { NowLoadingView::Show(); }
    void OnDisabled() override { NowLoadingView::Hide(); }
};

COMPONENT(ApplicationVersionUpSceneController);
COMPONENT(RebootSceneController);
COMPONENT(CleanupSceneController);
COMPONENT(LogoSceneController);
COMPONENT(BlackUIView);

}

}
