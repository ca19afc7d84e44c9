/*
 * Takes the player through four steps that the title scene calls in order: the link login, the
 * patch download, the connection to the game server and the login with a character. Each step
 * returns a result and leaves the change of scene to its caller. The link login hands its session
 * token to the agents, which the connection then needs, and the character login needs that
 * connection. A reconnect uses the same steps but skips the download, and makes a link login only
 * when the connection fails.
 */
#include "account/LinkAuthUtil.h"
#include "account/PurchaseUtil.h"
#include "app/scenes/SceneRoutines.h"
#include "app/scenes/title/TitleSceneController.h"
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/NowLoadingView.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/Races.h"
#include "data/patch/PatchDownloadAgent.h"
#include "network/http/AccountEndpoints.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "platform/frame/Random.h"
#include "platform/motion/Animation.h"
#include "platform/system/Folders.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/OpenWindow.h"

// The title's steps from the account link to the selected character.
namespace App {

using namespace Platform;
using namespace Tovanel::UI;
using ::Network::ChatConnectAgent;
using ::Network::ConnectAgent;
using Tovanel::Events::CommonButton;
using Tovanel::Events::DialogEvent;
using Tovanel::Events::DisplayPriority;

namespace {

constexpr double LongestConnection = 45;  // seconds

// The player makes his own in the tutorial.
std::optional<CharacterLook> GetRandomAvatarInfo() {
    // The upper bound has to be exclusive, as the preset index below relies on too: 0 to 4 gives
    // Man and 5 to 9 Woman, an even chance.
    const Types::Race race = Random::Range(0, 10) < 5 ? Types::Race::Man : Types::Race::Woman;
    const auto* const row = Data::Master().RaceInfoTable->Find(race);
    // Without presets there would be no valid index to draw, so the caller gets nothing and
    // reports FailedToCreateAvatarInfo.
    if (!row || row->CharacterCreateInfo.AvatarPresets.empty()) return std::nullopt;
    const auto& presets = row->CharacterCreateInfo.AvatarPresets;
    const auto& preset = presets[size_t(Random::Range(0, int32_t(presets.size())))];
    return CharacterLook{race,
                         {.FaceId = preset.MasterFaceId,
                          .EyeColorId = preset.MasterEyeColorId,
                          .HairId = preset.MasterHairId,
                          .HairColorId = preset.MasterHairColorId,
                          .SkinColorId = preset.MasterSkinColorId}};
}

// The reason of a rejection, which the log has then; else null.
Routine<std::exception_ptr> Attempt(Foundation::Promise<> step) {
    // The rejection comes back as a value, so a caller can choose its LoginResult with a plain
    // test instead of a catch.
    const std::exception_ptr reason = co_await WaitForPromise(step);
    if (reason) Log::Error(Describe(reason));
    co_return reason;
}

// Matches a failed request of exactly this code type. Any other exception gives nothing, so
// callers can try one type after another or put in a default.
template <class Code>
std::optional<int64_t> CodeOf(const std::exception_ptr& reason) {
    const auto* const failed = ErrorAs<RequestFailedException<Code>>(reason);
    return failed ? std::optional(int64_t(failed->Error)) : std::nullopt;
}

}

Routine<TitleSceneController::AccountResult> TitleSceneController::DoAccountLoginSequence() {
    NowLoadingView::Show();
    Log::Info("LINKアカウント作成/取得(本番)");
    auto login = co_await LinkAuthUtil::Login();
    // Goes round until the login brings something other than a lost account. That may still be
    // another failure, which the test after the loop handles.
    while (LinkAuthUtil::IsAccountLost(login.Result)) {
        const bool isChosen = co_await OfferOtherAccount(LinkAuthUtil::HasAccountMoved(login.Result));
        // The way back into the field is the former account's: another one begins at the title.
        if (!isChosen || Need(SceneDirector::Get()).IsRelogin) co_return AccountResult::Declined;
        login = co_await LinkAuthUtil::Login();
    }
    if (!login.Result.IsSuccess()) {
        co_await ShowDialogSingle(LinkAuthUtil::LoginErrorDialogId(login.Result.Code()),
                                  login.Result.CodeValue(), CommonButton::ToTitle);
        co_return AccountResult::Failure;
    }
    // Both agents get the token here, before DoConnectSequence opens the connection.
    Need(ConnectAgent::Get()).SetLinkSessionToken(login.Value);
    Need(ChatConnectAgent::Get()).SetLinkSessionToken(login.Value);

    // The game is played without a store too.
    const QuelorLink::LinkResult store = co_await PurchaseUtil::Initialize();
    Log::Info(store.IsSuccess() ? "LinkPurchaseUtil.Initialize - 成功"
                                : Format("LinkPurchaseUtil.Initialize - 失敗 {0}({1})", store.CodeName(),
                                         store.CodeValue()));
    co_return AccountResult::Success;
}

// False when the player would rather mend the file, or play on the other device.
Routine<bool> TitleSceneController::OfferOtherAccount(bool hasMoved) {
    constexpr int32_t isLost = 8000011, isElsewhere = 8000013, restore = 700010004, beginAnew = 700000003;
    constexpr int32_t isSure = 8000012, yes = 700010005;
    NowLoadingView::Hide();
    // After a loss in the field it covers the title, and would cover the window for a restore.
    if (LoadingScreenController& loading = Need(LoadingScreenController::Get()); loading.IsShowing()) {
        co_await loading.Hide();
        co_await UIManagerUtility::DoFadeIn(0.25f);
    }
    // A button other than the two offered counts as declining, and then nothing on the device is
    // changed.
    const int32_t button =
        co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::System,
                                         .MasterDialogNotificationId = hasMoved ? isElsewhere : isLost,
                                         .CommentFormatParameter = {Folders::Data() + "/log.txt"},
                                         .MasterButtonIds = {beginAnew, restore}});
    if (button == restore) {
        // The outcome of the restore window is not looked at here: the caller logs in again, and
        // that login shows whether the account is back.
        co_await OpenWindow(_restoreWindow);
    } else if (button != beginAnew) {
        co_return false;
    } else if (co_await ShowDialogDouble(isSure, CommonButton::Cancel, yes)) {
        // Token, account flag and last login go together, and after a second question, because the
        // former account can't be reached from this device once they are gone. Left behind, any
        // one of them would still speak of that account at the next login.
        QuelorLink::LinkAuth::Get().ClearLinkDeviceToken();
        Need(ConnectAgent::Get()).SetAccountExists(false);
        AccountAgent::Get().ForgetLastLogin();
    }
    // Reached also when the player cancels the second question. Nothing has been cleared then, so
    // the caller logs in again and repeats the offer if the account is still lost.
    NowLoadingView::Show();
    co_return true;
}

Routine<TitleSceneController::AssetDownloadResult> TitleSceneController::DoDownloadAssets() {
    auto& patch = Tovanel::Network::PatchDownloadAgent::Get();
    Busy busy;
    // Must come before HasPatch is asked. It also runs for players who go on to the tutorial and
    // see no download dialog here.
    co_await patch.GetDownloadSizeAsync();
    busy.Hide();
    // The tutorial fetches it while it is played.
    if (!AccountAgent::Get().IsRestored() && !co_await DoCheckTutorialProgress())
        co_return AssetDownloadResult::Complete;
    if (!patch.HasPatch()) co_return AssetDownloadResult::Complete;

    NowLoadingView::Hide();
    // Stays false when the dialog ends without a yes, which makes the result Cancel. The title
    // then ends without the extra dialog that it shows for a Failure.
    bool confirmed = false;
    co_await patch.ShowDownloadConfirmDialog(WhileAlive(*this, [&] { confirmed = true; }), {});
    if (!confirmed) co_return AssetDownloadResult::Cancel;

    // Idle lets the back key ask about quitting during the download. Busy shuts that off again
    // before the login goes on.
    _state = State::Idle;
    const WindowExit exit = co_await OpenWindow(_downloadStandbyWindow);
    _state = State::Busy;
    // The window may close without a value, for which the pointer is null. That counts as a
    // failure, just like a false.
    const bool* const downloaded = exit.Value<bool>();
    co_return downloaded && *downloaded ? AssetDownloadResult::Complete : AssetDownloadResult::Failure;
}

Routine<bool> TitleSceneController::DoCheckTutorialProgress() {
    // Both callbacks finish the same Later, since the wait below would not end if one of them left
    // it open. A failed query answers false, so the player is treated as one whose tutorial is not
    // done.
    const Later<bool> completed;
    AccountAgent::Get().CheckLastLoginCharacterHasCompletedTutorial().Then(
        [completed](bool answer) { completed.Finish(answer); },
        [completed](std::exception_ptr reason) {
            // Before a first login there is nobody to ask about, which is no trouble.
            if (AccountAgent::Get().HasLastLoginSearchCode()) Log::Warning(Describe(reason));
            completed.Finish(false);
        });
    co_return co_await completed;
}

Routine<bool> TitleSceneController::DoConnectSequence() {
    ConnectAgent& agent = Need(ConnectAgent::Get());
    // By itself it would ask a silent server for two minutes.
    const Animation patience =
        CallAfter(LongestConnection, [&agent] { agent.Disconnect(); }).RealTime().Target(this);
    bool connected = false;
    co_await agent.StartConnect([&](bool success) { connected = success; });
    // Without this the timer would go on after a success: a connection made after 10 seconds would
    // be cut 35 seconds later.
    patience.Kill();
    // The account may have moved to another device, which only a new login to the link would tell.
    if (!connected) QuelorLink::LinkAuth::Get().ClearLinkSessionToken();
    co_return connected;
}

Routine<TitleSceneController::LoginResult> TitleSceneController::DoLoginSequence() {
    using ListCode = Types::CharacterListResultCode;
    AccountAgent& account = AccountAgent::Get();
    Log::Info("Start login sequence.");
    if (const std::exception_ptr reason = co_await Attempt(account.Startup())) {
        // A failure of another type has no list code and becomes Unknown. Banned is singled out
        // because its dialog offers a way to contact support.
        const int64_t code = CodeOf<ListCode>(reason).value_or(int64_t(ListCode::Unknown));
        co_return LoginResult{code == int64_t(ListCode::Banned) ? LoginResult::Banned : LoginResult::Unknown,
                              code};
    }

    // A new account has no character yet, and the selection below takes the front of the list,
    // which must not be empty.
    if (!account.IsContainsCharacters()) {
        const std::optional<CharacterLook> look = GetRandomAvatarInfo();
        if (!look) co_return LoginResult{LoginResult::FailedToCreateAvatarInfo};
        const std::string name = Data::Master().CommonParametersTable->StarterCharacterName();
        // A failure without a code of this type is reported with 0.
        if (const std::exception_ptr reason = co_await Attempt(account.CreateCharacter(name, *look)))
            co_return LoginResult{LoginResult::FailedToCreateCharacter, CodeOf<int64_t>(reason).value_or(0)};
    }

    Log::Info("Start to select character.");
    const std::exception_ptr reason =
        co_await Attempt(account.SelectCharacter(account.ContainsCharacters()->front()));
    // The default result has to mean Success, as callers go on to the next scene with that value
    // alone.
    if (!reason) co_return LoginResult{};
    // The type of the code tells where the selection failed: a plain number means the client's
    // side, the tutorial request's error the server's. A reason of neither type ends as Unknown.
    if (const auto code = CodeOf<int64_t>(reason))
        co_return LoginResult{LoginResult::FailedToSelectCharacterInClient, *code};
    if (const auto code = CodeOf<::Network::TutorialProgressGet::Error>(reason))
        co_return LoginResult{LoginResult::FailedToSelectCharacterInServer, *code};
    co_return LoginResult{LoginResult::Unknown};
}

}
