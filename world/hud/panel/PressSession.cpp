/*
 * Follows one finger from its press to its lifting and turns it into a choice or an explanation.
 * OnPointerDown starts LongPush, while OnUpdate keeps _touching on the card below the finger. A
 * tap goes to the Select rule, but once LongPush has explained a card, lifting the finger selects
 * nothing. Lifting, losing the finger and being disabled all finish in End, which does nothing
 * when no press is under way.
 */
#include "world/hud/panel/PressSession.h"

#include "data/util/Globals.h"
#include "platform/core/Id.h"
#include "platform/core/Waits.h"

namespace World {

COMPONENT(PressMotion);
COMPONENT(PressSession);

namespace {

using Data::Globals::LongPushTime;

constexpr float ShowCursorStartTime = 0.6f * LongPushTime;

}

void PressMotion::Trigger(std::string_view wanted) {
    Animator& animator = Need(Object().Get<Animator>());
    for (const std::string_view trigger : {"push", "release", "reject", "usable"})
        animator.SetBool(Id(trigger), trigger == wanted);
}

PressMotion* PressSession::UnderFinger(const PointerEvent& finger) const {
    if (!finger.UnderFinger() || !finger.IsOver(Object())) return nullptr;
    PressMotion* const found = finger.UnderFinger()->GetAbove<PressMotion>();
    return found && !_rules.Ignores(found->Object()) ? found : nullptr;
}

void PressSession::Touch(PressMotion* motion) {
    if (motion == _touching.Get()) return;
    if (_touching) _touching->ReleaseAnimation();
    _touching = motion;
    if (_touching) _touching->PushAnimation();
}

void PressSession::OnPointerDown(PointerEvent& event) {
    PressMotion* const pressed = UnderFinger(event);
    if (_finger || event.Button != 0 || !pressed || pressed->BlockInput) return;
    _finger = event.shared_from_this();
    _first = pressed;
    _hasExplained = false;
    // LongPush reads _touching when it starts, so the card must be set first.
    Touch(pressed);
    _longPush.Start(*this, LongPush());
    _rules.OnChanged();
}

void PressSession::OnUpdate() {
    if (!_finger) return;
    // A finger that has lost its hold on this object will not report its lifting.
    if (_finger->Pressed) {
        Touch(UnderFinger(*_finger));
    } else {
        End();
    }
}

void PressSession::OnPointerUp(PointerEvent& event) {
    if (&event != _finger.get()) return;
    Touch(UnderFinger(event));
    const bool isTap = _touching && !_hasExplained && !(_first && _rules.Ignores(_first->Object()));
    // A refused card is taken out of _touching before its animation, so that End does not release
    // it and undo the reject trigger.
    if (isTap && _rules.Select && !_rules.Select(_touching->Object()))
        if (const auto refused = std::exchange(_touching, nullptr)) refused->RejectAnimation();
    End();
}

void PressSession::End() {
    if (!std::exchange(_finger, nullptr)) return;
    Touch(nullptr);
    _longPush.Stop();
    if (_window) {
        _window->HideInformation();
        _window->HideCursor();
    }
    _rules.OnChanged();
}

Routine<> PressSession::LongPush() {
    const Ref<PressMotion> pressed = _touching;
    _window->SetCursorPosition(pressed->Object().WorldPosition());
    for (double held = 0; held <= LongPushTime;) {
        // The alpha stays 0 for the first 0.6 of LongPushTime and comes to about 0.67 at its end;
        // after the loop it is set to 1.
        _window->ShowCursor(std::max(0.0f, float(held) / ShowCursorStartTime - 1));
        co_await NextFrame();
        // Sliding off before the time is up ends the long push for the whole press, which can
        // still choose a card.
        if (!_touching || _touching != pressed) co_return _window->HideCursor();
        held = _rules.IsHeldBack() ? 0 : held + Clock::GameDelta();
    }

    _window->ShowCursor(1);
    _hasExplained = true;
    for (Ref<PressMotion> explained; !_rules.IsHeldBack(); co_await NextFrame()) {
        // Between two cards the last one's text stays.
        if (!_touching || _touching == explained) continue;
        explained = _touching;
        _window->SetCursorPosition(explained->Object().WorldPosition());
        _rules.Explain(explained->Object());
        _window->ShowInformation();
    }
    // Reached when the window is held back. _hasExplained stays true, so lifting the finger still
    // chooses nothing.
    _window->HideInformation();
    _window->HideCursor();
}

}
