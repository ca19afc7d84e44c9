#pragma once

#include "platform/animation/Animator.h"
#include "platform/drawing/LineRenderer.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/OptionalRef.h"
#include "platform/scene/SceneObject.h"

namespace World {

using namespace Platform;

// One point of MP. It lights up and vanishes by the animator beside it.
class MpBall : public Component {
  public:
    // Called once, when its animation or its flight has ended.
    Delegate<void()> NotifyAnimationCompleted;

    // One that is vanishing counts as gone.
    bool IsShow() const { return _mpBallImage->IsActive() && !_isVanishing; }
    // Nothing uses it yet.
    bool IsAnimating() const { return _animationTask.Running(); }
    // At once to where it leads.
    virtual void CancelAnimationTask();
    void Show();
    void Hide();
    void Gain() { _animationTask.Start(*this, Animate(false)); }
    void Consume() { _animationTask.Start(*this, Animate(true)); }
    // Its place glows faintly while the point that belongs there is still flying.
    void Expect(bool isOnItsWay) { _comingImage->SetActive(isOnItsWay); }

    FIELDS(_mpBallImage, _comingImage);

  protected:
    RoutineSlot _animationTask;

  private:
    Routine<> Animate(bool vanishes);
    void Rest(bool isShown);

    Ref<SceneObject> _mpBallImage;
    OptionalRef<SceneObject> _comingImage;  // only in the gauge
    bool _isVanishing = false;
};

// A point of MP on its way: it pops out of a unit in the field, bounces, and flies to its place in the gauge.
class MpBallDropView final : public MpBall {
  public:
    // Until this is called, a drop arrives at once.
    static void CacheAnimationInfo();
    // The scale of a ball this far in front of the camera.
    static float ScaleAt(float depth);

    // Gone on its way, and nobody hears of it.
    void CancelAnimationTask() override;
    // To a place of the screen, from one of the field.
    void Drop(const glm::vec2& gaugePosition, const glm::vec3& dropPosition);

    void OnLateUpdate() override;

    FIELDS_AFTER(MpBall, _trailRenderer);

  private:
    Routine<> Fly(glm::vec2 gaugePosition, glm::vec3 dropPosition);
    Routine<> Bounce(glm::vec3 dropPosition);
    Routine<> HomeIn(glm::vec2 gaugePosition);

    Ref<TrailRenderer> _trailRenderer;
    glm::vec3 _velocity{};
};

}
