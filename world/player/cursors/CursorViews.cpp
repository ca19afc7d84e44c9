/*
 * Shows, moves and hides four marks in the field: the walking destination, the chosen target, the
 * player's own character and a crossed-out unit. Engines call Show and Hide, and each view keeps
 * what it needs to make repeated calls harmless to its animation or timer. The target and cross
 * marks hang on another object while shown and are detached when hidden. The player's mark stays
 * where it is in the scene and follows sideways in the late update.
 */
#include "world/player/cursors/CursorViews.h"

#include "data/util/Globals.h"
#include "platform/core/Id.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(DestinationCursorView);
COMPONENT(TargetCursorView);
COMPONENT(PlayerCursorView);
COMPONENT(XMarkCursorView);

namespace {

constexpr double FadeTime = Data::Globals::SilverRatio * 0.2;

void Trigger(Animator& animator, bool show) {
    // The opposite trigger is cleared first, so that quick changes leave only the latest one
    // waiting.
    animator.ResetTrigger(Id(show ? "hide" : "show"));
    animator.SetTrigger(Id(show ? "show" : "hide"));
}

}

void DestinationCursorView::Show() {
    if (!std::exchange(_isShow, true)) Trigger(*_animator, true);
}

void DestinationCursorView::Hide() {
    if (std::exchange(_isShow, false)) Trigger(*_animator, false);
}

void TargetCursorView::Show(SceneObject& targetTransform) {
    Object().AttachAt(targetTransform);
    _animator->SetEnabled(true);
    Trigger(*_animator, true);
    // The former countdown must go, or it would hide the new choice early: shown at 0 s and again
    // at 3 s, the mark fades at 8 s, not at 5 s.
    _autoHide.Kill();
    if (_enableAutoHide)
        _autoHide = CallAfter(AutoHideTime, [this] { Trigger(*_animator, false); }).Target(this);
}

// Away from a unit's canvas nothing draws it.
void TargetCursorView::Hide() {
    Object().SetParent(nullptr, Keep::Local);
    _autoHide.Kill();
    _animator->SetEnabled(false);
}

void PlayerCursorView::OnCreated() {
    _originLocalPosition = Object().LocalPosition();
    SetVisible(false);
}

void PlayerCursorView::Show(SceneObject* trackingRoot) {
    // The root is taken on each call, even when the mark is already shown, so a caller can change
    // what it follows without a new fade.
    _trackingRoot = trackingRoot;
    if (!std::exchange(_isShow, true) && _isEnable) FadeIn();
}

void PlayerCursorView::Hide() {
    // While disabled, only the wish to be shown is recorded; SetEnable acts on it later.
    if (!std::exchange(_isShow, false) || !_isEnable) return;
    _trackingRoot = nullptr;
    _fade = FadeTo(0).OnComplete([this] { SetVisible(false); });
}

void PlayerCursorView::SetEnable(bool isEnable) {
    if (std::exchange(_isEnable, isEnable) == isEnable || !_isShow) return;
    if (isEnable) return FadeIn();
    _trackingRoot = nullptr;
    _fade.Kill();
    SetVisible(false);
}

void PlayerCursorView::OnLateUpdate() {
    if (!_isEnable || !_isShow) return;
    if (!_trackingRoot) return Object().SetLocalPosition(_originLocalPosition);
    const glm::vec3 own = Object().WorldPosition();
    // Only x is taken from the root: with the root at (4, 1, 2) and the mark at (0, 3, 5), it goes
    // to (4, 3, 5).
    Object().SetWorldPosition({_trackingRoot->WorldPosition().x, own.y, own.z});
}

void PlayerCursorView::FadeIn() {
    SetVisible(true);
    _fade = FadeTo(1);
}

void PlayerCursorView::SetVisible(bool isVisible) {
    _animator->SetEnabled(isVisible);
    _cursor->SetEnabled(isVisible);
}

ValueAnimation<float> PlayerCursorView::FadeTo(float alpha) {
    // Two fades must not write the same alpha. The new one starts from the present alpha, so a
    // fade turned round midway does not jump.
    _fade.Kill();
    return Animate([this] { return _cursor->color.a; }, [this](float now) { _cursor->color.a = now; }, alpha,
                   FadeTime)
        .Target(this);
}

void XMarkCursorView::Show(SceneObject& root) {
    _cursorImage->SetActive(true);
    _animation->SetEnabled(true);
    Object().AttachAt(root);
    _animation->Play();
    _animation->Rewind();
    // One waiting routine is enough: a repeated Show rewinds the clip, and the running routine
    // goes on waiting until it stops playing.
    if (!_hideTask.Running()) _hideTask.Start(*this, HideAfterAnimation());
}

Routine<> XMarkCursorView::HideAfterAnimation() {
    co_await NextFrame();
    co_await Until([this] { return !_animation->IsPlaying(); });
    Hide();
}

void XMarkCursorView::Hide() {
    _hideTask.Stop();
    Object().SetParent(nullptr, Keep::Local);
    _cursorImage->SetActive(false);
    _animation->SetEnabled(false);
}

}
