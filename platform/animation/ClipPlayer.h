#pragma once

#include "platform/animation/Animated.h"
#include "platform/animation/ClipRun.h"
#include "platform/core/Fields.h"

namespace Platform {

// Plays one clip at a time on a model, without a transition between them. While it is switched off, time
// stands still.
class ClipPlayer : public Animated {
  public:
    // 0 freezes the pose.
    float speed = 1;
    FIELDS(speed);

    // From its start, also when it is playing; it shows from the next frame or Evaluate on. Without a clip
    // the answer is false, and the former one goes on.
    bool Play(const std::shared_ptr<const Clip>& clip);
    // The pose stays.
    void Stop() { _run.Stop(); }

    const Clip* Current() const { return _run.What(); }
    // In lengths: 0 after Play, past 1 in a loop, 1 after the end of any other clip and without one.
    double NormalizedTime() const { return _run.NormalizedTime(); }
    double Time() const { return _run.Time(); }
    // Calls no event.
    void SetTime(double seconds) { _run.SetTime(seconds); }

    // Goes on by this and takes the pose now.
    void Evaluate(double seconds);

    void Advance(double seconds) override { Evaluate(seconds * speed); }

  private:
    ClipRun _run;
};

}
