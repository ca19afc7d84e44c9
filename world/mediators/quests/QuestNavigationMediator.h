#pragma once

#include <glm/vec3.hpp>

#include "world/mediators/Mediator.h"

namespace World {

struct QuestNavigationInfo {
    bool AutoMoving = false;  // the character is on its way there
    glm::vec3 PlayerPosition;
    glm::vec3 TargetPosition;
    bool IsDisplay = false;  // the target is in this area
};

// The arrow that leads to a quest's next goal.
struct QuestNavigationMediator : UIMediator {
    Event<bool /*canNavigate*/> NotifyShowQuestNavigation;
    Event<> NotifyHideQuestNavigation;
    Event<const QuestNavigationInfo&> NotifyUpdateViewQuestNavigation;
    Request<void()> NotifyQuestNavigationButtonClicked;
};

}
