/*
 * Builds the objects that the rest of the game relies on, in a fixed order, and then starts the
 * scene director. Opening the scene creates the early services first; the routine then makes the
 * interface with its lasting roots, the other services, the network agents and the director.
 * Built-in assets and the server address are made ready last, before the first move to another
 * scene. The address step is also a function of its own, so that it can be repeated later.
 */
#include "app/scenes/StartupScene.h"

#include "app/session/FrameRateController.h"
#include "app/session/ReviewGuidance.h"
#include "app/session/SceneDirector.h"
#include "app/session/analytics/AdSdk.h"
#include "app/session/analytics/MobileServicesManager.h"
#include "assets/AssetSystem.h"
#include "data/events/DialogEvents.h"
#include "features/menus/pages/DownloadConfirm.h"
#include "foundation/ManagedBehaviour.h"
#include "network/BuildInformation.h"
#include "network/GameTime.h"
#include "network/http/DestinationPointInformation.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "platform/system/Apps.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "platform/system/Resources.h"
#include "ui/framework/UIManager.h"

namespace App {

using namespace Foundation;
using namespace Platform;
using namespace Tovanel::UI;

Request<void()> FindServers;

namespace {

constexpr const char* LastingRoots[] = {"FadeView", "TouchBlocker", "LoadingScreen", "ContentsPopup"};
constexpr float FramesBeforeTheOptions = 60;
constexpr int32_t NotSavedDialog = 807000000, NotOpenedDialog = 807000001;

// The dialog's id is a template argument, so each instance is a plain function without state,
// whose address can be handed to an event.
template <int32_t DialogId>
void Tell() {
    Tovanel::Events::DialogEvent::Show({.DisplayPriority = Tovanel::Events::DisplayPriority::System,
                                        .MasterDialogNotificationId = DialogId,
                                        .MasterButtonIds = {Tovanel::Events::CommonButton::Ok}});
}

// Runs once: what it makes outlives every later scene, and a reboot too.
class StartupSceneController final : public Component {
  public:
    // Made before the interface, and after its lasting roots.
    std::vector<Asset<SceneObject>> earlyServices, services;
    Asset<UIManager> uiManager;
    Asset<SceneDirector> sceneDirector;
    FIELDS(earlyServices, uiManager, services, sceneDirector);

    // Comes ahead of OnStart, so the early services are there before Run makes the interface.
    void OnCreated() override {
        Device::KeepAwake(true);
        ManagedBehaviourManager::Get(true);
        MakeLasting(earlyServices);
    }

    void OnStart() override { Start(Run()); }

  private:
    // The templates themselves stay untouched: a copy of each is made, and it is the copy that
    // survives a change of scene.
    static void MakeLasting(const std::vector<Asset<SceneObject>>& templates) {
        for (const Asset<SceneObject>& original : templates) KeepAcrossScenes(*Instantiate(*original));
    }

    Routine<> Run() {
        UIManager& manager = *Instantiate(uiManager);
        // Each root is awaited before the next is begun, so they are made in the array's order and
        // no later service starts before the last one is done.
        for (const char* key : LastingRoots) co_await manager.CreateUIRootRoutine(key);

        MakeLasting(services);
        // The results of these two calls aren't used: they are made for their effect, ahead of the
        // director and the scenes that need the agents.
        Network::ConnectAgent::Get();
        Network::ChatConnectAgent::Get();
        SceneDirector& director = *Instantiate(sceneDirector);
        Create("Game Time")->Add<GameTime>();
        Create("Mobile Services Manager")->Add<MobileServicesManager>()->InitCheck(true);
        Create("Ad Sdk")->Add<AdSdk>();
        Create("Review Guidance")->Add<ReviewGuidance>();
        App::FrameRateController::Get()->MakePersistent();
        App::FrameRateController::Get()->FPS = FramesBeforeTheOptions;
        Tovanel::UI::OfferDownloadsByWindow();
        // Both handlers use nothing of this controller, so they can stay subscribed after its
        // scene is gone.
        Preferences::OnNotSaved.Add(&Tell<NotSavedDialog>).Forever();
        Apps::OnNotOpened.Add(&Tell<NotOpenedDialog>).Forever();
        director.Initialize();

        // The bootstrap does this again, and minds how it ends.
        co_await AssetSystem::InitializeAsync(InitializationMode::BuiltInOnly);
        // Has to be done before the director moves on, since later scenes take the server
        // addresses from the guide.
        InitializeDestinationPoint();
        director.MoveToNextScene();
    }
};

COMPONENT(StartupSceneController);

}

void OpenStartupScene() {
    // Asking for anything opens what is built into the game, and with it this scene.
    Resources::LoadAny("BuildInformation");
    LoadScene("Startup");
}

void InitializeDestinationPoint() {
    // Has to come before the build information is loaded, because it may set the service host that
    // is read from it below.
    FindServers();
    const BuildInformation build = BuildInformation::Load();
    Network::DestinationPointInformation::Get().Initialize(build.ServiceHost, build.StoreType,
                                                           build.VersionHash);
}

}
