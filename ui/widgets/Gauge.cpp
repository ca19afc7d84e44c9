/*
 * Moves a bar and a number to a new value within 0.35 seconds of real time. A new target stops the
 * run before it, and the next run starts from what is shown at that moment, not from the target
 * that was never reached.
 */
#include "ui/widgets/Gauge.h"

#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"

namespace Tovanel::UI {

COMPONENT(Gauge);
COMPONENT(RunningNumber);

namespace {

constexpr double RunSeconds = 0.35;

// Nothing of nothing is nothing.
float Part(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }

}

void Gauge::Set(float value) {
    _run.Kill();
    Show(_value = Part(value));
}

void Gauge::RunTo(float value) {
    _run.Kill();
    // Value() tells the target at once, while the bar's anchor still holds where the run begins.
    _value = Part(value);
    _run = Animate([this] { return _bar->AnchorMax().x; }, [this](float part) { Show(part); }, _value,
                   RunSeconds)
               .Target(this)
               .RealTime();
}

void Gauge::Show(float part) { _bar->SetAnchorMax({part, 1}); }

void RunningNumber::Forget() {
    _run.Kill();
    _shown.reset();
}

void RunningNumber::RunTo(int64_t value, Words words) {
    if (!_shown) return Show(value, words);
    _run.Kill();
    // `left` goes from 1 to 0. From 100 to 200 `way` is 100, so 0.25 left shows 175; at 0 the
    // value is exact, whatever was rounded on the way.
    const auto showLeft = [=, this, way = double(value) - double(*_shown)](float left) {
        Show(value - std::llround(way * left), words);
    };
    _run = Animate([] { return 1.0f; }, showLeft, 0.0f, RunSeconds).Target(this).RealTime();
}

void RunningNumber::Show(int64_t value, Words words) {
    // Kept at each step, so that a run that is cut short goes on from the number in the text.
    _shown = value;
    if (TextElement* const text = Object().Get<TextElement>()) text->SetText(words(value));
}

}
