/*
 * Leads the player from the title to the main or tutorial scene, or to the error scene when a step
 * fails. Run sets up the link and the account agent, then takes one of two paths: the full title
 * with tap, checks, restore, login and download, or a short reconnect after a lost connection. The
 * steps return results, and these two sequences decide from them where to go. _state is shared by
 * all of it: the back key and the support menu act in Idle alone, so each step must set it before
 * it waits for the player.
 */
#include "app/scenes/title/TitleSceneController.h"

#include "account/LinkAuthUtil.h"
#include "app/scenes/MaintenanceStateChecker.h"
#include "app/scenes/SceneRoutines.h"
#include "app/scenes/closure/ServiceTransferConstants.h"
#include "app/session/AccountProvider.h"
#include "app/session/NowLoadingView.h"
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/sound/SoundManager.h"
#include "foundation/Settings.h"
#include "network/BuildInformation.h"
#include "network/http/DestinationPointInformation.h"
#include "network/tcp/ConnectAgent.h"
#include "platform/core/Lookup.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/system/Apps.h"
#include "ui/framework/GestureRecognizer.h"
#include "ui/framework/UISound.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/Wire.h"

namespace App {

using namespace Platform;
using namespace Tovanel::Events;
using namespace Tovanel::UI;
using ::Network::ConnectAgent;
using ::Network::DestinationPointInformation;
using QuelorLink::LinkAuth;

COMPONENT(TitleSceneController);

namespace {

constexpr int32_t TermsDialogId = 8000001, NoConnectionDialogId = 8000003, DownloadFailedDialogId = 5000002;
constexpr int32_t OldAppDialogId = 700010006, RestoreHereDialogId = 700010005,
                  RestoreOverDialogId = 700010004;
constexpr int32_t ContactButtonId = 10003;
// The same number as RestoreOverDialogId above. Dialogs and buttons are passed in separate fields,
// so an id says nothing without its field.
constexpr int32_t OpenAppButtonId = 700010000, RestoreButtonId = 700010004;
constexpr int32_t KeepAccountButtonId = 700000002, ReplaceAccountButtonId = 700030003;
constexpr float ScreenFadeDuration = 0.5f;

SceneDirector& Director() { return Need(SceneDirector::Get()); }
void Fail(int32_t dialogId = SceneDirector::GeneralErrorDialogId) {
    NowLoadingView::Hide();
    SceneDirector::MoveToErrorScene(dialogId);
}

int32_t RestoreDialogId(QuelorLink::LinkRestoreAccountResultCode code) {
    using enum QuelorLink::LinkRestoreAccountResultCode;
    constexpr std::pair<QuelorLink::LinkRestoreAccountResultCode, int32_t> dialogs[] = {
        {Success, 700010007}, {Failure, 700010013}, {UnauthorizedClient, 700010008},
        {Invalid, 700010009}, {Expired, 700010010}, {AlreadyUsed, 700010011},
        {Revoked, 700010012}};
    // A code that the table lacks shows the general error dialog.
    return Lookup(dialogs, code, SceneDirector::GeneralErrorDialogId);
}

}

void TitleSceneController::OnCreated() {
    WireRoutine(*this, _supportMenuButton, Bind<&TitleSceneController::OnClickSupportMenuButton>(this));
}

void TitleSceneController::OnEnabled() {
    // Once AskWhetherToQuit has set its own state, a second press does nothing, and neither does
    // one while a step is Busy.
    _backKey = GestureRecognizer::OnEscapeKeyDown.Add([this] {
        if (_state == State::Idle) Start(AskWhetherToQuit());
    });
}

void TitleSceneController::OnStart() {
    _versionInfo->SetActive(!Director().IsRelogin);
    Start(OrErrorScene(Run()));
}

Routine<> TitleSceneController::Run() {
    const DestinationPointInformation& guide = DestinationPointInformation::Get();
    // The link is initialized before its device token is asked for, and the account agent is set
    // up before either sequence uses it.
    co_await LinkAuthUtil::Initialize(guide.LinkServerBearerToken(), guide.LinkServerUrl());
    if (!LinkAuth::Get().HasLinkDeviceToken()) Need(ConnectAgent::Get()).SetAccountExists(false);
    AccountAgent::Get().Initialize(std::make_unique<AccountProvider>());

    if (!Director().IsRelogin) {
        co_await EndOfFrame();
        co_return co_await DoTitleSequence();
    }
    const bool hasLeft = co_await DoReconnectSequence();
    // Cleared only after the sequence has ended, because DoAccountLoginSequence reads IsRelogin in
    // it to turn down a change of account.
    Director().IsRelogin = Director().IsTutorial = false;
    // True means that the scene change has been asked for already, and a second one here would
    // override it.
    if (!hasLeft) Fail();
}

Routine<> TitleSceneController::DoTitleSequence() {
    Director().ShowCurrentScene();
    const auto& tables = Data::Master();
    Need(Tovanel::Sound::SoundManager::Get(true))
        .PlayMusic(tables.MusicTrackTable->Find(tables.CommonParametersTable->TitleMusicTrackId()), -1);

    CheckResult check = CheckResult::Retry;
    // A player who declines the terms comes back to the tap, and the title goes on waiting.
    // Maintenance ends the loop with MoveToErrorScene.
    while (check == CheckResult::Retry) {
        co_await WaitForTap();
        check = co_await DoCheckSequence();
    }
    if (check == CheckResult::MoveToErrorScene) co_return Fail();

    // Runs before the account login, so that the login already finds the restored account.
    const RestoreResult restore = co_await DoRestoreSequence();
    // The player has either chosen the old app or read why the restore failed, so this goes
    // without a dialog of Fail's.
    if (restore == RestoreResult::LaunchOldApp || restore == RestoreResult::MoveToErrorScene)
        co_return Director().MoveToErrorSceneDirect();
    const AccountResult account = co_await DoAccountLoginSequence();
    if (account == AccountResult::Declined) co_return Director().MoveToErrorSceneDirect();
    if (account == AccountResult::Failure) co_return Fail();

    const AssetDownloadResult download = co_await DoDownloadAssets();
    // A failed download is explained first. Cancel skips the dialog, and both then leave through
    // Fail.
    if (download == AssetDownloadResult::Failure) {
        co_await DialogEvent::ShowWithDialogIdAsync({.DisplayPriority = DisplayPriority::System,
                                                     .MasterDialogNotificationId = DownloadFailedDialogId,
                                                     .MasterButtonIds = {CommonButton::ToTitle},
                                                     .DefaultButton = CommonButton::ToTitle});
    }
    if (download != AssetDownloadResult::Complete) co_return Fail();

    NowLoadingView::Show();
    // Started and not awaited, so the screen darkens while the connection is being made.
    Start(UIManagerUtility::DoFadeOut(ScreenFadeDuration));
    if (!co_await DoConnectSequence()) co_return Fail(NoConnectionDialogId);
    const LoginResult login = co_await DoLoginSequence();
    if (login.Result == LoginResult::Success) co_return MoveToNextScene();
    // The screen was faded out above, and the dialog about the failure has to be seen.
    Start(UIManagerUtility::DoFadeIn(ScreenFadeDuration));
    co_await TellOfFailedLogin(login);
    Fail();
}

Routine<> TitleSceneController::WaitForTap() {
    ShowSupportButton(true);
    _touchToStart->SetAlpha(1);
    // Clears a trigger left from an earlier round, which would otherwise end the wait at once
    // after the terms were declined.
    _startGameButton->ResetTrigger();
    _state = State::Idle;
    co_await _startGameButton->WaitForTriggered();

    PlayUISound("GameStart");
    // Set before the fade, so that neither the back key nor the support menu can come between the
    // tap and the checks.
    _state = State::Busy;
    ShowSupportButton(false);
    co_await _touchToStart->FadeOut();
}

void TitleSceneController::ShowSupportButton(bool shown) {
    _supportMenuButton->SetInteractable(shown);
    Need(_supportMenuButton->Object().Get<UIAnimation>()).Play(shown ? "Show" : "Hide");
}

Routine<TitleSceneController::CheckResult> TitleSceneController::DoCheckSequence() {
    Log::Info("規約同意チェック");
    if (!co_await CheckTermsAndPrivacyPolicyOfAgreement()) co_return CheckResult::Retry;
    // Whatever waits for servers shows this, and whatever speaks to the player hides it.
    NowLoadingView::Show();
    Log::Info("メンテナンス中チェック");
    // CheckWithDialog answers true when maintenance is on.
    co_return co_await MaintenanceStateChecker::CheckWithDialog() ? CheckResult::MoveToErrorScene
                                                                  : CheckResult::NoProblem;
}

Routine<bool> TitleSceneController::CheckTermsAndPrivacyPolicyOfAgreement() {
    const DestinationPointInformation& guide = DestinationPointInformation::Get();
    Foundation::SettingGroup& agreements = Foundation::PlayerSettings::Group("LocalAgreements");
    Foundation::StringSetting& terms = agreements.GetString("TermsOfAgreementHash");
    Foundation::StringSetting& privacy = agreements.GetString("PrivacyPolicyOfAgreementHash");
    // An empty current hash is never accepted. A player who has agreed to nothing has an empty
    // stored value, which would equal it and skip the dialog.
    const auto isAccepted = [](const Foundation::StringSetting& accepted, const std::string& current) {
        return !current.empty() && accepted.Value() == current;
    };
    // Both hashes must match. A change in one document brings the dialog back, and agreeing there
    // stores both anew.
    if (isAccepted(terms, guide.TermsHash()) && isAccepted(privacy, guide.PrivacyPolicyHash()))
        co_return true;

    const int32_t button = co_await DialogEvent::ShowAsync(
        {.MasterDialogNotificationId = TermsDialogId,
         .MasterButtonIds = {CommonButton::Cancel, TermsAgreementBody::AgreementButtonId},
         .DefaultButton = CommonButton::Cancel,
         .DialogBody = &Instantiate(_termsAgreementBody)->Object()});
    // Cancel, or any other way out of the dialog, leaves the stored hashes as they were, so the
    // next tap asks again.
    const bool agreed = button == TermsAgreementBody::AgreementButtonId;
    if (agreed) {
        terms.SetValue(guide.TermsHash());
        privacy.SetValue(guide.PrivacyPolicyHash());
        agreements.Save();
        Preferences::Save();
    }
    co_await NextFrame();
    co_return agreed;
}

Routine<TitleSceneController::RestoreResult> TitleSceneController::DoRestoreSequence() {
    using namespace ServiceTransferConstants;
    const LinkAuthUtil::DeepLinkInfo link = LinkAuthUtil::GetDeepLinkInfo();
    if (link.Kind.empty()) {
        // The old app is offered to a device without a link account, when this build is not the
        // old app itself and the old one is installed.
        const bool mayHaveAccountThere = !LinkAuth::Get().HasLinkDeviceToken() &&
                                         BuildInformation::Load().Scheme != OldAppScheme &&
                                         Apps::IsInstalled(OldAppPackageName);
        // The question is asked only if the first test passes. Cancel is not an error: the title
        // goes on with an ordinary login.
        if (!mayHaveAccountThere ||
            !co_await ShowDialogDouble(OldAppDialogId, CommonButton::Cancel, OpenAppButtonId))
            co_return RestoreResult::NothingToDo;
        Apps::Open(std::string(OldAppScheme) + "://");
        co_return RestoreResult::LaunchOldApp;
    }
    // The token of an earlier link may still be there.
    if (link.Kind != LinkAuthUtil::RestoreKind) co_return RestoreResult::NothingToDo;

    // The wording depends on what is at stake: with an account to lose, the question is whether to
    // replace it. In both the refusing button comes first and is the default.
    const bool wanted =
        co_await (LinkAuth::Get().HasAccountToLose()
                      ? ShowDialogDouble(RestoreOverDialogId, KeepAccountButtonId, ReplaceAccountButtonId)
                      : ShowDialogDouble(RestoreHereDialogId, CommonButton::Cancel, RestoreButtonId));
    if (!wanted) co_return RestoreResult::NothingToDo;

    NowLoadingView::Show();
    Log::Info("LinkAuth : RestoreLinkAccountWithToken.");
    const auto result = (co_await LinkAuth::Get().RestoreLinkAccountWithToken(link.Token)).Result;
    // At once: the device has the other account now, also if the game ends over the dialog.
    if (result.IsSuccess()) AccountAgent::Get().MarkRestored();
    co_await ShowDialogSingle(RestoreDialogId(result.Code()), result.CodeValue(),
                              result.IsSuccess() ? CommonButton::Ok : CommonButton::ToTitle);
    // The dialog above has told the outcome either way, so the caller needs only to know whether
    // to go on.
    co_return result.IsSuccess() ? RestoreResult::Restored : RestoreResult::MoveToErrorScene;
}

Routine<> TitleSceneController::TellOfFailedLogin(LoginResult login) {
    NowLoadingView::Hide();
    // The result itself serves as the dialog's id, so a new LoginResult value needs a dialog of
    // the same number.
    DialogEvent dialog{
        .DisplayPriority = DisplayPriority::System,
        .MasterDialogNotificationId = login.Result,
        .MasterButtonIds = {login.Result == LoginResult::Banned ? ContactButtonId : CommonButton::ToTitle},
        .DefaultButton = CommonButton::ToTitle};
    // The text for a ban gets no code, while the other failures show theirs, or the default if
    // none was given.
    if (login.Result != LoginResult::Banned) dialog.CommentFormatParameter = {login.ErrorCode};
    // The default button is ToTitle even for a ban, so the contact page opens only when its own
    // button is pressed.
    if (co_await DialogEvent::ShowAsync(std::move(dialog)) == ContactButtonId)
        Apps::Open(DestinationPointInformation::Get().ContactUrl());
}

// The agents still have the link's session of the first login.
Routine<bool> TitleSceneController::DoReconnectSequence() {
    _supportMenuButton->SetInteractable(false);
    Log::Info("Start to reconnect to server");
    Log::Info("メンテナンス中チェック");
    // The short path is for a login that can simply be taken up again. Maintenance, a waiting
    // restore or an unfinished tutorial returns false, and Run then shows the general error.
    if (co_await MaintenanceStateChecker::Check() || LinkAuthUtil::HasRestoreToken()) co_return false;
    if (!co_await DoCheckTutorialProgress()) co_return false;
    // A refusal is the end of this login, not a line that was lost.
    Director().IgnoreDisconnectMessageOneTime();
    if (!co_await DoConnectSequence()) {
        // The failed connection has cleared the link's session, so a new login tells whether the
        // account is still here. Success means that only the line was at fault, which Run reports
        // as a general error. Any other result has already been explained in a dialog.
        if (co_await DoAccountLoginSequence() == AccountResult::Success) co_return false;
        // The player has read why, and needs no second word.
        Director().MoveToErrorSceneDirect();
        co_return true;
    }
    // Once connected, a lost line has to be reported again while the login runs.
    Director().HeedDisconnectMessages();
    if ((co_await DoLoginSequence()).Result != LoginResult::Success) co_return false;
    Log::Info("Succeeded to reconnect to server");
    MoveToNextScene();
    co_return true;
}

void TitleSceneController::MoveToNextScene() {
    // The line may have dropped since the login succeeded. Fail changes the scene itself, so
    // DoReconnectSequence may still return true after this.
    if (!Need(ConnectAgent::Get()).IsConnected()) return Fail();
    if (AccountAgent::Get().IsTutorialCompleted()) {
        Director().MoveToMainScene();
    } else {
        Director().MoveToTutorialScene();
    }
}

Routine<> TitleSceneController::ShowDialogSingle(int32_t dialogId, int32_t errorCode, int32_t buttonId) {
    NowLoadingView::Hide();
    co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::System,
                                     .MasterDialogNotificationId = dialogId,
                                     .CommentFormatParameter = {errorCode},
                                     .MasterButtonIds = {buttonId},
                                     .DefaultButton = buttonId});
}

// True for the second button alone. Closing the dialog in another way counts as the first, so
// callers put the choice that changes nothing first.
Routine<bool> TitleSceneController::ShowDialogDouble(int32_t dialogId, int32_t firstButtonId,
                                                     int32_t secondButtonId) {
    NowLoadingView::Hide();
    co_return secondButtonId ==
        co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::System,
                                         .MasterDialogNotificationId = dialogId,
                                         .MasterButtonIds = {firstButtonId, secondButtonId},
                                         .DefaultButton = firstButtonId});
}

Routine<> TitleSceneController::AskWhetherToQuit() {
    _state = State::ShowAppQuitDialog;
    // The full name is needed: without it the call would find this method and start it again.
    const bool quits = co_await Tovanel::Events::AskWhetherToQuit();
    // The download may have ended meanwhile, and the login begun.
    if (_state == State::ShowAppQuitDialog) _state = State::Idle;
    // The state is put right before this, as the routine goes on when the player chooses to stay.
    if (quits) Loop::Quit();
}

Routine<> TitleSceneController::OnClickSupportMenuButton() {
    if (_state != State::Idle) co_return;
    // Keeps the back key from asking about quitting while the window is open, and a second click
    // from opening it twice.
    _state = State::ShowSupportWindow;
    co_await OpenWindow("SupportMenuUI", this);
    // Back to Idle only from this window's own state. If another step has set Busy in the
    // meantime, that stands, and the title does not take input in the middle of it.
    if (_state == State::ShowSupportWindow) _state = State::Idle;
}

}
