#pragma once

#include <cstdint>

#include "world/ecs/components/MenuType.h"
#include "world/mediators/Mediator.h"

namespace World {

// When the menus may open, and which of them is open.
struct ContentsUIMediator : UIMediator {
    Event<> NotifyBlockMainMenuAccess, NotifyUnblockMainMenuAccess;
    Event<> NotifyBlockAppQuitDialogAccess, NotifyUnblockAppQuitDialogAccess;
    Event<> NotifyOpenQuestBoard, NotifyCloseMenuWindow;
    Event<int32_t /*masterQuestId*/> NotifyOpenQuestMap;

    // The screens tell the engine.
    Request<void(bool isShowingMenu)> NotifyContentsUIShowingState;
    Request<void(MenuType currentMenuType)> NotifyContentsUIOpenMenuState;
};

}
