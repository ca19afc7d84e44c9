/*
 * Moves the game from scene to scene and turns fatal errors into one dialog followed by the
 * current scene's error exit. Network failures, unknown messages and direct callers meet in
 * MoveToErrorSceneAsync, where _movingToErrorScene keeps a second dialog away. When the dialog is
 * answered, LeaveAfterDialog waits for any loading to end and leaves if the scene now current has
 * failed. An account restore link takes the same exit after a dialog of its own.
 * SceneState::OnLeave clears the failure flags, so they speak of the current scene.
 */
#include "app/session/SceneDirector.h"

#include "account/LinkAuthUtil.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/NowLoadingView.h"
#include "data/events/DialogEvents.h"
#include "network/http/WebApi.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Scene.h"
#include "platform/system/System.h"
#include "ui/framework/overlays/FadeView.h"

namespace App {

using namespace Network;
using namespace Platform;
using namespace Tovanel::Events;

COMPONENT(SceneDirector);

namespace {

constexpr int32_t HttpFailedDialogId = 803000000, DisconnectedDialogId = 804000000;
constexpr int32_t UnknownMessageDialogId = 900000000, RestoreLinkDialogId = 700010014;

// The one button is also the default.
DialogEvent SystemDialog(int32_t id, SceneDirector::Parameters parameters, int32_t buttonId) {
    return {.DisplayPriority = DisplayPriority::System,
            .MasterDialogNotificationId = id,
            .CommentFormatParameter = std::move(parameters),
            .MasterButtonIds = {buttonId},
            .DefaultButton = buttonId};
}

}

void SceneState::Take(SceneExit exit) {
    if (const StateLink* link = Exit(exit)) Follow(*link, Now);
}

void SceneState::OnLeave() {
    // A failure belongs to the scene that raised it. If that scene is left while its dialog is up,
    // LeaveAfterDialog finds _hasFailed false and the new scene stays.
    if (SceneDirector::HasInstance())
        SceneDirector::Get()->_hasFailed = SceneDirector::Get()->_isWayOut = false;
}

void SceneDirector::OnCreated() {
    EngineSingleton::OnCreated();
    MakePersistent();
    System::OnPause += Bind<&SceneDirector::OnApplicationPause>(this);
}

// ConnectAgent has to exist by now.
void SceneDirector::Initialize() {
    _ignoreDisconnectOnce = false;
    Need(ConnectAgent::Get()).OnDisconnected += Bind<&SceneDirector::OnNetworkDisconnect>(this);
    WebApi::Get().OnWebApiRequestFailed += Bind<&SceneDirector::OnHttpRequestFailed>(this);
    GameServer::Instance().HookOnUnknownMessage(Bind<&SceneDirector::OnReceiveUnknownMessage>(this));
}

SceneState& SceneDirector::Current() const {
    return Need(Need(Need(Object().Get<StateMachine>()).Current()).Get<SceneState>());
}

void SceneDirector::BeginAnew(SceneExit exit) {
    // Asked before anything changes: for an exit that the scene lacks, the flags and the loading
    // screen stay as they are.
    if (!Current().Exit(exit)) return;
    IsRelogin = IsTutorial = false;
    // A silent re-login has brought it, and nobody there would take it away.
    if (auto* loading = Tovanel::UI::LoadingScreenController::Get(); loading && loading->IsShowing())
        Start(loading->Hide());
    Current().Take(exit);
}

void SceneDirector::MoveToErrorScene(int32_t dialogNotificationId, Parameters messageFormatParameter,
                                     int32_t buttonId) {
    // With no director to run the routine, or with the game already quitting, the error is logged
    // and no dialog is shown.
    if (!HasInstance() || Loop::IsQuitting())
        return Log::Error(Format("Fatal error {0}, and no scene to leave", dialogNotificationId));
    Get()->Start(MoveToErrorSceneAsync(dialogNotificationId, std::move(messageFormatParameter), buttonId));
}

Routine<> SceneDirector::MoveToErrorSceneAsync(int32_t dialogNotificationId,
                                               Parameters messageFormatParameter, int32_t buttonId) {
    SceneDirector& director = Need(Get());
    // What still comes from a scene that is being left is over with it.
    if (director._isWayOut && director.Current()._isLoading) co_return;
    // The dialog that is up may be about an earlier scene; whoever closes it leaves this one all the same.
    director._hasFailed = true;
    // A further failure while a dialog is up still sets _hasFailed above, but ends here. So if
    // scene A fails, gives way to B, and B fails too, the one dialog leads out of B.
    if (std::exchange(director._movingToErrorScene, true)) co_return;
    // This overrides the button the caller chose, to match the re-login that
    // MoveToErrorSceneDirect will ask for.
    if (director.Current().isReconnect) buttonId = CommonButton::Reconnect;
    // It is told over the scene, not over the dark of a fade, and nothing loads meanwhile.
    director.Start(Tovanel::UI::UIManagerUtility::DoFadeIn(0.25f));
    Tovanel::UI::NowLoadingView::Hide();
    DialogEvent dialog = SystemDialog(dialogNotificationId, std::move(messageFormatParameter), buttonId);
    // Whoever waits for this may be gone with his scene by then.
    dialog.OnClick =
        WhileAlive(director, [&director](int32_t) { director.Start(director.LeaveAfterDialog()); });
    co_await DialogEvent::ShowAsync(std::move(dialog));
}

void SceneDirector::MoveToErrorSceneDirect() {
    // MoveToErrorSceneAsync has hidden the mark for its dialog; under a loading screen that is
    // still up it comes back.
    if (auto* loading = Tovanel::UI::LoadingScreenController::Get(); loading && loading->IsShowing())
        Tovanel::UI::NowLoadingView::Show();
    TakeErrorExit(Current().isReconnect);
}

// Of two scenes that load at once the wrong one might come last.
Routine<> SceneDirector::UntilLoaded() {
    co_await Until([this] { return !Current()._isLoading; });
}

Routine<> SceneDirector::LeaveAfterDialog() {
    // The flag is given up after the wait, so that errors during the loading raise no new dialog,
    // and _hasFailed is read last, when the scene that counts is known.
    co_await UntilLoaded();
    _movingToErrorScene = false;
    if (_hasFailed) {
        MoveToErrorSceneDirect();
    } else {
        Log::Info("Aleady change error scene.");
    }
}

void SceneDirector::TakeErrorExit(bool isRelogin) {
    // A call that failed before the clean-up has begun would raise a second dialog.
    WebApi::Get().EndSession();
    IsRelogin = isRelogin;
    IsTutorial = false;
    Current().Take(SceneExit::Error);
    // Set after Take, because leaving the old scene clears it in OnLeave. While the scene entered
    // this way is loading, it makes MoveToErrorSceneAsync drop late errors.
    _isWayOut = true;
}

void SceneDirector::OnNetworkDisconnect() {
    // One announced disconnect uses the flag up; the next is an error again.
    if (std::exchange(_ignoreDisconnectOnce, false)) return Log::Info("ネットワークが切断されました");
    Log::Error("ネットワークが切断されました");
    MoveToErrorScene(DisconnectedDialogId);
}

void SceneDirector::OnHttpRequestFailed(int64_t httpStatusCode) {
    Log::Error(Format("WebApiのリクエストに失敗しました : StatusCode : {0}", httpStatusCode));
    MoveToErrorScene(HttpFailedDialogId);
}

void SceneDirector::OnReceiveUnknownMessage(const std::string& functionId) {
    // The error is reported before the connection is cut, so that its dialog comes ahead of one
    // about the disconnect.
    MoveToErrorScene(UnknownMessageDialogId,
                     {"不明なメッセージを受信しました。\n <" + functionId + "> \n (プロトコルずれているよ)"});
    Need(ConnectAgent::Get()).Disconnect();
}

void SceneDirector::OnApplicationPause(bool paused) {
    // A restore link may have been opened while the game was in the background, so it is looked
    // for on return.
    if (!paused && LinkAuthUtil::Initialized()) Start(LookForRestoreLink());
}

Routine<> SceneDirector::LookForRestoreLink() {
    const std::string kind = co_await LinkAuthUtil::AcceptUrl();
    // The order of the two tests matters: a link of another kind must not set the flag, since
    // nothing would clear it. If an error dialog is already up, the restore link gives way to it.
    if (kind != LinkAuthUtil::RestoreKind || std::exchange(_movingToErrorScene, true)) co_return;
    co_await DialogEvent::ShowAsync(SystemDialog(RestoreLinkDialogId, {}, CommonButton::Ok));
    co_await UntilLoaded();
    // Errors during this dialog and the wait have only set _hasFailed. It need not be read, as the
    // scene is left in any case.
    _movingToErrorScene = false;
    // Armed before leaving, so that a disconnect that follows is logged without a dialog.
    IgnoreDisconnectMessageOneTime();
    // False even in a scene with isReconnect: after a restore the scenes are walked in full, not
    // as a quick re-login.
    TakeErrorExit(false);
}

}
