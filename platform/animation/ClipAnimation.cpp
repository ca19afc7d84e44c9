/*
 * Plays one of its clips at a time, found by name, through a ClipRun. Play starts the run, Advance
 * moves it on, shows it and calls its events, and _playing tells whether there is anything to
 * advance.
 */
#include "platform/animation/ClipAnimation.h"

#include <algorithm>

#include "platform/core/FirstWith.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(ClipAnimation);

std::shared_ptr<Clip> ClipAnimation::Find(std::string_view name) const {
    if (name.empty()) return clip.Shared();
    auto* const named = FirstWith(clips, &NamedClip::name, name);
    return named ? named->clip.Shared() : nullptr;
}

float ClipAnimation::Length(std::string_view name) const {
    const std::shared_ptr<Clip> found = Find(name);
    return found ? found->length : 0;
}

bool ClipAnimation::Play(std::string_view name) {
    const std::shared_ptr<Clip> found = Find(name);
    if (!found || !Object().IsActiveInHierarchy()) return false;
    if (_playing && found.get() == _run.What()) return true;
    _run.Start(Object(), found);
    _playing = true;
    return true;
}

void ClipAnimation::OnEnabled() {
    Animated::OnEnabled();
    if (!playOnStart || _playing || !Play()) return;
    // It may appear after this frame's turn.
    _run.Show();
}

void ClipAnimation::OnDisabled() {
    Animated::OnDisabled();
    // Switching off the component alone keeps _playing, so that OnEnabled does not start the clip
    // again.
    if (!Object().IsActiveInHierarchy()) _playing = false;
}

void ClipAnimation::Advance(double seconds) {
    if (!_playing) return;
    _run.Advance(seconds);
    _run.Show();
    // Cleared before the events, so that a call which plays a clip anew is not undone.
    if (_run.IsOver()) _playing = false;
    _run.CallEvents(Object());
}

}
