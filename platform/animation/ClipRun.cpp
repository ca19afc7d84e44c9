/*
 * Moves a clip's time on, shows the pose at that time and calls the events passed on the way. The
 * stretch from _called to _time is the one whose events are still due, and _run changes with each
 * Start and Stop, so that CallEvents notices when a call has replaced its clip.
 */
#include "platform/animation/ClipRun.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Log.h"
#include "platform/scene/Calls.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

void ClipRun::Start(SceneObject& top, std::shared_ptr<const Clip> clip, double time) {
    ++_run;
    // The same clip again keeps its BoundClip, which saves binding it anew.
    if (clip.get() != What()) _clip = clip ? std::make_shared<BoundClip>(std::move(clip), top) : nullptr;
    SetTime(time);
}

void ClipRun::Stop() {
    ++_run;
    _clip = nullptr;
    SetTime(0);
}

void ClipRun::Advance(double seconds) {
    _time += seconds;
    // The lengths of clips are rounded, and so are steps of time.
    constexpr double nearly = 1e-4;
    if (What() && !What()->loop && _time > Length() - nearly) _time = Length();
}

void ClipRun::Show() {
    const std::shared_ptr<BoundClip> clip = _clip;
    if (clip) clip->Show(float(What()->loop && Length() > 0 ? std::fmod(_time, Length()) : _time));
}

void ClipRun::CallEvents(SceneObject& top) {
    const double from = std::exchange(_called, _time), to = _time;
    if (!What() || What()->events.empty() || from >= to) return;
    const Ref<SceneObject> alive(top);
    const std::shared_ptr<BoundClip> held = _clip;
    const Clip* const clip = What();
    const uint32_t run = _run;
    const bool isOver = IsOver();
    // Begins a round early on an exact boundary: with length 1 and from 2, the round at 1 is
    // looked at too, as its event at 1 is due at 2.
    double loopStart = clip->loop ? std::max(0.0, (std::ceil(from / Length()) - 1) * Length()) : 0;
    for (; loopStart <= to; loopStart += clip->length) {
        for (const ClipEvent& event : clip->events) {
            const double time = loopStart + event.time;
            // An event exactly at the end of the stretch waits for the next one, which begins
            // there, unless the clip is over.
            if (time < from || time > to || (time == to && !isOver)) continue;
            // The call before may have hidden, ended or restarted what called it.
            if (!alive || !top.IsActiveInHierarchy() || run != _run) return;
            const bool known = CallByName(top, event.call, event.number);
            if (!known && !std::exchange(event.Warned, true))
                Log::Warning(top.Path() + " has no call \"" + event.call + "\" for an animation");
        }
        if (!clip->loop) return;
    }
}

}
