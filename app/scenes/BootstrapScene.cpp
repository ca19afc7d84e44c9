/*
 * Leads from the start of the game to its next scene, while logo and bootstrap canvas are on show.
 * OnStart sets two routines going side by side: Present runs the canvases, and Bootstrap asks the
 * guide, sets up the asset system, downloads and loads the master data. They meet at
 * _logoDisplayCompleted, which Bootstrap awaits before it fades out. Asset exceptions only set a
 * flag, which later turns MoveToNextScene to the error scene. The count of failed rounds lies
 * outside the controller, so it survives the reboots it counts.
 */
#include "app/scenes/MaintenanceStateChecker.h"
#include "app/scenes/SceneRoutines.h"
#include "app/scenes/StartupScene.h"
#include "app/session/FrameRateController.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundManager.h"
#include "data/sound/SoundOptions.h"
#include "foundation/Reset.h"
#include "network/http/DestinationPointInformation.h"
#include "network/http/WebApi.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "ui/framework/UISound.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/DialogController.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/UiText.h"

namespace App {

using namespace Data;
using namespace Foundation;
using namespace Platform;
using namespace Tovanel::Events;
using namespace Tovanel::UI;
using ::Network::DestinationPointInformation;
using ::Network::WebApi;

namespace {

constexpr int32_t UpdateDialogId = 8000000, NoConnectionDialogId = 8000004;
constexpr int32_t UpdateButtonId = 10000;
constexpr int32_t PreparingTextId = 10010000;
constexpr double LongestPause = 30;  // seconds

// Rounds through the reboot scene that have followed each other.
int s_failedRounds = 0;
const OnReset s_reset([] { s_failedRounds = 0; });

// Validity is asked first, so the status is read only from a handle that still stands for an
// operation. An invalid handle counts as failed.
bool Succeeded(const OperationHandle& handle) {
    return handle.IsValid() && handle.Status() == AsyncOperationStatus::Succeeded;
}

// Waits for an operation whose result nobody needs to keep. The guard gives the handle back even
// if the wait throws, and it runs only after the outcome has been read for the co_return.
Routine<bool> Finish(AsyncOperationHandle<> operation) {
    const GiveBack release([&] {
        if (operation.IsValid()) operation.Release();
    });
    co_await operation;
    co_return Succeeded(operation);
}

// The load that succeeds is kept.
Routine<bool> LoadMasterData() {
    AsyncOperationHandle<> load = MasterDataTable::Initialize();
    co_await load;
    if (Succeeded(load)) co_return true;
    if (load.IsValid()) load.Release();
    co_return false;
}

// Called again at several points, because what it needs arrives bit by bit: there may be no sound
// manager yet, and the frame rate is looked up in the master data. The first call in OnStart may
// therefore set less than the later ones.
void ApplySavedOptions() {
    SaveDataManager::Get().Load<OptionSaveData>();
    if (auto* sounds = Tovanel::Sound::SoundManager::Get(false))
        Tovanel::Sound::ResetAllCategoryVolumesWithOptions(*sounds);
    const OptionSaveData* const options = SaveDataManager::Get().TryGet<OptionSaveData>();
    // Without options or master data the frame rate stays as it was; the saved level, such as 1,
    // means nothing without the table that turns it into frames per second.
    if (!options || !MasterDataTable::IsLoaded()) return;
    Need(FrameRateController::Get()).FPS =
        float(Master().CommonParametersTable->GetFpsLevel(options->FpsLevel()));
}

// Decides at every start where the game may go: it asks the guide, sets up the content and loads the master
// data. Each step that gives false has led elsewhere itself.
class BootstrapSceneController final : public Component {
  public:
    Ref<SceneObject> logoCanvas, bootstrapCanvas, progressBar, versionInfo;
    Ref<UITextReference> currentStatusText;
    Ref<Gauge> progressSlider;
    std::string tryingAgainText;  // for when there is no master data to take it from
    // The two show durations are upper limits in game seconds, since a tap ends them sooner.
    float logoFadeDuration = 0.25f, logoShowDuration = 1;
    float bootstrapFadeDuration = 0.25f, bootstrapShowDuration = 0.25f;
    FIELDS(logoCanvas, bootstrapCanvas, progressBar, versionInfo, currentStatusText, progressSlider,
           tryingAgainText, logoFadeDuration, logoShowDuration, bootstrapFadeDuration, bootstrapShowDuration);

    void OnTappedLogo() { _isTappedLogo = true; }
    // The flag is not cleared again, so a tap during the download counts too: the later wait on
    // this canvas then ends at once.
    void OnTappedBootstrapCanvas() { _isTappedBootstrapCanvas = true; }
    CALLS(OnTappedLogo, OnTappedBootstrapCanvas);

    // The progress bar stays hidden until OnProgress has something to show. On a relogin the
    // version is hidden as well, as the logo and the fades are left out.
    void OnStart() override {
        progressBar->SetActive(false);
        versionInfo->SetActive(!IsRelogin());
        ApplySavedOptions();
        WebApi::Get().Setup();
        Start(OrErrorScene(Bootstrap()));
        Start(Present());
    }

    // The handler is bound to this component, so it has to be taken off before the component goes;
    // a late asset error would otherwise call into an object that is no more.
    void OnDisabled() override { AssetSystem::SetExceptionHandler({}); }

  private:
    static SceneDirector& Director() { return Need(SceneDirector::Get()); }
    static bool IsRelogin() { return Director().IsRelogin; }
    static void Fail() { SceneDirector::MoveToErrorScene(SceneDirector::GeneralErrorDialogId); }
    static void PlaySound(std::string_view name) {
        if (!IsRelogin()) PlayUISound(name);
    }

    // On a relogin this switches the bootstrap canvas on and sets the flag without any wait.
    // Bootstrap can't finish before the flag is set, so every path through here must reach the
    // last line.
    Routine<> Present() {
        const bool shows = !IsRelogin();
        if (shows) {
            logoCanvas->SetActive(true);
            co_await UIManagerUtility::DoFadeIn(logoFadeDuration);
            co_await UntilTapped(&_isTappedLogo, logoShowDuration);
            co_await UIManagerUtility::DoFadeOut(logoFadeDuration);
            logoCanvas->SetActive(false);
        }
        bootstrapCanvas->SetActive(true);
        if (shows) co_await UIManagerUtility::DoFadeIn(bootstrapFadeDuration);
        _logoDisplayCompleted = true;
    }

    // Each early end has chosen a scene first, either here or in the step that gave false. A new
    // branch must do the same, or the game stays on the bootstrap canvas.
    Routine<> Bootstrap() {
        DestinationPointInformation& guide = DestinationPointInformation::Get();
        if (Device::Reachability() == Device::Network::None) co_return co_await TellOfNoConnection();
        if (FindServers) InitializeDestinationPoint();
        if (!co_await guide.RequestDestinationPoint()) {
            // Without an answer from the guide, only a service that is closed and not refunding
            // goes on. It is set up offline, and MoveToNextScene then picks the transfer or the
            // closure scene for it.
            if (guide.IsRefunding() || !guide.IsCloseService()) co_return co_await TellOfNoConnection();
            if (co_await SetUpOffline()) MoveToNextScene();
            co_return;
        }

        currentStatusText->SetText("");
        const std::optional<Url> api = Url::Parse(guide.ApiServerUrl());
        // An address that can't be parsed is treated like a missing connection, before it can
        // become the host of the web API.
        if (!api) co_return co_await TellOfNoConnection();
        WebApi::Get().SetHost(*api);
        // Comes before SetUpOnline, so that a game that must be updated doesn't take up the remote
        // path or check the catalog first.
        if (guide.UpdateRequired()) co_return co_await AskForUpdate();
        if (!co_await SetUpOnline()) co_return;
        // A service that has ended goes on to its closure.
        if (co_await MaintenanceStateChecker::CheckWithDialog() && !guide.IsCloseService()) co_return Fail();

        currentStatusText->SetText(UiText::Format(UiTextType::UiTitleFlowText, PreparingTextId));
        if (!co_await Finish(AssetSystem::PruneCachedBundles())) co_return Fail();
        // This does not go onward: with the flag set, MoveToNextScene leads to the asset error
        // scene.
        if (_hasAssetSystemError) co_return MoveToNextScene();
        const bool downloaded = co_await Finish(AssetSystem::DownloadResourcesAsync(
            AssetSystem::UpdateableResourcesKey, 1, Bind<&BootstrapSceneController::OnProgress>(this)));
        // The load comes after the download, so that it reads the updated resources.
        // InitializeContent may have loaded the master data before, but when the asset system was
        // already initialized, this is the first load of the round.
        if (!downloaded || !co_await LoadMasterData()) co_return Fail();
        ApplySavedOptions();
        PlaySound("DownloadSucceeded");
        // Reached only when both the download and the load have succeeded, so a failed round does
        // not count as updated.
        guide.UpdateAssetBundleVersion();

        // The download may be done while the logo still shows. Without this wait the fade out
        // below could run into the fades of Present.
        co_await Until([this] { return _logoDisplayCompleted; });
        if (!IsRelogin()) {
            co_await UntilTapped(&_isTappedBootstrapCanvas, bootstrapShowDuration);
            co_await UIManagerUtility::DoFadeOut(bootstrapFadeDuration);
        }
        MoveToNextScene();
    }

    // The order decides when several conditions hold: an asset error goes before everything, and a
    // transfer goes before a closure or refund.
    void MoveToNextScene() {
        const DestinationPointInformation& guide = DestinationPointInformation::Get();
        if (_hasAssetSystemError)
            return SceneDirector::MoveToErrorScene(SceneDirector::AssetErrorDialogId, {}, CommonButton::Ok);
        if (guide.IsTransferService()) return Director().MoveToServiceTransferScene();
        if (guide.IsCloseService() || guide.IsRefunding()) return Director().MoveToServiceCloseScene();
        Director().MoveToNextScene();
    }

    // The texts of these two dialogs come with the master data.
    Routine<> TellOfNoConnection() {
        if (co_await SetUpOffline())
            SceneDirector::MoveToErrorScene(NoConnectionDialogId, {}, CommonButton::Ok);
    }

    // Cancel leads to the error scene, so the player can't go on without the update.
    Routine<> AskForUpdate() {
        if (!co_await SetUpOffline()) co_return;
        const int32_t button =
            co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::System,
                                             .MasterDialogNotificationId = UpdateDialogId,
                                             .MasterButtonIds = {CommonButton::Cancel, UpdateButtonId},
                                             .DefaultButton = CommonButton::Cancel});
        if (button == UpdateButtonId) {
            Director().MoveToApplicationUpdateScene();
        } else {
            Fail();
        }
    }

    // An asset system that is already initialized needs nothing more here. The handler is set
    // before InitializeContent, so that its errors reach OnAssetException.
    Routine<bool> SetUpOffline() {
        AssetSystem::SetOffline(true);
        AssetSystem::SetExceptionHandler(Bind<&BootstrapSceneController::OnAssetException>(this));
        co_return AssetSystem::IsInitialized() || co_await InitializeContent();
    }

    Routine<bool> SetUpOnline() {
        AssetSystem::SetOffline(false);
        AssetSystem::SetExceptionHandler(Bind<&BootstrapSceneController::OnAssetException>(this));
        // Must be read before the new path is set; afterwards the comparison below would find no
        // difference.
        const std::string formerPath = AssetSystem::RemoteLoadPath();
        AssetSystem::SetRemoteLoadPath(DestinationPointInformation::Get().AssetbundleUrl());
        // On a first start the asset system is initialized with the new path already in place, so
        // there is nothing to compare or check.
        if (!AssetSystem::IsInitialized()) co_return co_await InitializeContent();
        // A running asset system was initialized with the former path, so another path needs a
        // round through the reboot scene.
        if (AssetSystem::RemoteLoadPath() != formerPath) {
            Director().MoveToRebootScene();
            co_return false;
        }

        const AsyncOperationHandle<bool> check = AssetSystem::CheckForCatalogUpdates();
        // The result is taken while the handle is still held, because Finish releases it. It is
        // used only once Finish has confirmed that the check succeeded.
        const bool hasChanged = co_await check;
        if (!co_await Finish(check)) {
            Fail();
            co_return false;
        }
        if (hasChanged) {
            Log::Info("AssetSystem detected assets catalog is changed.");
            Director().MoveToRebootScene();
            co_return false;
        }
        ApplySavedOptions();
        co_return true;
    }

    Routine<bool> InitializeContent() {
        const AsyncOperationHandle<> start = AssetSystem::InitializeAsync(InitializationMode::Default, true);
        co_await start;
        if (!Succeeded(start) || !co_await LoadMasterData()) {
            co_await RebootAfterAPause();
            co_return false;
        }
        // Only content and master data together end a row of failures; if the master data fails,
        // the next pause still grows.
        s_failedRounds = 0;
        co_await Need(DialogController::Get(false)).SetupDfaultDialogRichBody();
        ApplySavedOptions();
        co_return true;
    }

    // What has failed several times running will not have mended in a moment.
    Routine<> RebootAfterAPause() {
        // The count is used before it is raised, so the pauses in a row are 0, 1, 3, 7 and 15
        // seconds; the sixth would be 31 and is cut to 30. The first failure thus reboots at once.
        const double pause = std::min(std::exp2(s_failedRounds++) - 1, LongestPause);
        currentStatusText->SetText(tryingAgainText);
        if (pause > 0) co_await RealSeconds(pause);
        Director().MoveToRebootScene();
    }

    // Reports of 0 leave the bar hidden; the first one above 0 brings it up.
    void OnProgress(float progress, int64_t, int64_t) {
        if (progress > 0) progressBar->SetActive(true);
        progressSlider->Set(progress);
    }

    // Only takes note of the error and doesn't change the scene, as Bootstrap may be in the middle
    // of a step. Bootstrap looks at the flag after pruning, and MoveToNextScene does so at the
    // end.
    void OnAssetException(AsyncOperationHandle<> handle, std::exception_ptr exception) {
        _hasAssetSystemError = true;
        LogExceptions(exception, "Setting up the content");
        Log::Error(Format("Failed to load resource {0}.", handle.DebugName()));
        PlaySound("DownloadFailed");
    }

    bool _isTappedLogo = false, _isTappedBootstrapCanvas = false;
    bool _hasAssetSystemError = false, _logoDisplayCompleted = false;
};

COMPONENT(BootstrapSceneController);

}

}
