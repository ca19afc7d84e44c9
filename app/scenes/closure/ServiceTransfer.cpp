/*
 * Leads the player from this game to its successor, and takes the account along if there is one.
 * The scene first finds out whether the successor is installed, which decides the window shown and
 * what happens once it is closed: the store page, a launch with a new account, or a launch with an
 * export token. The windows themselves only close; the sequence that waits for them opens the
 * link. A failed hand-over ends in the error scene instead of the next one.
 */
#include "account/LinkAuthUtil.h"
#include "app/scenes/SceneRoutines.h"
#include "app/scenes/closure/Farewell.h"
#include "app/scenes/closure/ServiceTransferConstants.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Apps.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UITextReference.h"

// The service has moved to a successor of this game, which gets the account.
namespace App {

using namespace Platform;
using namespace ServiceTransferConstants;
using namespace Tovanel::UI;
using QuelorLink::LinkAuth;

namespace {

constexpr int32_t ExportFailedDialogId = 700010001;

// Says what a dialog and one of its buttons would say.
class ServiceTransferWindow : public FarewellWindow {
  public:
    FIELDS_AFTER(FarewellWindow, _titleText, _descriptionText, _closeButtonText);

  protected:
    // The wording comes from the master data, so its tables have to be loaded before one of these
    // windows starts. Title and description belong to the dialog's row, the caption to the
    // button's.
    void ShowTexts(int32_t dialogId, int32_t buttonId) {
        const auto& tables = Data::Master();
        const auto& dialog = tables.ExcelDialogNotificationTable->FindOrDefault(dialogId);
        _titleText->SetText(dialog.Title);
        _descriptionText->SetText(dialog.Comment);
        _closeButtonText->SetText(tables.ExcelDialogButtonTable->FindOrDefault(buttonId).Caption);
    }

  private:
    Ref<UITextReference> _titleText, _descriptionText, _closeButtonText;
};

struct ServiceTransferLaunchAppWindow final : ServiceTransferWindow {
    void OnStart() override { ShowTexts(700010002, 700010000); }
    // Only closes the window; the successor is launched by DoServiceTransferSequence, which has
    // been waiting for that.
    void OnClickLaunchAppButton() { GoOn(); }
    CALLS(OnClickLaunchAppButton, OnClickSupportMenuButton);
};

struct ServiceTransferOpenAppStoreWindow final : ServiceTransferWindow {
    void OnStart() override { ShowTexts(700010003, 700010001); }
    // Here too the window only closes, and the sequence opens the store page.
    void OnClickOpenAppStoreButton() { GoOn(); }
    CALLS(OnClickOpenAppStoreButton, OnClickSupportMenuButton);
};

class ServiceTransferSceneController final : public Component {
  public:
    Door launchWindow, storeWindow;
    FIELDS(launchWindow, storeWindow);

    void OnStart() override { Start(OrErrorScene(DoServiceTransferSequence())); }

  private:
    // The kind tells the successor what to do. For a restore, the caller adds a slash and the
    // token.
    static std::string LinkToSuccessor(const char* kind) { return std::string(NewAppScheme) + "://" + kind; }

    // Not for a link with a token.
    static void OpenAndLog(const std::string& url) {
        Log::Info("Open URL = " + url);
        Apps::Open(url);
    }

    Routine<> DoServiceTransferSequence() {
        co_await BeginFarewell();
        // Asked once and kept, so that the link opened later fits the window shown, even if the
        // successor is installed in the meantime.
        const bool isInstalled = Apps::IsInstalled(NewAppPackageName);
        co_await OpenWindow(isInstalled ? launchWindow : storeWindow);
        if (!isInstalled) {
            OpenAndLog(NewAppStoreUrl);
        } else if (!LinkAuth::Get().HasLinkDeviceToken()) {
            OpenAndLog(LinkToSuccessor(LaunchAsNewAccountTokenKey));
        } else if (!co_await HandOverAccount()) {
            // The failure has already led to the error scene, so the fade-out and the move to the
            // next scene must not follow.
            co_return;
        }
        co_await UIManagerUtility::DoFadeOut(FarewellFadeDuration);
        Need(SceneDirector::Get()).MoveToNextScene();
    }

    // Returns true only when the link with the token has been opened. Both ways to fail, the login
    // and the export, have moved to the error scene by the time false is returned.
    Routine<bool> HandOverAccount() {
        if (!co_await LoginOrErrorScene()) co_return false;
        const auto [result, token] = co_await WhileBusy(LinkAuth::Get().CreateLinkExportToken());
        // Logs the result alone, and leaves the token out.
        Log::Info("CreateLinkExportToken result: " + result.ToString());
        if (result.IsSuccess()) {
            Apps::Open(LinkToSuccessor(RestoreTokenKey) + "/" + token);
        } else {
            co_await SceneDirector::MoveToErrorSceneAsync(ExportFailedDialogId, {result.CodeValue()});
        }
        co_return result.IsSuccess();
    }
};

COMPONENT(ServiceTransferLaunchAppWindow);
COMPONENT(ServiceTransferOpenAppStoreWindow);
COMPONENT(ServiceTransferSceneController);

}

}
