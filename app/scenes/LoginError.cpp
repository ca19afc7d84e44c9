/*
 * Reduces a rejected login to a code and a message, and takes these to the error scene as the text
 * of its dialog.
 */
#include "app/scenes/LoginError.h"

#include "app/session/AccountErrors.h"
#include "app/session/SceneDirector.h"

namespace App {

using namespace Platform;

LoginError LoginError::Of(const std::exception_ptr& reason) {
    // Two kinds of exception are known; any other gives code 0 without a message, and the dialog
    // then shows "0".
    if (const auto* failed = ErrorAs<RequestFailedException<int64_t>>(reason)) return {failed->Error, ""};
    if (const auto* refused = ErrorAs<RequestSelectCharacterFailedException>(reason))
        return {refused->ErrorCode, refused->ErrorMessage};
    return {};
}

void LoginErrorDialog::Show(const LoginError& error) {
    // Code 12 with the message "Busy" becomes two lines; without a message there is just "12".
    const std::string text = std::to_string(error.Code) + (error.Message.empty() ? "" : "\n" + error.Message);
    SceneDirector::MoveToErrorScene(LoginErrorDialogId, {text}, LoginErrorConfirmButtonDialogId);
}

}
