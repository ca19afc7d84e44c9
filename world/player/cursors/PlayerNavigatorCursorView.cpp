/*
 * Draws the cursor at the screen's edge that stands for the player's character out of view. After
 * the mediator has registered, four notifications drive it: show on a side, hide, a new face and a
 * new distance. Showing and hiding switch only the canvas, so face and distance can be updated
 * while it is hidden. A tap goes back through the same mediator as a request to return the camera.
 */
#include "network/records/Characters.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/helpers/UsualUtility.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/mediators/hud/PlayerNavigatorCursorMediator.h"

namespace World {

namespace {

using namespace Tovanel::UI;

struct Style {
    float CursorRotation;  // degrees
    glm::vec2 Anchor, Position;
};
// The two sides mirror each other. As the anchor is also used as the pivot, the cursor's outer
// edge sits 64 units inside the left or right edge, at half height.
constexpr Style LeftSideStyle{90, {0, 0.5f}, {64, 0}}, RightSideStyle{270, {1, 0.5f}, {-64, 0}};

// The player's face at the edge of the screen behind which the character is. A tap brings the camera back.
class PlayerNavigatorCursorView final : public UIBehaviour {
  public:
    FIELDS_AFTER(UIBehaviour, _canvas, _cursorRoot, _cursor, _backToPlayerButton, _faceIcon, _loadingIconRoot,
                 _distanceText);

    void OnCreated() override {
        Wire(_backToPlayerButton, [this] {
            // A tap while the cursor is hidden must not move the camera.
            if (_canvas->IsEnabled()) _navigator->RequestMoveCameraBackToPlayer();
        });
    }

    void OnStart() override { _registering.Start(*this, Register()); }

    void OnEnd() override {
        // The waiting routine is stopped first, so it cannot subscribe after the receiver has been
        // unregistered.
        _registering.Stop();
        _navigator.Unregister();
    }

  private:
    Routine<> Register() {
        // The mediator may not be registered yet when the view starts; the subscriptions have to
        // wait for it.
        co_await _navigator.Registered();
        using Mediator = PlayerNavigatorCursorMediator;
        using View = PlayerNavigatorCursorView;
        _navigator.Hear(&Mediator::NotifyShowPlayerNavigatorCursor,
                        Bind<&View::OnReceiveShowPlayerNavigatorCursorNotify>(this));
        _navigator.Hear(&Mediator::NotifyHidePlayerNavigatorCursor,
                        Bind<&View::OnReceiveHidePlayerNavigatorCursorNotify>(this));
        _navigator.Hear(&Mediator::NotifyUpdatePlayerFaceIcon,
                        Bind<&View::OnReceiveUpdatePlayerFaceIconNotify>(this));
        _navigator.Hear(&Mediator::NotifyUpdatePlayerNavigatorCursorDistance,
                        Bind<&View::OnReceiveUpdatePlayerNavigatorCursorDistanceNotify>(this));
    }

    void OnReceiveShowPlayerNavigatorCursorNotify(bool isLeftSide) {
        const Style& style = isLeftSide ? LeftSideStyle : RightSideStyle;
        // Everything is placed before the canvas is enabled, so the cursor does not appear at its
        // former side first.
        _cursor->SetLocalEuler({0, 0, style.CursorRotation});
        _cursorRoot->SetAnchors(style.Anchor, style.Anchor);
        _cursorRoot->SetPivot(style.Anchor);
        _cursorRoot->SetAnchoredPosition(style.Position);
        _canvas->SetEnabled(true);
    }

    void OnReceiveHidePlayerNavigatorCursorNotify() { _canvas->SetEnabled(false); }

    void OnReceiveUpdatePlayerFaceIconNotify(const CharacterAvatarInformation& avatarInfo) {
        // Setup comes first, since the routine started next watches the icon's work.
        _faceIcon->Setup(AvatarDataConverter::ToAvatar(avatarInfo));
        _loadingFace.Start(*this, StandInForFace());
    }

    // Covers the face with the loading icon while it is being made. If the work ends without a
    // texture, the loading icon stays in place of an empty face.
    Routine<> StandInForFace() {
        _loadingIconRoot->SetActive(true);
        co_await Until([this] { return !_faceIcon->IsWork(); });
        _loadingIconRoot->SetActive(!Need(_faceIcon->Object().GetBelow<RawImage>()).GetTexture());
    }

    void OnReceiveUpdatePlayerNavigatorCursorDistanceNotify(float distance) {
        _distanceText->SetText(UsualUtility::GetDistanceText(distance));
    }

    Ref<Canvas> _canvas;
    Ref<Rectangle> _cursorRoot;
    Ref<SceneObject> _cursor, _loadingIconRoot;
    Ref<UIButton> _backToPlayerButton;
    Ref<FaceIconView> _faceIcon;
    Ref<TextElement> _distanceText;
    Receiver<PlayerNavigatorCursorMediator> _navigator;
    RoutineSlot _registering, _loadingFace;
};
COMPONENT(PlayerNavigatorCursorView);

}

}
