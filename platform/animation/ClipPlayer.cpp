/*
 * Hands a clip to a ClipRun, then moves it on, shows the pose and calls the events, in that order.
 */
#include "platform/animation/ClipPlayer.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(ClipPlayer);

bool ClipPlayer::Play(const std::shared_ptr<const Clip>& clip) {
    if (!clip) return false;
    _run.Start(Object(), clip);
    return true;
}

void ClipPlayer::Evaluate(double seconds) {
    _run.Advance(seconds);
    _run.Show();
    _run.CallEvents(Object());
}

}
