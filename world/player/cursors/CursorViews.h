#pragma once

#include "platform/animation/Animator.h"
#include "platform/animation/ClipAnimation.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/motion/Animation.h"
#include "platform/scene/SceneObject.h"

// The marks in the field. They show what their engines tell them; how they look and move is their templates'.
namespace World {

using namespace Platform;

// Where the player has tapped to walk to.
class DestinationCursorView final : public Component {
  public:
    bool IsShow() const { return _isShow; }
    void Show();
    void Hide();
    void SetPosition(const glm::vec3& position) { Object().SetWorldPosition(position); }

    FIELDS(_animator);

  private:
    Ref<Animator> _animator;
    bool _isShow = false;
};

// Over the unit that the player has chosen.
class TargetCursorView final : public Component {
  public:
    static constexpr double AutoHideTime = 5;

    void Show(SceneObject& targetTransform);
    void Hide();

    FIELDS(_animator, _enableAutoHide);

  private:
    Ref<Animator> _animator;
    bool _enableAutoHide = false;
    Animation _autoHide;
};

// Over the player's own character in a crowd.
class PlayerCursorView final : public Component {
  public:
    // It follows the root sideways; without one it stays where its template has it.
    void Show(SceneObject* trackingRoot);
    void Hide();
    // Nothing uses it yet.
    void SetEnable(bool isEnable);

    void OnCreated() override;
    void OnLateUpdate() override;

    FIELDS(_animator, _cursor);

  private:
    void FadeIn();
    void SetVisible(bool isVisible);
    ValueAnimation<float> FadeTo(float alpha);

    Ref<ClipAnimation> _animator;
    Ref<SpriteRenderer> _cursor;
    Ref<SceneObject> _trackingRoot;
    glm::vec3 _originLocalPosition{0};
    Animation _fade;
    bool _isEnable = true, _isShow = false;
};

// Crosses out, for a moment, a unit whose fight the player could not join.
class XMarkCursorView final : public Component {
  public:
    void Show(SceneObject& root);
    void Hide();

    FIELDS(_animation, _cursorImage);

  private:
    Routine<> HideAfterAnimation();

    Ref<ClipAnimation> _animation;
    Ref<SceneObject> _cursorImage;
    RoutineSlot _hideTask;
};

}
