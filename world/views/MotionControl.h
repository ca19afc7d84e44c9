#pragma once

#include "platform/animation/TimelineClips.h"
#include "platform/motion/Curve.h"
#include "world/views/ViewTypes.h"

namespace World {

// Turns and moves its object along curves while a timeline controls it. Nothing uses it yet.
class MotionControl : public Component, public TakesControlTime {
  public:
    // Flags.
    ENUM(AxisFlags, (None, 0), (X, 1), (Y, 2), (Z, 4));

    AxisFlags rotationMask{}, translationMask{};
    // In whole turns.
    Curve rotationX, rotationY, rotationZ;
    Curve translationX, translationY, translationZ;
    FIELDS(rotationMask, translationMask, rotationX, rotationY, rotationZ, translationX, translationY,
           translationZ);

    void OnControlTimeStart() override;
    void SetTime(double time) override;
    void OnControlTimeStop() override;

  private:
    glm::quat _initialRotation{1, 0, 0, 0};
    glm::vec3 _initialPosition{};
};

}
