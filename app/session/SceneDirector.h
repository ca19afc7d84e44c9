#pragma once

#include <cstdint>
#include <vector>

#include "data/events/DialogEvents.h"
#include "platform/core/Delegate.h"
#include "platform/core/Format.h"
#include "platform/scene/Singletons.h"
#include "platform/states/StateMachine.h"

namespace App {

enum class SceneExit {
    Next,
    Error,
    SelectEnvironment,
    ApplicationUpdate,
    Reboot,
    ServiceTransfer,
    ServiceClose,
    Main,
    Tutorial,
    Title
};

// A scene as a state of the director's machine.
class SceneState : public Platform::StateBehaviour {
  public:
    // Errors in this scene lead to a quick new login.
    bool isReconnect = false;
    FIELDS(isReconnect);

    // Null for an exit that this kind of scene does not have.
    virtual const Platform::StateLink* Exit(SceneExit exit) const = 0;
    void Take(SceneExit exit);
    // Fades it in, once it is the active scene.
    virtual void ShowScene() = 0;

    void OnLeave() override;

  protected:
    friend class SceneDirector;
    // From its beginning until the scene stands, or can't be had.
    bool _isLoading = false;
};

// Walks the chain of scenes. Nobody loads a scene himself: he asks for an exit of the current one, and a move
// that this one does not have does nothing.
class SceneDirector : public Platform::EngineSingleton<SceneDirector> {
  public:
    using Parameters = std::vector<Platform::FormatArgument>;
    static constexpr int32_t GeneralErrorDialogId = 800000000, AssetErrorDialogId = 5000001;

    // For whatever ends the play: a system dialog, then the error exit of the scene that has asked last.
    // While one is up, no second dialog comes.
    static void MoveToErrorScene(int32_t dialogNotificationId, Parameters messageFormatParameter = {},
                                 int32_t buttonId = Tovanel::Events::CommonButton::ToTitle);
    // Ends when the dialog has closed.
    static Platform::Routine<> MoveToErrorSceneAsync(
        int32_t dialogNotificationId, Parameters messageFormatParameter = {},
        int32_t buttonId = Tovanel::Events::CommonButton::ToTitle);
    void MoveToErrorSceneDirect();

    void MoveToNextScene() { Current().Take(SceneExit::Next); }
    void MoveToMainScene() { Current().Take(SceneExit::Main); }
    void MoveToTutorialScene() { Current().Take(SceneExit::Tutorial); }
    void MoveToTitleScene() { Current().Take(SceneExit::Title); }
    void MoveToSelectEnvironmentScene() { Current().Take(SceneExit::SelectEnvironment); }
    void MoveToApplicationUpdateScene() { Current().Take(SceneExit::ApplicationUpdate); }
    void MoveToRebootScene() { BeginAnew(SceneExit::Reboot); }
    void MoveToServiceTransferScene() { BeginAnew(SceneExit::ServiceTransfer); }
    void MoveToServiceCloseScene() { BeginAnew(SceneExit::ServiceClose); }
    void ShowCurrentScene() { Current().ShowScene(); }

    // Before the game itself ends its connection; and, once that is over, in case nothing was reported.
    void IgnoreDisconnectMessageOneTime() { _ignoreDisconnectOnce = true; }
    void HeedDisconnectMessages() { _ignoreDisconnectOnce = false; }

    // The scenes are walked behind the loading screen, without their shows.
    bool IsRelogin = false;
    // They are loaded without any fade: the tutorial's last story plays over them.
    bool IsTutorial = false;

    // Listens for the fatal errors of the network.
    void Initialize();

    void OnCreated() override;

  private:
    friend class SceneState;
    SceneState& Current() const;
    void BeginAnew(SceneExit exit);
    Platform::Routine<> UntilLoaded();
    Platform::Routine<> LeaveAfterDialog();
    void TakeErrorExit(bool isRelogin);

    void OnNetworkDisconnect();
    void OnHttpRequestFailed(int64_t httpStatusCode);
    void OnReceiveUnknownMessage(const std::string& functionId);
    void OnApplicationPause(bool paused);
    Platform::Routine<> LookForRestoreLink();

    bool _movingToErrorScene = false, _ignoreDisconnectOnce = false;
    // The current scene has asked to be left. It was entered by an error exit.
    bool _hasFailed = false, _isWayOut = false;
};

}
