#pragma once

#include <vector>

#include "platform/animation/Animated.h"
#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"

namespace Platform {

// Something that happens from one moment of a timeline to another. It is a component of an object below the
// player; what several clips share stands above them, where they find it with GetAbove.
class TimelineClip : public Component {
  public:
    // In seconds.
    double start = 0, duration = 1;
    // At the ends of the clip.
    double fadeIn = 0, fadeOut = 0;
    FIELDS(start, duration, fadeIn, fadeOut);

    // One that lacks what it acts on is left out.
    virtual bool IsComplete() const { return true; }

    // For all clips, before any starts.
    virtual void OnTimelineStart() {}
    // The weight is 1 but for fades.
    virtual void OnClipStart([[maybe_unused]] float weight) {}
    // In every frame between start and end, with the time since the start.
    virtual void OnClipFrame([[maybe_unused]] double time, [[maybe_unused]] float weight) {}
    virtual void OnClipEnd() {}
    // For all clips, when none is active any more.
    virtual void OnTimelineEnd() {}
};

// At its end a timeline stops, or its time stays there until somebody stops it.
ENUM(TimelineEnd, (Stop, 0), (Hold, 1));

class TimelinePlayer : public Animated {
  public:
    TimelineEnd end = TimelineEnd::Stop;
    bool playOnStart = false;
    // 0 pauses: active clips stay active.
    float speed = 1;
    FIELDS(end, playOnStart, speed);

    // From the beginning; one that is playing goes on.
    void Play();
    // Ends every active clip.
    void Stop();
    bool IsPlaying() const { return _playing; }
    Event<> Stopped;

    double Time() const { return _time; }
    void SetTime(double seconds) { _time = seconds; }
    // Until the end of the last clip.
    double Duration() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(double seconds) override;

  private:
    struct Entry {
        Ref<TimelineClip> Clip;
        bool Active = false;
    };
    std::vector<TimelineClip*> Clips() const;
    float WeightNow(const TimelineClip& clip) const;

    std::vector<Entry> _clips;
    double _time = 0;
    bool _playing = false;
    // Counts plays: a clip may stop and restart its own timeline.
    int _round = 0;
};

}
