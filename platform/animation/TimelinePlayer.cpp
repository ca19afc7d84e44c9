/*
 * Plays the clips below a player. Play gathers the complete ones, Advance moves the time, ends the
 * clips that were left and then starts or continues those that have a weight, and Stop ends what
 * is still active. Hooks may stop or replay the same timeline, so the loops run over a copy or
 * check the round after each call.
 */
#include "platform/animation/TimelinePlayer.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(TimelinePlayer);

namespace {

template <class... Parameters, class... Arguments>
void Tell(const Ref<TimelineClip>& clip, void (TimelineClip::*hook)(Parameters...), Arguments... arguments) {
    if (!clip) return;
    try {
        ((*clip).*hook)(arguments...);
    } catch (...) {
        // A clip that throws is logged, and the others still get their turn.
        Log::Exception(std::current_exception(), clip->Object().Path() + ", a clip of a timeline");
    }
}

}

std::vector<TimelineClip*> TimelinePlayer::Clips() const {
    std::vector<TimelineClip*> clips = Object().GetAllBelow<TimelineClip>(Inactive::Include);
    // Clips below a nested player belong to that one, as the nearest player above counts.
    std::erase_if(clips, [&](const TimelineClip* clip) {
        return clip->Object().GetAbove<TimelinePlayer>(Inactive::Include) != this;
    });
    return clips;
}

double TimelinePlayer::Duration() const {
    double last = 0;
    for (const TimelineClip* clip : Clips()) last = std::max(last, clip->start + clip->duration);
    return last;
}

void TimelinePlayer::Play() {
    if (_playing || !IsActiveAndEnabled()) return;
    _playing = true;
    _time = 0;
    // Tells an Advance that is still running that its clips were replaced.
    ++_round;
    _clips.clear();
    for (TimelineClip* clip : Clips())
        if (clip->IsComplete()) _clips.push_back({.Clip = clip});
    // A copy, because a hook may call Stop or Play, which change _clips.
    const std::vector<Entry> clips = _clips;
    for (const Entry& entry : clips) Tell(entry.Clip, &TimelineClip::OnTimelineStart);
}

void TimelinePlayer::Stop() {
    // The flag falls before any hook runs, so a Stop from within one returns at once.
    if (!std::exchange(_playing, false)) return;
    const std::vector<Entry> clips = std::move(_clips);
    _clips.clear();
    for (const Entry& entry : clips)
        if (entry.Active) Tell(entry.Clip, &TimelineClip::OnClipEnd);
    for (const Entry& entry : clips) Tell(entry.Clip, &TimelineClip::OnTimelineEnd);
    Stopped.RaiseSafely();
}

// 0 is outside.
float TimelinePlayer::WeightNow(const TimelineClip& clip) const {
    const double since = _time - clip.start, left = clip.duration - since;
    // At its exact end a clip counts as outside only if the timeline stops there; with Hold it can
    // stay active.
    if (since < 0 || left < 0 || (left == 0 && end == TimelineEnd::Stop)) return 0;
    // With a duration of 4, fadeIn 1 and fadeOut 2, the weight is 0.5 both after 0.5 seconds and
    // after 3.
    const double in = clip.fadeIn > 0 ? since / clip.fadeIn : 1,
                 out = clip.fadeOut > 0 ? left / clip.fadeOut : 1;
    return float(std::clamp(std::min(in, out), 0.0, 1.0));
}

void TimelinePlayer::Advance(double seconds) {
    if (!_playing) return;
    const double duration = Duration();
    _time += seconds * speed;
    // Times are sums of rounded steps.
    if (_time > duration - 1e-4) _time = duration;

    // What is told may stop the timeline, or play it anew.
    const int round = _round;
    const auto goesOn = [&] { return _playing && round == _round; };
    // Ends come before starts, so a clip that takes over from another finds it ended.
    for (size_t i = 0; goesOn() && i < _clips.size(); ++i)
        if (_clips[i].Active && (!_clips[i].Clip || WeightNow(*_clips[i].Clip) == 0)) {
            _clips[i].Active = false;
            Tell(Ref(_clips[i].Clip), &TimelineClip::OnClipEnd);
        }
    for (size_t i = 0; goesOn() && i < _clips.size(); ++i) {
        // Held here, as a hook that plays anew clears the entry.
        const Ref<TimelineClip> clip = _clips[i].Clip;
        const float weight = clip ? WeightNow(*clip) : 0;
        if (weight == 0) continue;
        if (!std::exchange(_clips[i].Active, true)) Tell(clip, &TimelineClip::OnClipStart, weight);
        if (goesOn()) Tell(clip, &TimelineClip::OnClipFrame, _time - clip->start, weight);
    }
    if (goesOn() && end == TimelineEnd::Stop && _time >= duration) Stop();
}

void TimelinePlayer::OnEnabled() {
    Animated::OnEnabled();
    if (playOnStart) Play();
}

void TimelinePlayer::OnDisabled() {
    Animated::OnDisabled();
    // Disabling the component alone keeps the play and its active clips.
    if (!Object().IsActiveInHierarchy()) Stop();
}

}
