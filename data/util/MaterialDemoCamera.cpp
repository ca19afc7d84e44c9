/*
 * Spreads the targets over a grid once, then circles the camera around the current one and moves
 * on after each interval, starting over behind the last. Target is null for an empty list or slot,
 * and the camera then circles the origin. TurnTable turns its own object.
 */
#include "data/util/MaterialDemoCamera.h"

#include <algorithm>

#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Rotation.h"
#include "platform/text/TextElement.h"

namespace MaterialsDemo {

COMPONENT(MaterialDemoCamera);
COMPONENT(TurnTable);

void MaterialDemoCamera::OnCreated() {
    // At least 1, since it divides below. With 3 in a row and a spacing of 20, target 5 stands at
    // (20, 0, 40).
    const int32_t row = std::max(size, 1);
    for (int32_t i = 0; i < int32_t(targets.size()); ++i) {
        if (targets[i]) targets[i]->SetWorldPosition(spacing * glm::vec3(i / row, 0, i % row));
    }
    if (SceneObject* const target = Target(); target && objectNameLabel)
        objectNameLabel->SetText(target->Name());
}

void MaterialDemoCamera::OnUpdate() {
    const auto seconds = float(Clock::GameDelta());
    if (!targets.empty() && (_elapsedTime += seconds) >= interval) {
        _elapsedTime = 0;
        _current = (_current + 1) % targets.size();
    }
    SceneObject* const target = Target();
    if (target && objectNameLabel) objectNameLabel->SetText(target->Name());
    const glm::vec3 focus = target ? target->WorldPosition() : glm::vec3(0);
    // At a speed of 0.0625 a full turn takes 16 seconds, so an interval of 8 shows half of it.
    _direction = FromEuler({0, seconds * speed * 360, 0}) * _direction;
    glm::vec3 place = focus + _direction * distance;
    // Replaces the target's own height: 0.5 * 20 puts the camera at 10.
    place.y = inclination * distance;
    Object().SetWorldPosition(place);
    Object().LookAt(focus + glm::vec3(0, height, 0));
}

SceneObject* MaterialDemoCamera::Target() const {
    return _current < targets.size() ? targets[_current].Get() : nullptr;
}

void TurnTable::OnUpdate() {
    Object().SetLocalRotation(Object().LocalRotation() * FromEuler(speed * float(Clock::GameDelta())));
}

}
