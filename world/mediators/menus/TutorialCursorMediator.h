#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>

#include "platform/core/Enum.h"
#include "platform/scene/SceneObject.h"
#include "world/mediators/Mediator.h"

namespace World {

// Where the hand stands to the circle.
ENUM(CursorType, (BottomRight, 0), (BottomLeft, 1), (TopRight, 2), (TopLeft, 3), (TopDownArrow, 4));
ENUM(CursorSize, (Small, 0), (Medium, 1), (Large, 2), (Chat, 3));

using ShowCursorResponse = Delegate<void(int64_t cursorInstanceId)>;

// The hands that show where to tap, swipe and pinch.
struct TutorialCursorMediator : UIMediator {
    using Words = const std::string&;
    using Shown = const ShowCursorResponse&;

    Event<const glm::vec3& /*inWorld*/, Words, CursorType, Shown> NotifyShowCursorAtPosition;
    Event<SceneObject& /*headUpDisplayRoot*/, Words, CursorType, Shown> NotifyShowCursorAtUnit;
    // Nothing uses it yet.
    Event<const glm::vec2& /*onScreen*/, Words, CursorType, CursorSize, Shown>
        NotifyShowCursorAtScreenPosition;
    Event<SceneObject& /*root*/, bool /*stickWithRoot*/, const glm::vec2& /*local*/, Words, CursorType,
          CursorSize, Shown>
        NotifyShowCursorAtUI;
    Event<const glm::vec2& /*onScreen*/, Words, Shown> NotifyShowSwipeCursorAtScreenPosition,
        NotifyShowPinchCursorAtScreenPosition;
    Event<int64_t /*cursorInstanceId*/, SceneObject& /*headUpDisplayRoot*/> NotifyMoveCursorToUnit;
    Event<int64_t /*cursorInstanceId*/> NotifyHideCursor;
    Event<> NotifyClearAllCursor;
};

}
