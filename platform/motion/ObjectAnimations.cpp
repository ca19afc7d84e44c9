/*
 * Builds animations of a scene object's position, scale and rotation from pairs of its getters and
 * setters. Plain moves go straight to a value, on all axes or on one. Punches, shakes and jumps
 * replace the straight way by a function that shapes its own pace, so they run on a linear ease.
 * All of them have the object as their target and end with it.
 */
#include "platform/motion/ObjectAnimations.h"

#include <cmath>
#include <numbers>

#include "platform/frame/Random.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

namespace {

using Getter = glm::vec3 (SceneObject::*)() const;
using Setter = void (SceneObject::*)(const glm::vec3&);

VectorAnimation AnimateVector(SceneObject& object, Getter get, Setter set, const glm::vec3& to,
                              double seconds) {
    // The lambdas keep a bare pointer. With the object as target, the motion checks that it is
    // still there before each use of them.
    SceneObject* const it = &object;
    return Animate([it, get] { return (it->*get)(); },
                   [it, set](const glm::vec3& value) { (it->*set)(value); }, to, seconds)
        .Target(it);
}

ValueAnimation<float> AnimateAxis(SceneObject& object, Getter get, Setter set, Axis axis, float to,
                                  double seconds) {
    SceneObject* const it = &object;
    const int index = static_cast<int>(axis);
    // All axes are read anew at each step and only one is changed, so an animation of x and one of
    // y can run on the same object together.
    const auto write = [it, get, set, index](float value) {
        glm::vec3 all = (it->*get)();
        all[index] = value;
        (it->*set)(all);
    };
    return Animate([it, get, index] { return (it->*get)()[index]; }, write, to, seconds).Target(it);
}

using Way = std::function<glm::vec3(const glm::vec3& from, const glm::vec3& to, double progress)>;

VectorAnimation AnimateAlong(SceneObject& object, Getter get, Setter set, const glm::vec3& to, double seconds,
                             Way way) {
    // The default ease would slow down towards the end and make the later legs longer than the
    // first ones.
    return AnimateVector(object, get, set, to, seconds).Along(std::move(way)).Ease(Ease::Linear);
}

// From one offset to the next in equal times, from the start and back to it.
Way Swing(std::vector<glm::vec3> turns) {
    // The end value is ignored: the value swings around its start and returns to it. With 3 turns
    // there are 4 legs; progress 0.5 is place 2, exactly at the second turn, and progress 1 is
    // place 4, where both offsets are 0.
    return [turns = std::move(turns)](const glm::vec3& from, const glm::vec3&, double progress) {
        const double place = progress * static_cast<double>(turns.size() + 1);
        // An ease set later by the caller may dip below 0, and a negative number must not be cast
        // to an unsigned one.
        const auto leg = static_cast<size_t>(std::max(place, 0.0));
        const auto offset = [&turns](size_t i) {
            return i == 0 || i > turns.size() ? glm::vec3(0) : turns[i - 1];
        };
        // Each leg starts and stops gently, so the value comes to rest at every turn.
        return from + Between(offset(leg), offset(leg + 1),
                              EaseAt(Ease::InOutSine, place - static_cast<double>(leg)));
    };
}

int TurnsIn(double seconds, int vibrations) {
    // Vibrations count legs per second: 0.5 seconds at 10 make 5 legs and thus 4 turns between
    // them. At least one turn remains, or nothing would move.
    return std::max(static_cast<int>(seconds * vibrations) - 1, 1);
}

Way WayOf(const Punch& punch) {
    std::vector<glm::vec3> turns(TurnsIn(punch.Seconds, punch.Vibrations));
    for (size_t i = 0; i < turns.size(); ++i) {
        // Each turn is weaker than a steady swing would be: 4 turns with elasticity 0.5 reach 1,
        // -0.375, 0.5 and -0.125 times the vector. Elasticity 0 never swings past the start.
        const float left = 1 - static_cast<float>(i) / static_cast<float>(turns.size());
        turns[i] = punch.Vector * left * (i % 2 == 0 ? 1 : -punch.Elasticity);
    }
    return Swing(std::move(turns));
}

Way WayOf(const Shake& shake) {
    std::vector<glm::vec3> turns(TurnsIn(shake.Seconds, shake.Vibrations));
    // The turns are drawn when the animation is made, so every loop of it repeats the same shake.
    float angle = Random::Range(0.0f, 360.0f);
    for (size_t i = 0; i < turns.size(); ++i) {
        const float left = shake.FadesOut ? 1 - static_cast<float>(i) / static_cast<float>(turns.size()) : 1;
        turns[i] = glm::vec3(std::cos(glm::radians(angle)), std::sin(glm::radians(angle)), 0) *
                   shake.Strength * left;
        // Each turn goes to the opposite side, give or take the randomness in degrees; with 0 it
        // shakes along a single line. The offsets have no z part.
        angle += 180 + Random::Range(-shake.Randomness, shake.Randomness);
    }
    return Swing(std::move(turns));
}

VectorAnimation SwingPosition(SceneObject& object, double seconds, Way way) {
    return AnimateAlong(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, {}, seconds,
                        std::move(way));
}

// Offsets are added to the scale, not multiplied: a punch of 0.2 on a scale of 1 peaks at 1.2, on
// a scale of 2 at 2.2.
VectorAnimation SwingScale(SceneObject& object, double seconds, Way way) {
    return AnimateAlong(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale, {}, seconds,
                        std::move(way));
}

}

VectorAnimation AnimateLocalPosition(SceneObject& object, const glm::vec3& to, double seconds) {
    return AnimateVector(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, to, seconds);
}

VectorAnimation AnimateScale(SceneObject& object, const glm::vec3& to, double seconds) {
    return AnimateVector(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale, to, seconds);
}

ValueAnimation<float> AnimatePosition(SceneObject& object, Axis axis, float to, double seconds) {
    return AnimateAxis(object, &SceneObject::WorldPosition, &SceneObject::SetWorldPosition, axis, to,
                       seconds);
}

ValueAnimation<float> AnimateLocalPosition(SceneObject& object, Axis axis, float to, double seconds) {
    return AnimateAxis(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, axis, to,
                       seconds);
}

VectorAnimation AnimateLocalRotation(SceneObject& object, const glm::vec3& to, double seconds) {
    VectorAnimation animation =
        AnimateVector(object, &SceneObject::LocalEuler, &SceneObject::SetLocalEuler, to, seconds);
    // Each axis turns the short way by itself: from 350 to 10 the difference of -340 becomes 20,
    // and the angle runs up to 370. A difference of 360 becomes 0, so a full turn shows no
    // movement.
    animation.Along([](const glm::vec3& from, const glm::vec3& end, double progress) {
        // Ends on the angles that were asked for, 10 and not 370.
        if (progress == 1) return end;
        glm::vec3 way = end - from;
        for (int i = 0; i < 3; ++i) way[i] = std::remainder(way[i], 360.0f);
        return from + way * static_cast<float>(progress);
    });
    return animation;
}

VectorAnimation PunchLocalPosition(SceneObject& object, const Punch& punch) {
    return SwingPosition(object, punch.Seconds, WayOf(punch));
}

VectorAnimation PunchScale(SceneObject& object, const Punch& punch) {
    return SwingScale(object, punch.Seconds, WayOf(punch));
}

VectorAnimation ShakeLocalPosition(SceneObject& object, const Shake& shake) {
    return SwingPosition(object, shake.Seconds, WayOf(shake));
}

VectorAnimation ShakeScale(SceneObject& object, const Shake& shake) {
    return SwingScale(object, shake.Seconds, WayOf(shake));
}

VectorAnimation JumpLocalPosition(SceneObject& object, const glm::vec3& to, float height, int count,
                                  double seconds) {
    const auto leap = [height, count](const glm::vec3& from, const glm::vec3& end, double progress) {
        if (progress == 1) return end;
        // A count below 1 still makes one leap.
        const double leaps = progress * std::max(count, 1);
        const double part = leaps - std::floor(leaps);
        // The height follows a parabola over a straight way: with 2 leaps, progress 0.25 is the
        // middle of the first, where 4 * 0.5 * 0.5 = 1 gives the full height.
        return Between(from, end, progress) +
               glm::vec3(0, height * static_cast<float>(4 * part * (1 - part)), 0);
    };
    return AnimateAlong(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, to, seconds,
                        leap);
}

}
