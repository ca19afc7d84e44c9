/*
 * Starts the console with an empty token field and the toggle off, then locks the field as soon as
 * an edit ends or the toggle changes.
 */
#include "app/scenes/developer/LoginConsoleController.h"

#include "account/sdk/LinkAuth.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/ui/controls/Toggle.h"

namespace App {

using namespace Platform;

COMPONENT(LoginConsoleController);

void LoginConsoleController::OnStart() {
    accountToken->SetText("");
    queryDebugAccount->Set(false);
    StartSetupAccountSequence();
    // Attached after the resets above, so nothing they raise can lock the field before the
    // developer has typed.
    accountToken->OnEndEdit +=
        WhileAlive(*this, [this](const std::string&, bool) { ValidateAccountToken(); });
    queryDebugAccount->Changed += WhileAlive(*this, [this](bool) { ValidateAccountToken(); });
}

void LoginConsoleController::StartSetupAccountSequence() {
    if (accountToken->Text().empty()) return;
    const Result<> kept =
        Files::WritePrivate(Folders::Data() + "/link/last-account-token", accountToken->Text());
    // A failed write is logged and no more: OnSetupAccount is raised either way.
    if (!kept) Log::Error(kept.Error());
    OnSetupAccount.Raise();
}

void LoginConsoleController::ClearLinkDeviceToken() { QuelorLink::LinkAuth::Get().ClearLinkDeviceToken(); }

}
