/*
 * Drives the cursor that points to the player's character when the camera does not show it.
 * Visibility changes show or hide the cursor, and movements of the character or the camera update
 * the distance while it is out of sight. A finished build of the character's view supplies the
 * face. In the other direction, the mediator's request sends the camera back. Player and camera
 * nodes arrive separately, so the handlers check for what they need.
 */
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/mediators/hud/PlayerNavigatorCursorMediator.h"

namespace World {

namespace {

// Tells the cursor at the screen's edge where the character is while the camera looks elsewhere.
class PlayerNavigatorCursorEngine : public Engine,
                                    public Follows<VisibleUnitNode, CameraNode>,
                                    public Steps<CharacterViewBuildInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _cursor.RequestMoveCameraBackToPlayer =
            Bind<&PlayerNavigatorCursorEngine::OnReceiveMoveCameraBackToPlayerRequest>(this);
    }

    void AddNode(VisibleUnitNode& node) override {
        if (node.ID != PlayerId()) return;
        _player = node;
        node.Keep(
            node.Visible->OnVisibleChanged.Add(Bind<&PlayerNavigatorCursorEngine::OnVisibleChanged>(this)));
        node.Keep(
            node.Transform->OnTransformChanged.Add(Bind<&PlayerNavigatorCursorEngine::TellDistance>(this)));
        // The event tells only of changes, so the present state is passed on by hand. _player must
        // be set by then, because the handler reads its position.
        OnVisibleChanged(node.Visible->IsVisible);
    }

    void AddNode(CameraNode& node) override {
        _camera = node;
        node.Keep(
            node.Transform->OnTransformChanged.Add(Bind<&PlayerNavigatorCursorEngine::TellDistance>(this)));
    }

    void Step(CharacterViewBuildInfo& built, int) override {
        if (built.UnitId != PlayerId()) return;
        const auto* const player = nodesDB.TryQueryNode<CharacterViewNode>(built.UnitId);
        // The avatar data is read from the view node, which may be absent or have none yet; the
        // icon is then left as it was.
        if (player && player->View->AvatarInfo)
            _cursor.NotifyUpdatePlayerFaceIcon.Raise(*player->View->AvatarInfo);
    }

  private:
    ThirdPersonCamera& FieldCamera() const { return *_camera->ThirdPersonCamera->ThirdPersonCamera; }

    void OnVisibleChanged(bool isVisible) {
        if (!_camera) return;
        if (isVisible) return _cursor.NotifyHidePlayerNavigatorCursor.Raise();
        // The flag means the left side: an x of 0.5 gives true, an x of 1 gives false and so the
        // right side.
        _cursor.NotifyShowPlayerNavigatorCursor.Raise(
            FieldCamera().WorldToUIPosition(_player->Transform->Position()).x < 1);
        // Without this the cursor would appear with an old distance until the character or the
        // camera next moved.
        TellDistance();
    }

    void TellDistance() {
        if (!_player || !_camera || _player->Visible->IsVisible) return;
        // Only the sideways distance counts: with the camera at x 12 and the character at x -3, 15
        // is sent, whatever their depth or height.
        _cursor.NotifyUpdatePlayerNavigatorCursorDistance.Raise(
            std::abs(_camera->Transform->Position().x - _player->Transform->Position().x));
    }

    void OnReceiveMoveCameraBackToPlayerRequest() {
        if (_camera) FieldCamera().ForceBackToTargetObject();
    }

    PlayerNavigatorCursorMediator& _cursor = Get<PlayerNavigatorCursorMediator>();
    Ref<VisibleUnitNode> _player;
    Ref<CameraNode> _camera;
};
ENGINE(PlayerNavigatorCursorEngine);

}

}
