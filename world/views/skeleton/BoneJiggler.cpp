/*
 * Simulates a weight on a spring and turns the bone towards it after each step. A step is one
 * call, with no frame time in it.
 */
#include "world/views/skeleton/BoneJiggler.h"

#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(BoneJiggler);

void BoneJiggler::Prime() {
    constexpr int steps = 10;
    for (int i = 0; i < steps; ++i) Simulate();
}

glm::vec3 BoneJiggler::RestPosition() const {
    return Object().WorldPosition() + Object().WorldRotation() * (axis * offset);
}

void BoneJiggler::Rest() {
    _dynamicPosition = RestPosition();
    _velocity = {};
}

void BoneJiggler::Simulate() {
    SceneObject& bone = Object();
    // Undoes the last look-at first, or the rest position would follow the bone's own sway.
    bone.SetLocalRotation({1, 0, 0, 0});
    // Whoever is put elsewhere takes it along.
    constexpr float farthest = 5;
    if (glm::distance(RestPosition(), _dynamicPosition) > farthest) Rest();
    const glm::vec3 displacement = RestPosition() - _dynamicPosition;
    const glm::vec3 force = displacement * stiffness - glm::vec3(0, gravity, 0);
    _velocity += force / mass * (1 - damping);
    // From rest with the default values, a displacement of (1, 0, 0) gives a force of (0.9, -0.75,
    // 0), a velocity of (0.225, -0.1875, 0) and a move of (1.125, -0.9375, 0).
    _dynamicPosition += _velocity + force;
    bone.LookAt(_dynamicPosition, bone.Up());

    if (!strechAndSquash) return;
    const glm::vec3 change = axis * stretch - (1.0f - axis) * squash;
    // Grows along the axis and shrinks across it; the floor of 0 keeps the bone from turning
    // inside out.
    bone.SetLocalScale(glm::max(1.0f + glm::length(displacement) * change, glm::vec3(0)));
}

}
