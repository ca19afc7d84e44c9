#pragma once

#include "platform/core/Event.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/input/InputField.h"

namespace Platform {
class Toggle;
}

namespace App {

// Prepares a developer's login with a test account. The title never opens it.
class LoginConsoleController final : public Platform::Component {
  public:
    Platform::Event<> OnSetupAccount;

    // Keeps the token that has been typed, for the owner's eyes only.
    void StartSetupAccountSequence();
    void ValidateAccountToken() { accountToken->SetInteractable(false); }
    void ClearLinkDeviceToken();

    void OnStart() override;

    Platform::Ref<Tovanel::UI::Utility::InputField> linkAuthToken, accountToken;
    Platform::Ref<Tovanel::UI::UIButton> connectButton;
    Platform::Ref<Platform::Toggle> queryDebugAccount, skipTutorialToggle;
    FIELDS(linkAuthToken, accountToken, connectButton, queryDebugAccount, skipTutorialToggle);
    CALLS(StartSetupAccountSequence, ValidateAccountToken, ClearLinkDeviceToken);
};

}
