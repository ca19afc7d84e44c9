/*
 * Passes the hooks of timeline clips on to their targets, either to each TakesControlTime
 * component of an object or to a ClipRun that moves it. Without a target the hooks do nothing.
 */
#include "platform/animation/TimelineClips.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(ControlClip);
COMPONENT(MovingClip);

void ControlClip::OnClipStart(float) {
    if (!target) return;
    for (TakesControlTime* taker : target->GetAll<TakesControlTime>()) taker->OnControlTimeStart();
}

void ControlClip::OnClipFrame(double time, float) {
    if (!target) return;
    for (TakesControlTime* taker : target->GetAll<TakesControlTime>()) taker->SetTime(time);
}

void ControlClip::OnClipEnd() {
    if (!target) return;
    for (TakesControlTime* taker : target->GetAll<TakesControlTime>()) taker->OnControlTimeStop();
}

void MovingClip::OnClipStart(float) {
    if (target) _run.Start(*target, clip.Shared());
}

void MovingClip::OnClipFrame(double time, float) {
    if (!target) return;
    // Advance takes a step: from 0.5 to a time of 0.6 it is 0.1.
    _run.Advance(time - _run.Time());
    _run.Show();
    _run.CallEvents(*target);
}

}
