/*
 * Fades the body of the window in and out, and places and tints the cursor that goes with it.
 * ShowInformation switches the body on before it fades in, while a hide leaves it to OnHidden to
 * switch it off after the fade. Both keep their motion in the one _animationSequence, so a hide
 * can settle a show that is still running.
 */
#include "world/hud/panel/InformationWindow.h"

#include "platform/motion/ObjectAnimations.h"
#include "platform/ui/CanvasAnimations.h"

namespace World {

namespace {

constexpr double ShowAnimationDuration = 0.5, ShowAnimationPunchDuration = ShowAnimationDuration / 2;
constexpr double HideAnimationDuration = 0.25;
constexpr Punch BodyPunchPosition{{0, 25, 0}, ShowAnimationPunchDuration, 1};
constexpr Punch CursorPunchPosition{{0, 10, 0}, ShowAnimationPunchDuration, 1};

}

void InformationWindow::ShowInformation() {
    if (IsShowing()) return;
    SceneObject& body = _body->Object();
    body.SetActive(true);
    _body->SetAlpha(0);
    _animationSequence = MakeSequence()
                             .Append(AnimateAlpha(*_body, 1, ShowAnimationDuration).Ease(Ease::OutQuint))
                             .Join(PunchLocalPosition(body, BodyPunchPosition))
                             .Join(PunchLocalPosition(_cursor->Object(), CursorPunchPosition))
                             .Target(this);
}

void InformationWindow::HideInformation() {
    // A show that is still running is brought to its end first, so that _bodyOrigin is read from
    // the body at rest and not in mid-punch.
    _animationSequence.Complete();
    if (!IsShowing()) return;
    SceneObject& body = _body->Object();
    _bodyOrigin = body.LocalPosition();
    _animationSequence =
        MakeSequence()
            .Append(AnimateAlpha(*_body, 0, HideAnimationDuration).Ease(Ease::OutQuint))
            .Join(AnimateLocalPosition(body, Axis::Y, 0.9f * _bodyOrigin.y, HideAnimationDuration))
            .Target(this)
            .OnComplete(Bind<&InformationWindow::OnHidden>(this));
}

void InformationWindow::OnHidden() {
    _body->Object().SetActive(false);
    // The hide has lowered y to nine tenths. Without this the loss would add up: 200 would close
    // at 180, and the next time at 162.
    _body->Object().SetLocalPosition(_bodyOrigin);
}

void InformationWindow::SetCursorPosition(const glm::vec3& pressed) {
    glm::vec3 place = _cursorRoot->WorldPosition();
    place.x = pressed.x;
    _cursorRoot->SetWorldPosition(place);
}

void InformationWindow::ShowCursor(float alpha) {
    _cursor->SetEnabled(true);
    _cursor->SetTint({1, 1, 1, alpha});
}

void InformationWindow::HideCursor() { _cursor->SetEnabled(false); }

}
