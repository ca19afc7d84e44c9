/*
 * Plays the appearing and vanishing of one MP ball, and the flight of a loose one towards the
 * gauge. The routine of a ball runs in _animationTask, and Rest brings the ball back to a still
 * state, lit or dark. Fly lets a loose ball bounce where it was dropped, turns its trail on and
 * homes in on a screen point; the owner then hears of it through NotifyAnimationCompleted.
 */
#include "world/hud/panel/MpBall.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/frame/Random.h"
#include "world/hud/drops/DropView.h"

namespace World {

COMPONENT(MpBall);
COMPONENT(MpBallDropView);

namespace {

constexpr double ConsumeStartTime = 2, LongestHoming = 3;
constexpr float Gravity = 40, DampingX = 0.5f, DampingY = 0.8f, IconOffsetY = 0.5f;
constexpr glm::vec2 MinMaxDistance{5, 20}, MinMaxScale{0.7f, 0.9f};

struct RandomAnimationInformation {
    glm::vec3 StartPositionOffset, Velocity;
};

std::optional<RandomAnimationInformationCache<RandomAnimationInformation>> s_animationInfoCache;

}

void MpBall::Show() {
    if (!IsShow()) Rest(true);
}

void MpBall::Hide() { Rest(false); }

void MpBall::CancelAnimationTask() {
    if (!IsAnimating()) return;
    // The argument is read before Rest clears _isVanishing, so a ball that was being consumed ends
    // dark and one that was being gained ends lit.
    Rest(!_isVanishing);
    TakeOut(NotifyAnimationCompleted)();
}

void MpBall::Rest(bool isShown) {
    _animationTask.Stop();
    _isVanishing = false;
    _mpBallImage->SetActive(isShown);
    Need(Object().Get<Animator>()).Play(Id("Idle"));
}

Routine<> MpBall::Animate(bool vanishes) {
    _isVanishing = vanishes;
    _mpBallImage->SetActive(true);
    const Ref<Animator> animator = Object().Get<Animator>();
    animator->Play(Id(vanishes ? "Consume" : "Gain"));
    // Either sign will do: the animator has gone back to Idle, or the clip has played once
    // through.
    co_await Until([&] { return animator->CurrentState() == Id("Idle") || animator->NormalizedTime() >= 1; });
    Rest(!vanishes);
    TakeOut(NotifyAnimationCompleted)();
}

void MpBallDropView::CacheAnimationInfo() {
    if (s_animationInfoCache) return;
    for (auto& [offset, velocity] : s_animationInfoCache.emplace().Entries) {
        offset = {Random::Range(-0.5f, 0.5f), Random::Range(0.5f, 1.5f), Random::Range(-0.5f, 0.5f)};
        // The sideways speed has the sign of the offset, so a ball that starts to the right of the
        // drop point moves further right.
        velocity = {(offset.x > 0 ? 1.0f : -1.0f) * Random::Range(1.0f, 3.0f), Random::Range(5.0f, 8.0f), 0};
    }
}

float MpBallDropView::ScaleAt(float depth) {
    // At depth 12.5 this is 0.5 and the scale 0.8; up to 5 the scale stays 0.9, and from 20 on it
    // stays 0.7.
    const float far =
        std::clamp((depth - MinMaxDistance.x) / (MinMaxDistance.y - MinMaxDistance.x), 0.0f, 1.0f);
    return std::lerp(MinMaxScale.y, MinMaxScale.x, far);
}

void MpBallDropView::CancelAnimationTask() {
    Hide();
    _trailRenderer->SetEnabled(false);
}

void MpBallDropView::Drop(const glm::vec2& gaugePosition, const glm::vec3& dropPosition) {
    // The trail must be off before the ball jumps to its new place, or it would be drawn across
    // the jump.
    CancelAnimationTask();
    Object().SetWorldPosition(dropPosition);
    Show();
    _animationTask.Start(*this, Fly(gaugePosition, dropPosition));
}

Routine<> MpBallDropView::Fly(glm::vec2 gaugePosition, glm::vec3 dropPosition) {
    if (s_animationInfoCache) {
        co_await Bounce(dropPosition);
        _velocity.y = 0;
        _trailRenderer->SetEnabled(true);
        co_await Frames(3);
        co_await HomeIn(gaugePosition);
    } else {
        Log::Warning("animationInfo not cache yet.");
    }
    TakeOut(NotifyAnimationCompleted)();
}

Routine<> MpBallDropView::Bounce(glm::vec3 dropPosition) {
    const RandomAnimationInformation& way = s_animationInfoCache->Get();
    // Starting offsets are at least 0.5 high, as much as IconOffsetY, so a ball does not begin
    // below this floor.
    const float minY = dropPosition.y + IconOffsetY;
    glm::vec3 position = dropPosition + way.StartPositionOffset;
    _velocity = way.Velocity;
    for (const double end = Clock::GameTime() + ConsumeStartTime; Clock::GameTime() < end;) {
        Object().SetWorldPosition(position);
        co_await NextFrame();
        const auto delta = float(Clock::GameDelta());
        _velocity.y -= Gravity * delta;
        position += _velocity * delta;
        if (position.y >= minY) continue;
        // A ball that hits the floor at 10 downwards leaves it at 8 upwards, with half its
        // sideways speed.
        _velocity *= glm::vec3(DampingX, -DampingY, 1);
        position.y = minY;
    }
}

// It is pulled ever harder, until it is as low on the screen as the gauge.
Routine<> MpBallDropView::HomeIn(glm::vec2 gaugePosition) {
    glm::vec3 pull{0};
    for (const double end = Clock::GameTime() + LongestHoming; Clock::GameTime() < end && Camera::Main();) {
        const glm::vec3 onScreen = Camera::Main()->ToScreen(Object().WorldPosition());
        // A point whose z is zero or less is not in front of the camera, so its screen position
        // could not guide the ball.
        if (onScreen.y <= gaugePosition.y || onScreen.z <= 0) break;
        pull += glm::normalize(glm::vec3(gaugePosition, 0) - onScreen) * float(Clock::GameDelta());
        _velocity += pull;
        Object().SetWorldPosition(Object().WorldPosition() + _velocity);
        co_await NextFrame();
    }
}

void MpBallDropView::OnLateUpdate() {
    if (const Camera* const camera = Camera::Main())
        Object().SetLocalScale(
            glm::vec3(ScaleAt(Object().WorldPosition().z - camera->Object().WorldPosition().z)));
}

}
