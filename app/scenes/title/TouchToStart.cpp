/*
 * SetAlpha keeps the plain alpha and draws it dimmed by a slow cosine, so a fade sets out from the
 * kept value and not from the dimmed one.
 */
#include "app/scenes/title/TouchToStart.h"

#include <cmath>

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"

namespace App {

using namespace Platform;

COMPONENT(TouchToStart);

namespace {

constexpr double TextFadeDuration = 0.5;
constexpr double BreathSpeed = 3, BreathDepth = 0.2;

}

void TouchToStart::SetAlpha(float alpha) {
    _alpha = alpha;
    // Swings between 0.6, where the cosine is -1, and 1.
    const double breath = 1 - BreathDepth + BreathDepth * std::cos(Clock::GameTime() * BreathSpeed);
    Need(Object().Get<CanvasGroup>()).SetAlpha(alpha * float(breath));
}

Routine<> TouchToStart::FadeTo(float alpha) {
    const float from = _alpha;
    for (double passed = 0; passed < TextFadeDuration; passed += Clock::GameDelta()) {
        SetAlpha(std::lerp(from, alpha, float(passed / TextFadeDuration)));
        co_await NextFrame();
    }
    SetAlpha(alpha);
}

}
