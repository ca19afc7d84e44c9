/*
 * Sets an object's local rotation and position from curves, always measured from the pose it had
 * when control began. OnControlTimeStart has to run first: SetTime builds on the pose stored
 * there, and OnControlTimeStop puts it back.
 */
#include "world/views/MotionControl.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Rotation.h"

namespace World {

COMPONENT(MotionControl);

void MotionControl::OnControlTimeStart() {
    _initialRotation = Object().LocalRotation();
    _initialPosition = Object().LocalPosition();
}

void MotionControl::SetTime(double time) {
    const auto at = [time](AxisFlags mask, const Curve& x, const Curve& y, const Curve& z) {
        const auto of = [&](AxisFlags axis, const Curve& curve) {
            return int32_t(mask) & int32_t(axis) ? curve.At(float(time)) : 0;
        };
        return glm::vec3(of(AxisFlags::X, x), of(AxisFlags::Y, y), of(AxisFlags::Z, z));
    };
    if (rotationMask != AxisFlags::None) {
        const glm::vec3 turns = at(rotationMask, rotationX, rotationY, rotationZ);
        // Starting from the stored rotation instead of the current one keeps calls from adding up,
        // so time may jump or run backwards. A curve value of 0.25 gives 90 degrees.
        Object().SetLocalRotation(_initialRotation * FromEuler(360.0f * turns));
    }
    if (translationMask != AxisFlags::None)
        Object().SetLocalPosition(_initialPosition +
                                  at(translationMask, translationX, translationY, translationZ));
}

void MotionControl::OnControlTimeStop() {
    Object().SetLocalRotation(_initialRotation);
    Object().SetLocalPosition(_initialPosition);
}

}
