/*
 * Draws a health ratio with two bars and fades the whole widget in and out. Show sets the style,
 * the ratio and the bars before the fade begins; ApplyToView then compares a new ratio with the
 * current one and starts a loss or a gain. On a loss the front bar jumps and the back bar follows,
 * on a gain it is the other way round, and ResetBarAnimation brings both to rest. A low ratio also
 * sets a flash phase, which OnUpdate advances frame by frame.
 */
#include "world/hud/overhead/HeadUpDisplayUnitHealthBarView.h"

#include <glm/common.hpp>

#include "data/util/Globals.h"
#include "foundation/numbers/ColorExtensions.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/ui/Rectangle.h"

namespace World {

COMPONENT(HeadUpDisplayUnitHealthBarView);

namespace {

// In seconds: the first of each pair is the wait before the slower bar moves, the second the time
// it then takes.
constexpr double DamageBarDelayFillTime = 1, DamageBarFillTime = 0.2414;
constexpr double HealBarDelayFillTime = 1, HealBarFillTime = 0.1618;
constexpr double ShowHideAnimationDuration = 0.2414;
constexpr float FlashLightening = 0.75f, FlashSpeed = 7, FlashRestartDuration = 1.6f;
constexpr float Over35BarLowerLimit = Data::Globals::EmergencyHpRatio, Over80BarLowerLimit = 0.8f;

}

void HeadUpDisplayUnitHealthBarView::Show(int64_t hp, int64_t maxHp, HealthBarKind kind, bool skipAnimation,
                                          Delegate<void()> onAnimationCompleted) {
    // Nothing of the unit that had this bar before may go on.
    _barAnimation.Kill();
    _flashPhase.reset();
    // The style has to be set before the bars, since GetColorFromRate reads its colours, and the
    // rate before the fade, whose completion decides on the flash.
    UpdateStyle(kind);
    ResetBarAnimation(CalculateHpRate(hp, maxHp), false);
    DoVisibleAnimation(true, skipAnimation, std::move(onAnimationCompleted));
}

void HeadUpDisplayUnitHealthBarView::Hide(bool skipAnimation, Delegate<void()> onAnimationCompleted) {
    _actionGaugeView->SetActive(false);
    // A bar that is not active skips the fade, so the callback runs before Hide returns.
    DoVisibleAnimation(false, skipAnimation || !IsActiveAndEnabled(), std::move(onAnimationCompleted));
}

void HeadUpDisplayUnitHealthBarView::UpdateKind(HealthBarKind kind) {
    if (kind == _style.Kind) return;
    UpdateStyle(kind);
    // The fade's completion calls UpdateGaugeFlash itself, with the style that is set by then.
    if (_visibleAnimation.IsActive()) return;
    UpdateGaugeFlash(_currentHpRate);
    // A running bar animation ends in ResetBarAnimation, which picks the colour from the new
    // style.
    if (!_barAnimation.IsActive()) ResetBarAnimation(_currentHpRate, false);
}

void HeadUpDisplayUnitHealthBarView::ApplyToView(int64_t hp, int64_t maxHp) {
    if (_isApplicationQuit) return;
    const float rate = CalculateHpRate(hp, maxHp);
    if (rate > _currentHpRate) {
        DoHealAnimation(rate);
    } else if (rate < _currentHpRate) {
        DoDamageAnimation(rate);
    }
    // Also needed when the ratio is unchanged or the bars still move: the flash goes by the new
    // ratio, not by what the bars show.
    UpdateGaugeFlash(rate);
}

void HeadUpDisplayUnitHealthBarView::UpdateStyle(HealthBarKind kind) {
    auto* const found = FirstWith(_styles, &Style::Kind, kind);
    if (!found) Log::Error(Format("Missing style for healthBarKind<{0}>", int32_t(kind)));
    _style = found ? *found : Style{};
    // Set even for a missing style, so that UpdateKind returns early for the same kind and the
    // error is not logged on each call.
    _style.Kind = kind;
    _border->SetSprite(_style.BorderSprite.Shared());
    _border->GetRectangle().SetSize(_style.BorderSize);
    for (const Image* bar : {_foregroundBar.Get(), _backgroundBar.Get()}) {
        bar->GetRectangle().SetAnchoredPosition(_style.GaugePosition);
        bar->GetRectangle().SetSize(_style.GaugeSize);
    }
    _actionGaugeView->SetActive(kind == HealthBarKind::Player);
}

Color HeadUpDisplayUnitHealthBarView::GetColorFromRate(float rate) const {
    // The limits themselves belong to the range below: 80 of 100 is not above 0.8 and goes on to
    // the next comparison.
    if (rate > Over80BarLowerLimit) return _style.Over80BarColor;
    return rate > Over35BarLowerLimit ? _style.Over35BarColor : _style.Under35BarColor;
}

// By the tint, so that a blow during the fade can change the colours.
void HeadUpDisplayUnitHealthBarView::SetAlpha(float alpha) {
    for (Image* image : {_border.Get(), _foregroundBar.Get(), _backgroundBar.Get()})
        image->SetTint({1, 1, 1, alpha});
}

void HeadUpDisplayUnitHealthBarView::DoVisibleAnimation(bool isShow, bool skipAnimation,
                                                        Delegate<void()> onCompleted) {
    _visibleAnimation.Kill();
    const float target = isShow ? 1 : 0;
    // A fade starts from the opposite end, even if the one before it was halfway: showing goes
    // from 0 to 1, hiding from 1 to 0.
    SetAlpha(skipAnimation ? target : 1 - target);
    const auto complete = [this, isShow, onCompleted] {
        // Zero ends the flash of a hidden bar, because UpdateGaugeFlash asks for a rate above
        // zero.
        UpdateGaugeFlash(isShow ? _currentHpRate : 0);
        if (onCompleted) onCompleted();
    };
    if (skipAnimation) return complete();
    _visibleAnimation = Animate([this] { return _border->Tint().a; },
                                [this](float alpha) { SetAlpha(alpha); }, target, ShowHideAnimationDuration)
                            .Target(this)
                            .OnComplete(complete);
}

// The animation holds a reference to the image, which therefore has to outlive it.
ValueAnimation<float> HeadUpDisplayUnitHealthBarView::FillTo(Image& bar, float rate, double seconds) {
    return Animate([&bar] { return bar.Fill(); }, [&bar](float fill) { bar.SetFill(fill); }, rate, seconds)
        .Target(this);
}

void HeadUpDisplayUnitHealthBarView::DoDamageAnimation(float rate) {
    // The back bar keeps its fill and the wait starts anew, so quick blows add up: from 1.0 to 0.8
    // and at once to 0.6, it later shrinks from 1.0 to 0.6 in one go.
    _barAnimation.Kill();
    ResetBarAnimation(rate, true);
    _backgroundBar->SetColor(_damageBackgroundColor);
    _barAnimation = FillTo(*_backgroundBar, rate, DamageBarFillTime)
                        .Delay(rate > 0 ? DamageBarDelayFillTime : DamageBarDelayFillTime / 2)
                        .OnComplete([this, rate] { ResetBarAnimation(rate, true); });
}

void HeadUpDisplayUnitHealthBarView::DoHealAnimation(float rate) {
    // The earlier animation ends by writing its own, older rate into _currentHpRate, so it has to
    // be over before the new rate is stored.
    _barAnimation.Complete();
    // Stored now, as ResetBarAnimation runs only after the wait; a blow in between must be
    // compared with the healed ratio.
    _currentHpRate = rate;
    _backgroundBar->SetFill(rate);
    _backgroundBar->SetColor(_healBackgroundColor);
    _barAnimation =
        FillTo(*_foregroundBar, rate, HealBarFillTime).Delay(HealBarDelayFillTime).OnComplete([this, rate] {
            ResetBarAnimation(rate, false);
        });
}

void HeadUpDisplayUnitHealthBarView::ResetBarAnimation(float rate, bool skipBackground) {
    _currentHpRate = rate;
    _currentForegroundBarColor = GetColorFromRate(rate);
    if (!skipBackground) _backgroundBar->SetFill(rate);
    _foregroundBar->SetFill(rate);
    _foregroundBar->SetColor(_currentForegroundBarColor);
}

void HeadUpDisplayUnitHealthBarView::UpdateGaugeFlash(float rate) {
    if (_style.GaugeFlash && rate > 0 && rate < Over35BarLowerLimit) {
        // A flash that is already running keeps its phase, so repeated blows do not start it over.
        _flashPhase = _flashPhase.value_or(0);
    } else if (std::exchange(_flashPhase, std::nullopt)) {
        // Restores the plain colour only if there was a flash to end; a phase of 0 counts as one.
        _foregroundBar->SetColor(_currentForegroundBarColor);
    }
}

void HeadUpDisplayUnitHealthBarView::OnUpdate() {
    if (!_flashPhase) return;
    const float phase = *_flashPhase + FlashSpeed * float(Clock::GameDelta());
    const Color goal = phase < 1 ? Foundation::Lighten(_currentForegroundBarColor, FlashLightening)
                                 : _currentForegroundBarColor;
    // Past 1 the way back begins anew from 0. The cap matters for long frames: a phase of 3.0
    // would give 2 and mix beyond the goal.
    const float part = phase < 1 ? phase : std::min(phase - 1, 1.0f);
    _foregroundBar->SetColor(glm::mix(_foregroundBar->GetColor(), goal, part));
    _flashPhase = phase > FlashRestartDuration ? 0 : phase;
}

}
