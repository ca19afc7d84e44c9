#pragma once

#include <cstdint>

#include "app/scenes/title/TermsAgreementBody.h"
#include "app/scenes/title/TouchToStart.h"
#include "platform/core/Event.h"
#include "ui/framework/graph/Door.h"
#include "ui/widgets/UIButton.h"

namespace App {

// From the tap on the title to a selected character: terms, maintenance, a restore, the account link, the
// patch, the game server. After an error in the field it goes the last of these steps again, unseen.
class TitleSceneController final : public Platform::Component {
  public:
    void OnCreated() override;
    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override { _backKey.End(); }

    FIELDS(_startGameButton, _supportMenuButton, _touchToStart, _versionInfo, _termsAgreementBody,
           _downloadStandbyWindow, _restoreWindow);

  private:
    template <class T = void>
    using Routine = Platform::Routine<T>;

    // The back key and the support button act only while it is idle.
    enum class State { Busy, Idle, ShowAppQuitDialog, ShowSupportWindow };
    enum class CheckResult { NoProblem, Retry, MoveToErrorScene };
    enum class RestoreResult { Restored, NothingToDo, LaunchOldApp, MoveToErrorScene };
    // Declined: the player has chosen no account to play with here.
    enum class AccountResult { Success, Failure, Declined };
    enum class AssetDownloadResult { Complete, Cancel, Failure };
    struct LoginResult {
        // Each is also the id of the dialog that tells of it.
        enum ResultType {
            Success,
            Banned,
            FailedToCreateAvatarInfo,
            FailedToCreateCharacter,
            FailedToSelectCharacterInClient,
            FailedToSelectCharacterInServer,
            Unknown
        } Result = Success;
        int64_t ErrorCode = 0;
    };

    Routine<> Run();
    Routine<> DoTitleSequence();
    Routine<> WaitForTap();
    Routine<CheckResult> DoCheckSequence();
    Routine<bool> CheckTermsAndPrivacyPolicyOfAgreement();
    Routine<RestoreResult> DoRestoreSequence();
    Routine<> TellOfFailedLogin(LoginResult login);
    // Whether the title is left: into the game, or after the player has read why not.
    Routine<bool> DoReconnectSequence();
    void MoveToNextScene();

    // TitleLogin.cpp
    // It tells the player itself why it has failed.
    Routine<AccountResult> DoAccountLoginSequence();
    Routine<bool> OfferOtherAccount(bool hasMoved);
    Routine<AssetDownloadResult> DoDownloadAssets();
    Routine<bool> DoCheckTutorialProgress();
    Routine<bool> DoConnectSequence();
    Routine<LoginResult> DoLoginSequence();

    static Routine<> ShowDialogSingle(int32_t dialogId, int32_t errorCode, int32_t buttonId);
    // Whether the second button was pressed.
    static Routine<bool> ShowDialogDouble(int32_t dialogId, int32_t firstButtonId, int32_t secondButtonId);

    Routine<> AskWhetherToQuit();
    Routine<> OnClickSupportMenuButton();
    void ShowSupportButton(bool shown);

    Platform::Ref<Tovanel::UI::UIButton> _startGameButton, _supportMenuButton;
    Platform::Ref<TouchToStart> _touchToStart;
    Platform::Ref<Platform::SceneObject> _versionInfo;
    Platform::Asset<TermsAgreementBody> _termsAgreementBody;
    Tovanel::UI::Door _downloadStandbyWindow, _restoreWindow;
    State _state = State::Busy;
    Platform::Subscription _backKey;
};

}
