/*
 * Draws one parameter as three segments laid end to end, two limit markers and a number. Setup
 * stores the model and starts three runs, which write their progress through the Apply methods;
 * when the first is complete, OnCurrentReached decides whether the bar is full. The Apply methods
 * read the stored model, so it must be there while a run is alive.
 */
#include "features/menus/gauges/ParameterGaugeView.h"

#include "platform/core/Format.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ParameterGaugeView);

namespace {

constexpr double RunSeconds = 0.6;
constexpr float MarkerWidth = 4, GlowWidth = 16;

}

void ParameterGaugeView::Initialize(std::shared_ptr<Sprite> sprite, std::string name, float spacing) {
    _parameterName->SetCharacterSpacing(spacing);
    _parameterName->SetText(std::move(name));
    _icon->SetSprite(std::move(sprite));
}

void ParameterGaugeView::Setup(const GaugeParameter& model) {
    _model = model;
    _gaugeEffectStationaryView->Object().SetActive(false);
    Play(_currentAnimation, model.Total(), &ParameterGaugeView::ApplyCurrent)
        .OnComplete(Bind<&ParameterGaugeView::OnCurrentReached>(this));
    Play(_currentLimitAnimation, model.CurrentLimit, &ParameterGaugeView::ApplyCurrentLimit);
    Play(_jobLimitAnimation, model.JobLimit, &ParameterGaugeView::ApplyJobLimit);
}

void ParameterGaugeView::Reset() {
    if (!_model) return;
    // These read the model, so they come before it is dropped.
    ApplyCurrent(0);
    ApplyCurrentLimit(0);
    ApplyJobLimit(0);
    _gaugeEffectStationaryView->Object().SetActive(false);
    _model.reset();
    KillAllOf(*this);
}

ValueAnimation<float> ParameterGaugeView::Play(ParameterAnimation& animation, int64_t to,
                                               void (ParameterGaugeView::*apply)(float)) {
    animation.Running.Kill();
    // Each step is kept in Value, so a run that replaces a killed one goes on from where that one
    // stood.
    const auto show = [this, &animation, apply](float value) { (this->*apply)(animation.Value = value); };
    auto run = Animate([&animation] { return animation.Value; }, show, float(to), RunSeconds);
    animation.Running = run.Ease(Ease::OutQuad).Target(this);
    return run;
}

// What is there at all is seen.
float ParameterGaugeView::WidthOf(float ratio) const {
    const float width = _gaugeParent->Width() * ratio;
    // A width of 0.4 becomes 1, but zero stays zero, so an absent source takes no room.
    return width > 0 ? std::max(width, 1.0f) : width;
}

void ParameterGaugeView::ApplyCurrent(float current) {
    const auto [collection, job, weapon] = _model->SharesAt(current);
    float left = 0;
    for (const auto& [segment, share] :
         {std::pair(_collectionBonusView, collection), {_jobView, job}, {_weaponView, weapon}}) {
        segment->SetInset(Edge::Left, left, WidthOf(share));
        // The real width counts, so a segment widened to 1 pushes the next along instead of lying
        // under it.
        left += segment->Width();
    }
    ShowNumber(*_numText, *_limitNumText, current);
}

void ParameterGaugeView::OnCurrentReached() {
    // Total is capped at the limit, so getting past this line means the two are equal.
    if (_model->Total() < _model->CurrentLimit) return;
    _gaugeAnimation->Play("StatusBarFull");
    _gaugeEffectStationaryView->Object().SetActive(true);
    ShowNumber(*_limitNumText, *_numText, _currentAnimation.Value);
}

void ParameterGaugeView::ShowNumber(TextElement& label, TextElement& other, float value) {
    other.Object().SetActive(false);
    label.Object().SetActive(true);
    label.SetText(Format("{0:#,0}", std::llround(value)));
    _numberBackground->SetWidth(label.PreferredWidth() + _numberBackgroundSpacing);
}

void ParameterGaugeView::ApplyCurrentLimit(float current) {
    // With 400 for the whole scale and a ratio of 0.5, the marker is 204 wide and the stationary
    // glow 220.
    const float width = WidthOf(_model->RatioOf(current)) + MarkerWidth;
    _currentLimitView->SetWidth(width);
    _gaugeEffectView->SetWidth(width);
    _gaugeEffectStationaryView->SetWidth(width + GlowWidth);
}

void ParameterGaugeView::ApplyJobLimit(float current) {
    _jobLimitView->SetWidth(WidthOf(_model->RatioOf(current)) + MarkerWidth);
}

}
