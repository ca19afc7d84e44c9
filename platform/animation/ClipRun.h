#pragma once

#include "platform/animation/BoundClip.h"

namespace Platform {

// A clip under way on an object.
class ClipRun {
  public:
    // From this time on. Of no clip it is over at once.
    void Start(SceneObject& top, std::shared_ptr<const Clip> clip, double time = 0);
    void Stop();

    const Clip* What() const { return _clip ? &_clip->What() : nullptr; }
    double Length() const { return What() ? What()->length : 0; }
    // In seconds; that of a loop goes on past its end.
    double Time() const { return _time; }
    // Calls no event on the way.
    void SetTime(double time) { _time = _called = time; }
    // In lengths; at least 1 once it is over.
    double NormalizedTime() const { return Length() > 0 ? _time / Length() : 1; }
    // Nothing will change by itself any more.
    bool IsOver() const { return Length() <= 0 || (!What()->loop && _time >= Length()); }

    // The three steps of a frame, so that others can be taken between them. A call may start this anew.
    void Advance(double seconds);
    void Show();
    void CallEvents(SceneObject& top);

  private:
    // Held while it shows: what appears or changes then may start this anew.
    std::shared_ptr<BoundClip> _clip;
    double _time = 0;
    // Until when events have been called.
    double _called = 0;
    uint32_t _run = 0;
};

}
