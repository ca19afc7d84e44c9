/*
 * Drives one story scene's timeline through the states stopped, playing and paused. Allows checks
 * each change of state first; a call that doesn't fit logs a warning and changes nothing. The
 * update stops the scene once the timeline's time has reached its duration.
 */
#include "features/story/Narrative.h"

#include "platform/animation/TimelinePlayer.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(Narrative);

void Narrative::OnCreated() { _director = Object().Get<TimelinePlayer>(); }

void Narrative::OnUpdate() {
    // Without a timeline there is nothing to wait for.
    if (!IsStopped() && (!_director || _director->Time() >= _director->Duration())) Stop();
}

bool Narrative::Allows(bool isAllowed, const char* call, const char* complaint) const {
    if (!isAllowed) Log::Warning(Format("Narrative.{0}() - {1} {2}.", call, Object().Name(), complaint));
    return isAllowed;
}

void Narrative::Play() {
    if (!Allows(IsStopped(), "Play", "not stopped")) return;
    _state = State::Playing;
    if (_director) _director->Play();
}

void Narrative::Pause() {
    if (!Allows(IsPlaying(), "Pause", "not playing")) return;
    _state = State::Paused;
    if (_director) _director->speed = 0;
}

void Narrative::Resume() {
    if (!Allows(IsPaused(), "Resume", "not paused")) return;
    _state = State::Playing;
    if (_director) _director->speed = 1;
}

void Narrative::Stop() {
    if (!Allows(!IsStopped(), "Stop", "already stopped")) return;
    _state = State::Stopped;
    if (!_director) return;
    // A scene stopped while paused still has speed 0, and the next Play would stand still with it.
    _director->speed = 1;
    _director->Stop();
}

Narrative* NarrativeObject::GetNarrative() {
    // Looked up on first use, and again once the remembered one is gone; null where none stands
    // above.
    if (!_narrative) _narrative = Object().GetAbove<Narrative>(Inactive::Include);
    return _narrative.Get();
}

}
