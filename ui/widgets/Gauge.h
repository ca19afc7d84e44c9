#pragma once

#include "platform/motion/Animation.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

// A bar that fills its parent from the left, from 0 to 1.
class Gauge final : public Component {
  public:
    // Where it is or is running to.
    float Value() const { return _value; }
    void Set(float value);
    void RunTo(float value);

    void OnCreated() override { Show(_value); }
    void OnAnimated() override { Show(_value); }

    FIELDS(_value, _bar);

  private:
    void Show(float part);

    float _value = 0;
    Ref<Rectangle> _bar;
    Animation _run;
};

// A number in the text on its object.
class RunningNumber final : public Component {
  public:
    static constexpr bool ComesByItself = true;

    // What the text says of each number on the way.
    using Words = std::string (*)(int64_t value);

    // The first value is simply there.
    void RunTo(int64_t value, Words words);
    // The text is another's until the next value, which counts as the first.
    void Forget();

  private:
    void Show(int64_t value, Words words);

    std::optional<int64_t> _shown;
    Animation _run;
};

}
