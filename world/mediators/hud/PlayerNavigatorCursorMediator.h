#pragma once

#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

// The cursor at the screen's edge that points to the character while the camera looks elsewhere.
struct PlayerNavigatorCursorMediator : UIMediator {
    Event<bool /*isLeftSide*/> NotifyShowPlayerNavigatorCursor;
    Event<> NotifyHidePlayerNavigatorCursor;
    Event<const CharacterAvatarInformation&> NotifyUpdatePlayerFaceIcon;
    Event<float> NotifyUpdatePlayerNavigatorCursorDistance;
    Request<void()> RequestMoveCameraBackToPlayer;
};

}
