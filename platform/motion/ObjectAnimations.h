#pragma once

#include <glm/vec3.hpp>

#include "platform/motion/Animation.h"

// Animations of scene objects. Each ends with its object.
namespace Platform {

class SceneObject;

using VectorAnimation = ValueAnimation<glm::vec3>;

enum class Axis { X, Y, Z };

VectorAnimation AnimateLocalPosition(SceneObject& object, const glm::vec3& to, double seconds);
VectorAnimation AnimateScale(SceneObject& object, const glm::vec3& to, double seconds);

// The other axes are free to be moved by others.
ValueAnimation<float> AnimatePosition(SceneObject& object, Axis axis, float to, double seconds);
ValueAnimation<float> AnimateLocalPosition(SceneObject& object, Axis axis, float to, double seconds);

// Degrees. Turns the short way about every axis.
VectorAnimation AnimateLocalRotation(SceneObject& object, const glm::vec3& to, double seconds);

// Swings out by this vector and back, less far every time, and ends where it began. Vibrations are swings a
// second; an elasticity of 1 swings as far to the other side, one of 0 only back to the start.
struct Punch {
    glm::vec3 Vector;
    double Seconds;
    int Vibrations = 10;
    float Elasticity = 1;
};
VectorAnimation PunchLocalPosition(SceneObject& object, const Punch& punch);
VectorAnimation PunchScale(SceneObject& object, const Punch& punch);

// Swings across the start in ever new directions of the screen, which differ from the way straight back by at
// most this many degrees.
struct Shake {
    float Strength;
    double Seconds;
    int Vibrations = 10;
    float Randomness = 90;
    bool FadesOut = true;
};
VectorAnimation ShakeLocalPosition(SceneObject& object, const Shake& shake);
VectorAnimation ShakeScale(SceneObject& object, const Shake& shake);

// Moves there in this many leaps of this height.
VectorAnimation JumpLocalPosition(SceneObject& object, const glm::vec3& to, float height, int count,
                                  double seconds);

}
