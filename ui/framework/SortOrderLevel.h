#pragma once

#include "platform/core/Enum.h"

namespace Tovanel::UI {

// The layers of the interface. Which lies above which is the UI manager's table, not this order.
ENUM(SortOrderLevel, (GameBottom, 0), (Game, 1), (Contents, 2), (ContentsPopup, 3), (ContentsEffect, 4),
     (Fade, 5), (OverlayUI, 6), (BattleNotification, 7), (SimpleNotification, 8), (SystemDialog, 9),
     (Tutorial, 10), (ProcessingScreen, 11), (LoadingScreen, 12), (Telop, 13), (CharacterCreate, 14));

// What a root is seen with: full-screen menus, the field, or whichever of them is shown.
ENUM(CameraKind, (FullScreen, 0), (Field, 1), (Both, 2));

}
