/*
 * Moves a drop towards its target frame by frame, shrinking its body on the way, until it is close
 * enough, the curve reaches 1 or the owner is gone.
 */
#include "world/hud/drops/DropView.h"

#include "platform/core/Waits.h"

namespace World {

namespace {

constexpr float ConsumeAnimationSpeed = 4.828f, ArrivalDistanceSquared = 0.1f;

}

Routine<> DropView::FlyTo(Ref<SceneObject> target, glm::vec3 offset) {
    for (float time = 0; _owner;) {
        const glm::vec3 from = Object().WorldPosition();
        const glm::vec3 way = (target ? target : _owner)->WorldPosition() + offset - from;
        if (glm::dot(way, way) <= ArrivalDistanceSquared) co_return;
        time += ConsumeAnimationSpeed * float(Clock::GameDelta());
        // A share of the way that is left, not of the whole: at 0.25 and 10 units away, the drop
        // moves 2.5 and its body shrinks to 0.75.
        const float progress = std::clamp(consumeAnimation.At(time), 0.f, 1.f);
        Object().SetWorldPosition(from + way * progress);
        SetBodyScale(1 - progress);
        // A target that runs would be a step ahead again in every frame.
        if (progress == 1) co_return;
        co_await NextFrame();
    }
}

}
