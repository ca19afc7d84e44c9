#pragma once

#include "platform/core/Color.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/Asset.h"
#include "ui/framework/graph/UITransitionDestination.h"
#include "world/ecs/components/MenuType.h"

namespace Tovanel::UI {

// One card of the main menu.
struct MenuInfo {
    World::MenuType MenuType{};
    bool IsActive = true;
    // The lowest is in front.
    int32_t SortPriority = 0;
    UITransitionDestination TransitionTo;

    // On its head.
    std::string Title;
    Platform::Asset<Platform::Sprite> Icon;
    Platform::Color IconColor{1};
    // The address of what it shows until its content has been seen.
    std::string DefaultTexture;

    FIELDS(AS(MenuType, "menu"), AS(IsActive, "active"), AS(SortPriority, "priority"), AS(TransitionTo, "to"),
           AS(Title, "title"), AS(Icon, "icon"), AS(IconColor, "color"), AS(DefaultTexture, "picture"));
};

}
