/*
 * Fades by moving a black graphic's alpha frame by frame. Whether that graphic is enabled is the
 * state both directions test: DoFade enables it at once, and FadeIn disables it at the end. So a
 * FadeOut during a running fade returns immediately, while a FadeIn during a FadeOut starts from
 * the alpha reached so far.
 */
#include "ui/framework/overlays/FadeView.h"

#include "foundation/numbers/ColorExtensions.h"
#include "foundation/numbers/XMathf.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/TouchBlocker.h"

namespace Tovanel::UI {

COMPONENT(FadeView);

Routine<> FadeView::FadeOut(float duration) {
    if (!IsAlreadyFadeIn()) co_return;
    // The caller may go on a frame after the fade's end. A back key in between would take its screen away,
    // and leave nobody to bring the picture back.
    const TouchBlock block(TouchBlock::Strong, TouchBlocker::DefaultTimeoutSec() + duration);
    co_await _fade.Start(*this, DoFade(_blackGraphic->GetColor().a, 1, duration));
}

Routine<> FadeView::FadeIn(float duration) {
    if (IsAlreadyFadeIn()) co_return;
    // Runs after the alpha has reached 0, and makes IsAlreadyFadeIn true again.
    const auto clear = [this] { _blackGraphic->SetEnabled(false); };
    co_await _fade.Start(*this, DoFade(_blackGraphic->GetColor().a, 0, duration, clear));
}

Routine<> FadeView::DoFade(float from, float to, float duration, Delegate<void()> onFinish) {
    TouchBlock block(TouchBlock::Strong, TouchBlocker::DefaultTimeoutSec() + duration);
    _blackGraphic->SetEnabled(true);
    const double end = Clock::GameTime() + duration;
    while (Clock::GameTime() < end) {
        co_await NextFrame();
        // With a duration of 0.25 and 0.1 left, part is 1 - 0.4 = 0.6.
        const float part = 1 - float(end - Clock::GameTime()) / duration;
        SetAlpha(std::lerp(from, to, Foundation::XMathf::SmootherStep(0, 1, part)));
    }
    // The last frame can fall beyond the end, so the exact target is set here. For a duration of 0
    // the loop is skipped, and with it the division.
    SetAlpha(to);
    block.Release();
    onFinish();
}

void FadeView::SetAlpha(float alpha) {
    _blackGraphic->SetColor(Foundation::Alpha(_blackGraphic->GetColor(), alpha));
}

namespace UIManagerUtility {

namespace {

Routine<> Fade(Routine<> (FadeView::*fade)(float), float duration) {
    if (FadeView* view = GetFadeView()) return (view->*fade)(duration);
    Log::Error("Don't Found FadeView");
    return {};
}

}

FadeView* GetFadeView() {
    const UIManager* const manager = UIManager::Get();
    return manager ? manager->GetUIBehaviour<FadeView>("FadeView") : nullptr;
}

Routine<> DoFadeOut(float duration) { return Fade(&FadeView::FadeOut, duration); }
Routine<> DoFadeIn(float duration) { return Fade(&FadeView::FadeIn, duration); }

}

}
