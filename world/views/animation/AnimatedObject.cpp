/*
 * Turns an object about y in random gusts. OnLateUpdate counts the time and draws a new gust once
 * the period is over, while OnWillRender starts the turn towards the drawn target.
 */
#include "world/views/animation/AnimatedObject.h"

#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(AnimatedObject);

void AnimatedObject::OnEnabled() {
    DrawGust();
    OnWillRender();
}

void AnimatedObject::DrawGust() {
    // Ending the old turn lets OnWillRender start one to the new target.
    _rotation.Kill();
    _elapsedTime = 0;
    // With a Turbolence of 0.5 the divisor is 3.5, so a drawn 7 gives a period of 2, and a turn of
    // 0.5 to 2.
    _period = float(Random::Range(5, 10)) / (WeatherVaneConfig.Turbolence * 5 + 1);
    _duration = _period * Random::Range(0.25f, 1.0f);

    const float strength = Random::Range(WeatherVaneConfig.WindStrength.x, WeatherVaneConfig.WindStrength.y);
    const float side = Random::Range(0.0f, 1.0f), calm = side * (1 - side);
    // A side of 0.5 gives no push, 0 and 1 a quarter of the strength to either side. At strength 1
    // and side 0 that is -0.25, which the next lines turn into -36 degrees.
    const float push = strength * (side < 0.5f ? calm - 0.25f : 0.25f - calm);
    _targetDirection = Object().LocalEuler();
    _targetDirection.y += push / (std::abs(push) + 1) * 180;
}

void AnimatedObject::OnLateUpdate() {
    _elapsedTime += float(Clock::GameDelta());
    if (_elapsedTime > _period) DrawGust();
}

void AnimatedObject::OnWillRender() {
    if (!_rotation.IsActive())
        _rotation = AnimateLocalRotation(Object(), _targetDirection, _duration).Ease(Ease::InOutQuint);
}

}
